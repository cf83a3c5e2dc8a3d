#pragma once

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Windows/Clipboard.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HostTest.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichAtPeerObj.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichEditCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichSysFace.h"
#include "ZRMain_old/App/ZRGlobals.h"
#include "ZRMain_old/Module.h"

#include <gmock/gmock.h>

// A window with a message view of 300 × 200 in its corner and a rich edit below it.
class RichControlsTest : public HostTest
{
protected:
    static constexpr uint32_t ctrl = QVMessage::Ctrl;
    static constexpr uint32_t ground = 0xFF1F2029;
    static constexpr int32_t movingFace = 1;

    struct View : CChatViewEx
    {
        using CChatViewEx::GetScrollBar;
        using CChatViewEx::SetDefaultFace;
        using CChatViewEx::SetItemAlign;

        void ShowTip(std::u16string_view text, const RECT&, uint32_t) override { tips.emplace_back(text); }
        void OnItemClick(const TCLICKDATA& data) override { clicked = data.text; }

        std::vector<std::u16string> tips;
        std::u16string clicked;
    };

    explicit RichControlsTest(int32_t percent = 100) : HostTest(DllGetClassObject)
    {
        SetScreenDpi({96 * percent / 100, 96 * percent / 100});
        window = Make<IQVStandardWin>();
        window->Create(nullptr);
        window->SetSize(300, 300);
        window->SetBackgroundColor(ground);
        view.Create(window);
        view.SetViewRect({0, 0, 0, 100});
        view.SetTimerPaint(false);
        view.SetBackground(true, 0);
        view.SetDefaultFace(u"");
        view.SetTextColor(0xFFFFFF);
        view.AddEventHandler(events);
        edit = AddEdit({0, 210, 300, 290});
        window->Show();
        person.emplace(window);
    }
    ~RichControlsTest() override
    {
        window->Destroy();
        loop.RunPending();
        SetScreenDpi({96, 96});
    }

    ComPtr<CKZRichEditCtrl> AddEdit(const RECT& place)
    {
        const auto added = Make<CKZRichEditCtrl>();
        added->Create(window);
        added->SetRect(place);
        return added;
    }
    CViewItemBase* AddLine(std::u16string_view text)
    {
        CViewItemBase* const item = view.NewItem(0);
        view.AddText(text);
        return item;
    }
    std::u16string WriteFile(std::u16string_view name, std::string_view content)
    {
        const std::u16string path = FS::CombineQNC(folder.path, name);
        FS::WriteFile(path, content);
        return FS::ConvertToPureFile(path);
    }

    // In the left half of that run, in pixels of the window; the view has no left margin.
    POINT At(const CViewItemBase* item, int32_t run)
    {
        const int32_t top = view.GetItemOffset(item, 0).value() - view.GetScrollInfo().pos;
        for (int32_t y = 0; y < item->GetHeight(); y += 4)
            for (int32_t x = 0; x < view.GetRect().right; ++x)
                if (const CRichText::Hit hit = item->HitTest({x, y}); hit.run == run)
                    return {hit.rect.left + 1, top + (hit.rect.top + hit.rect.bottom) / 2};
        ADD_FAILURE() << "no run " << run;
        return {};
    }
    // The place of the caret at that position.
    static POINT At(const IQVRichEdit* in, int32_t index)
    {
        const RECT place = Util::QV::DPI::ScaleRECT(in->GetRectInWindow());
        const POINT caret = in->PosFromChar(index);
        return {place.left + caret.x + 1, place.top + caret.y + Util::QV::DPI::ScaleY(10)};
    }

    // Long after the last one, so that it is no double click.
    void Click(POINT point, uint32_t button = QVMessage::LeftButton)
    {
        Clock::Advance(1000);
        person->Move(point);
        person->Press(button);
        person->Release(button);
    }
    void DoubleClick(POINT point)
    {
        Click(point);
        person->Press();
        person->Release();
    }
    void Drag(std::initializer_list<POINT> way)
    {
        Clock::Advance(1000);
        person->Move(*way.begin());
        person->Press();
        for (const POINT point : way)
            person->Move(point);
        person->Release();
    }
    uint32_t PixelAt(POINT point)
    {
        loop.RunPending();
        return person->GetPixel(point);
    }

    // "ab[4]{name}[picture]": a face by its number, a mention by its name.
    static std::string Content(const IQVRichEdit* of)
    {
        std::u16string all;
        for (const auto& [text, object] : of->GetContent())
            if (const auto face = Query<IWJRichSysFace>(object))
                all += Format(u"[%d]", face->GetFaceIndex());
            else if (const auto mention = Query<IWJRichAtPeerObj>(object))
                all += u"{" + mention->GetName() + u"}";
            else
                all += object ? u"[picture]" : text;
        return Util::Convert::Utf8FromWS(all);
    }
    std::string Content() const { return Content(edit); }
    std::string Copied()
    {
        SetClipboardText(u"nothing");
        view.Copy();
        return Util::Convert::Utf8FromWS(GetClipboardText());
    }
    static ComPtr<CRichAtPeerObj> Mention(std::u16string_view name)
    {
        const auto mention = Make<CRichAtPeerObj>();
        mention->SetUid(7);
        mention->SetName(name);
        mention->SetTextColor(0xF7A86A);
        return mention;
    }

    ComPtr<IQVWin> window;
    SinkPtr<IChatEventEx> events;
    View view;
    ComPtr<CKZRichEditCtrl> edit;
    std::optional<GuiDriver> person;
    QVListener listener;
};

class ScaledRichControlsTest : public RichControlsTest, public testing::WithParamInterface<int32_t>
{
protected:
    ScaledRichControlsTest() : RichControlsTest(GetParam()) {}
};
