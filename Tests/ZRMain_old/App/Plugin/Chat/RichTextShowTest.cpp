#include "Tests/ZRMain_old/App/Plugin/Chat/RichControlsTest.h"

#include "Platform/Gui/IQVButton.h"
#include "Platform/Windows/System.h"
#include "Tests/Fixtures/HttpReceiver.h"

#include <future>
#include <unistd.h>

// All that the message view and the rich edit can show, in one window; and both among other programs.
class RichTextShowTest : public ScaledRichControlsTest
{
protected:
    static void Dress(View& dressed)
    {
        dressed.SetBackground(false, 0x29201F);
        dressed.SetMargins({10, 6, 0, 6});
        dressed.SetItemPadding({0, 4, 6, 4});
        dressed.SetFont(u"", 10, 0, 0xF6F2F1);
        dressed.SetColor(CChatViewEx::OtherTips, 0x20B361);
        dressed.SetColor(CChatViewEx::AlarmTips, 0x444CF6);
        dressed.SetColor(CChatViewEx::UrlLinks, 0xF7A86A);
    }
    void Place(View& placed, const RECT& margins)
    {
        placed.Create(window);
        placed.SetViewRect(margins);
        placed.SetDefaultFace(u"");
        Dress(placed);
    }

    std::u16string Photo()
    {
        CCanvas canvas;
        canvas.Resize(600, 150);
        canvas.GradientFill({0, 0, 600, 150}, 0x6555ED, 0xF7A86A, false);
        canvas.NoPen();
        canvas.SetBrushColor(0x6FBDE9);
        canvas.Ellipse({40, 30, 130, 120});
        canvas.SetFont(u"", 22, FontStyle::Bold);
        canvas.SetTextColor(0xFFFFFF);
        canvas.DrawText(u"今晚的合影", {0, 0, 600, 150}, CCanvas::Center | CCanvas::VCenter);
        CxImage image(600, 150);
        for (int32_t y = 0; y < 150; ++y)
            std::ranges::copy(canvas.GetBits().Row(y), image.Row(y).begin());
        return WriteFile(u"photo.png", image.Encode(CxImage::Format::Png));
    }

    void ShowTexts()
    {
        view.AddKeyword({u"表白"});
        view.NewItem(0);
        view.AddImage({.path = u"platformres:ChatFrame/grnIcon.png", .caption = u"管理员"});
        view.AddLink({TRICHLINK::Nick, u" 小雨:"}, 0xAE8AF4);
        view.AddText(u"\r大家好👋🏽 👨‍👩‍👧 ❤️ ");
        for (const int32_t face : {0, 1, 4, 52, 84})
            view.AddSysFace(face);
        view.NewItem(0);
        view.AddText(u"看 http://example.org/love 或来房间号 888，今晚有人表白，一行写不下就换到下一行。",
                     true, true);
        CViewItemBase* const item = view.NewItem(0);
        item->AddAtText(7, u"阿杰 ", 0xF7A86A);
        view.UpdateItemLink(view.AddLink({.text = u"加为好友"}), item, u"已是好友", 0xFFFFFF, 0x5242CF);
        view.NewItem(0);
        for (const auto& [style, text] : {std::pair(FontStyle::Bold, u"粗体 "),
                                          {FontStyle::Italic, u"Italic "},
                                          {FontStyle::Underline, u"下划线"},
                                          {FontStyle::StrikeOut, u" 删除线 "}})
        {
            view.SetFont(u"", 10, style, 0xB1A2A0);
            view.AddText(text);
        }
        view.SetFont(KZLoadString(u"FontSong"), 16, 0, 0x6FBDE9);
        view.AddText(u"宋体");
        for (const auto& [kind, text] : {std::pair(CChatViewEx::Notice, u"房间公告"),
                                         {CChatViewEx::Remind, u"轮到你发言了"},
                                         {CChatViewEx::Warning, u"发言太快"},
                                         {CChatViewEx::Red, u"发送失败"},
                                         {CChatViewEx::Green, u"已经上麦"},
                                         {CChatViewEx::Yellow, u"网络不稳"},
                                         {CChatViewEx::Bare, u"没有图标的提示"}})
            EXPECT_TRUE(view.AddTips(text, noColour, kind) &&
                        view.GetCurrentItem()->HasImages() == (kind != CChatViewEx::Bare));
        AddLine(u"行里可以有整个控件：");
        const auto button = Make<IQVButton>();
        button->Create(nullptr);
        button->SetText(u"送她一朵花");
        EXPECT_TRUE(view.AddQVObjt(button));
    }

