#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVRichText.h"

ZRMessageBox::ZRMessageBox()
{
    LoadLayout(u"platformxtml:Ctrl\\messageBox.xml|messagebox", nullptr);
    EndOnClick(u"ID_Button1", MessageBoxResult::FirstButton);
    EndOnClick(u"ID_Button2", MessageBoxResult::SecondButton);
    EndOnClick(u"ID_CloseButton", MessageBoxResult::CloseButton);
    if (const auto items = Find(u"ID_Items"))
        On(items, QVEvent::ItemClick, [this](IKZData* data) { OnItemClick(data); });
}

void ZRMessageBox::EndOnClick(std::u16string_view name, int32_t result)
{
    if (const auto button = Find(name))
        On(button, QVEvent::Click, [this, result] { End(result); });
}

void ZRMessageBox::End(int32_t result)
{
    m_result = result;
    Close(result);
}

void ZRMessageBox::SetTitle(std::u16string_view title)
{
    SetCaption(title);
    if (const auto label = Find<IQVText>(u"ID_StaticTitle"))
        label->SetText(title);
}

// A text takes the place of items.
void ZRMessageBox::SetText(std::u16string_view text)
{
    if (const auto label = Find<IQVText>(u"ID_StaticText"))
        label->SetText(text);
    if (const auto items = Find(u"ID_Items"))
        items->SetHidden(!text.empty());
}

HRESULT ZRMessageBox::AddLink(std::u16string_view kind, IKZData* item)
{
    const auto items = Find<IQVRichText>(u"ID_Items");
    return items && item ? items->AppendItem(kind, item) : E_FAIL;
}

void ZRMessageBox::OnItemClick(IKZData* data)
{
    constexpr int32_t link = 2;
    const auto item = Find<IQVRichText>(u"ID_Items")->GetItem(data->GetNumber<size_t>("nIndex"));
    if (item && item->GetNumber<int32_t>("Type") == link)
        End(MessageBoxResult::Link);
}

void ZRMessageBox::SetContentElement(IQVElement* element)
{
    if (const auto frame = Query<IQVFrame>(element))
        frame->SetParent(this);
}

void ZRMessageBox::SetSize(int32_t width, int32_t height) { IQVStandardWin::SetSize(width, height); }

void ZRMessageBox::SetButtonText(std::u16string_view first, std::u16string_view second)
{
    const auto label = [this](std::u16string_view name, std::u16string_view text)
    {
        const auto button = Find<IQVButton>(name);
        if (!button)
            return;
        button->SetText(text);
        button->SetHidden(text.empty());
    };
    label(u"ID_Button1", first.empty() ? second : first);
    label(u"ID_Button2", first.empty() ? first : second);
}

void ZRMessageBox::SetStyle(int32_t style)
{
    if (const auto button = Find(u"ID_CloseButton"))
        button->SetHidden(!style);
}

ComPtr<IQVStandardWin> ZRMessageBox::Build() { return Find(u"ID_Button1") ? this : nullptr; }

void ZRMessageBox::ShowNoShowAgain(bool show)
{
    if (const auto box = Find(u"NoShowAgain"))
        box->SetHidden(!show);
}

bool ZRMessageBox::GetNoShowAgain()
{
    const auto box = Find<IQVCheckBox>(u"NoShowAgain");
    return box && box->IsChecked();
}

int32_t ZRUtil::ShowMessageBox(IQVWin* parent, std::u16string_view text, std::u16string_view firstButton,
                               std::u16string_view secondButton, std::u16string_view title)
{
    const auto service = Util::Core::GetService<IZRMessageBoxService>();
    if (!service)
        return MessageBoxResult::None;
    const auto box = Make<ZRMessageBox>();
    box->SetTitle(title);
    box->SetText(text);
    box->SetButtonText(firstButton, secondButton);
    return service->Show(parent, box);
}