    void ShowDecor(View& decorated)
    {
        decorated.SetScrollBarWidth(14);
        decorated.GetScrollBar().SetStyle(CDuiScrollBar::WithUpArrow | CDuiScrollBar::WithDownArrow |
                                          CDuiScrollBar::WithTopButton | CDuiScrollBar::WithBottomButton);
        decorated.NewItem(0);
        EXPECT_TRUE(decorated.AddImage({Photo()}));
        decorated.NewItem(0)->SetBackground(0xFF593A4A);
        decorated.AddText(u"有底色的一条");
        CTinyImage frame;
        EXPECT_TRUE(frame.LoadImage(u"platformres:Controls/check_off.png"));
        decorated.NewItem(0);
        for (const CRichText::Align align :
             {CRichText::Align::Left, CRichText::Align::Centre, CRichText::Align::Right})
        {
            decorated.SetItemAlign(align, CRichText::VAlign(align));
            CViewItemBase* const item = decorated.NewItem(0);
            item->SetMargins({8, 6, 8, 6});
            item->SetBackgroundNineGrid(frame, {6, 6, 6, 6});
            decorated.AddText(u"对齐 ");
            decorated.AddSysFace(9);
        }
        decorated.NewItem(0)->SetBackgroundImage(PictureFile::Load(Photo()).frames.front().picture,
                                                 {0, 0, 60, 100});
        decorated.AddText(u"图片做背景\r\r\r\r\r\r\r\r\r\r\r\r");
        decorated.ScrollToEnd(false);
    }

    void ShowEdit()
    {
        edit->SetRect({8, 458, 632, 552});
        edit->SetInsertFlags(CKZRichEditCtrl::Faces | CKZRichEditCtrl::Pictures);
        edit->SetLineSpacing(30);
        edit->InsertObject(Mention(u"小雨"), true);
        edit->ReplaceSel(u"你好呀😄 ");
        edit->InsertSysFace(movingFace);
        edit->InsertSysFace(5);
        edit->ReplaceSel(u" 图片：");
        edit->InsertPicture({.path = u"platformres:ChatFrame/remindIcon.png", .isBelowBaseline = true});
        edit->InsertPicture({.path = u"platformres:ChatFrame/noticeIcon.png", .kind = TRICHPICINFO::Local});
        ComPtr<IWJRichPicObj> later;
        edit->InsertPicture({.kind = TRICHPICINFO::Later}, nullptr, &later);
        edit->ShowPicture(later, u"platformres:ChatFrame/grnIcon.png");
        HttpReceiver web;
        web.Answer("/far.png", {.body = PlainPicture(0xFFF48AAE, 16)});
        edit->InsertPicture({.path = web.Url("/far.png"), .kind = TRICHPICINFO::Remote});
        TurnUntil(loop, [] { return !CKZHttpDownload::IsAnyRunning(); });
        edit->ReplaceSel(u"\r第二行");
        EXPECT_EQ(Content(), "{小雨}你好呀😄 [1][5] 图片：[picture][picture][picture][picture]\r第二行");
    }
};

INSTANTIATE_TEST_SUITE_P(, RichTextShowTest, testing::Values(100, 150));

TEST_P(RichTextShowTest, ShowsEverything)
{
    window->SetSize(640, 560);
    window->SetBackgroundColor(0xFF16171E);
    view.SetViewRect({8, 8, 324, 110});
    Dress(view);
    ShowTexts();

    View decorated, newestFirst, empty;
    Place(decorated, {324, 8, 8, 270});
    ShowDecor(decorated);

    Place(newestFirst, {324, 298, 166, 110});
    newestFirst.SetAppendAtBottom(false);
    newestFirst.SetScrollBarImage(CDuiScrollBar::Thumb, CDuiScrollBar::Normal,
                                  u"platformRes:ScrollBar\\scrollbar_normal.png", {3, 6, 3, 6});
    newestFirst.SetScrollBarWidth(13);
    for (int32_t number = 1; number <= 12; ++number)
        newestFirst.AddTips(Format(u"第 %d 条", number), noColour, CChatViewEx::NoIcon);

    Place(empty, {482, 298, 8, 110});
    empty.SetEmptyImage(u"platformres:Face/15.png");
    ShowEdit();

    using Util::QV::DPI::ScaleX;
    Drag({{ScaleX(60), ScaleX(48)}, {ScaleX(120), ScaleX(80)}});
    EXPECT_GT(view.GetSelectedCount(), 10);
    edit->SetSel(3, 8);
    Click({ScaleX(400), ScaleX(545)}, QVMessage::RightButton);
    Clock::Advance(100);
    EXPECT_NE(PixelAt({ScaleX(557), ScaleX(320)}), ground) << "the picture of the empty view";
    person->LeavePicture("RichText-everything");
}

// CMake runs these on a desktop of their own.
class RichTextOnADesktop : public RichControlsTest
{
protected:
    void SetUp() override
    {
        if (!std::getenv("ON_A_DESKTOP"))
            GTEST_SKIP();
        // The window manager places the window, and gives it the keys, in its own time.
        const auto isReady = [this]
        {
            const RECT place = window->GetScreenRect();
            const std::string facts =
                Run("xdotool getwindowfocus getwindowpid && xwininfo -id $(xdotool getwindowfocus) || true");
            return facts.starts_with(std::to_string(getpid()) + "\n") &&
                   facts.find("X:  " + std::to_string(place.left) + "\n") != facts.npos &&
                   facts.find("Y:  " + std::to_string(place.top) + "\n") != facts.npos;
        };
        ASSERT_TRUE(Soon(isReady));
    }

    // Gives what it prints. Our window goes on answering meanwhile.
    std::string Run(const std::string& command)
    {
        Clock::Advance(reactionTime); // the tests' clock stands still while the hand comes
        const std::u16string output = folder.path + u"/output";
        auto status =
            std::async(std::launch::async,
                       [line = "timeout 90 sh -c '" + command + "' >" + Util::Convert::Utf8FromWS(output)]
                       { return std::system(line.c_str()); });
        while (status.wait_for(std::chrono::milliseconds(2)) != std::future_status::ready)
            loop.RunPending();
        EXPECT_EQ(status.get(), 0) << command;
        return FS::ReadFile(output).value_or("");
    }
    bool Soon(const std::function<bool()>& condition)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!condition() && std::chrono::steady_clock::now() < end)
            Run("sleep 0.02");
        return condition();
    }
    std::string MoveTo(POINT point)
    {
        const RECT place = window->GetScreenRect();
        return " mousemove " + std::to_string(place.left + point.x) + " " +
               std::to_string(place.top + point.y);
    }
    // The drag returns only after the drop. The hand goes on until the other edit has painted its drop caret.
    void DragInto(IQVRichEdit* other, int32_t from)
    {
        const std::u16string arrived = folder.path + u"/arrived";
        Run("sleep 0.2");
        listener.OnMessage(other, QVMsg::Paint, [=](QVMessage&) { FS::WriteFile(arrived, ""); });
        const std::string isThere = "[ -e " + Util::Convert::Utf8FromWS(arrived) + " ]";
        Run("xdotool" + MoveTo(At(edit, from)) + " mousedown 1" + MoveTo({60, 205}) + "; until " + isThere +
            "; do xdotool" + MoveTo({60, 120}) + " sleep 0.05" + MoveTo({64, 122}) +
            " sleep 0.05; done; xdotool sleep 0.2 mouseup 1");
    }
    std::string Read(const std::string& format) { return Run("xclip -o -selection clipboard -t " + format); }
    void Offer(const std::string& format, std::string_view bytes)
    {
        Run("xclip -selection clipboard -t " + format + " " +
            Util::Convert::Utf8FromWS(WriteFile(u"offer", bytes)) + " >/dev/null 2>&1");
    }
};

TEST_F(RichTextOnADesktop, OtherProgramsReadAndWriteItsFormats)
{
    using namespace std::string_literals;
    const auto document = [](const std::string& root, const std::string& text)
    {
        return "<" + root + R"(><Info version="1001"></Info><EditElement type="0"><![CDATA[)" + text +
               R"(]]></EditElement><EditElement type="2" sysfaceindex="4" filepath="" shortcut=""></EditElement></)" +
               root + ">\0"s;
    };
    const CViewItemBase* const item = AddLine(u"你好");
    view.AddSysFace(4);
    Run("xdotool" + MoveTo(At(item, 0)) + " mousedown 1" + MoveTo({200, 12}) + " mouseup 1");
    ASSERT_TRUE(Soon([&] { return view.GetSelectedCount() == 3; }));
    Run("xdotool key ctrl+c");
    ASSERT_TRUE(Soon([&] { return GetClipboardText() == u"你好 "; }));
    Run("xdotool" + MoveTo(At(edit, 0)) + " click 1");
    ASSERT_TRUE(Soon([&] { return edit->HasFocus(); }));
    Run("xdotool key ctrl+v");
    ASSERT_TRUE(Soon([&] { return Content() == "你好[4]"; })) << Content();
    EXPECT_EQ(Read("UTF8_STRING"), "你好 ");

    Run("xdotool key ctrl+a ctrl+x");
    ASSERT_TRUE(Soon([&] { return Content().empty(); }));
    EXPECT_EQ(Read("ZR_RichEdit_Format"), document("ZRRichEditFormat", "\xC4\xE3\xBA\xC3"));
    EXPECT_EQ(Read("Pollux_Unicode_RichEdit_Format"), document("PolluxRichEditFormat", "你好"));
    EXPECT_EQ(Read("UTF8_STRING"), "你好");

    const struct
    {
        std::string format, bytes;
        uint32_t number;
        std::string content;
    } offers[] = {{"ZR_RichEdit_Format", document("ZRRichEditFormat", "\xC4\xE3"),
                   ZRClipboardFormat::ZRRichEdit, "你[4]"},
                  {"Pollux_Unicode_RichEdit_Format", document("PolluxRichEditFormat", "😄"),
                   ZRClipboardFormat::UnicodeRichEdit, "😄[4]"},
                  {"UTF8_STRING", "好\n了", CF_UNICODETEXT, "好\r了"}};
    for (const auto& offer : offers)
    {
        edit->Clear();
        Offer(offer.format, offer.bytes);
        ASSERT_TRUE(Soon([&] { return GetClipboardData().GetFormats() == std::vector{offer.number}; }))
            << offer.format;
        Run("xdotool key ctrl+v");
        EXPECT_TRUE(Soon([&] { return Content() == offer.content; })) << Content();
    }
}

TEST_F(RichTextOnADesktop, ADragCarriesFacesIntoAnotherEdit)
{
    const auto other = AddEdit({0, 100, 300, 160});
    edit->ReplaceSel(u"stay一二三");
    edit->InsertSysFace(4);
    edit->SetSel(4, -1);
    DragInto(other, 5);
    EXPECT_TRUE(Soon([&] { return Content(other) == "一二三[4]" && Content() == "stay"; }))
        << Content(other) << " and " << Content();
}

TEST_F(RichTextOnADesktop, ADragLosesNothingToTheLimitOfAnotherEdit)
{
    const auto other = AddEdit({0, 100, 300, 160});
    other->SetLimit(2);
    edit->ReplaceSel(u"stay一二三四");
    edit->SetSel(4, -1);
    DragInto(other, 5);
    ASSERT_TRUE(Soon([&] { return Content(other) == "一二"; })) << Content(other);
    EXPECT_EQ(Content(), "stay一二三四");
}

TEST_F(RichTextOnADesktop, NoKeyPassesTheLimit)
{
    edit->SetLimit(2);
    Run("xdotool" + MoveTo(At(edit, 0)) + " click 1");
    ASSERT_TRUE(Soon([&] { return edit->HasFocus(); }));
    Run("xdotool key a b c Return KP_Enter ctrl+KP_Add ctrl+alt+i ctrl+super+1 Home shift+Right");
    ASSERT_TRUE(Soon([&] { return edit->GetSel() == IQVRichEdit::Range{0, 1}; })) << Content();
    EXPECT_EQ(Content(), "ab");
}
