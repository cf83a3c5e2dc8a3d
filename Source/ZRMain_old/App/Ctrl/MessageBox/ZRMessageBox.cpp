#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVRichText.h"

namespace
{
// Makes the second button the default: with the first one's look, at the right, and pressed by Return.
void LetSecondButtonLead(IQVWin& box)
{
    const auto first = box.FindByName<IQVButton>(u"ID_Button1");
    const auto second = box.FindByName<IQVButton>(u"ID_Button2");
    if (!first || !second)
        return;
    first->SetStyle(u"Button");
    second->SetStyle(u"PrimaryButton");
    first->SetMargins(0, 0, second->GetMargins().right, 0);
    second->SetMargins(0, 0, 0, 0);
    second->SetParent(second->GetParent()); // as the last of its row
    box.SetAttribute("default", u"ID_Button2");
}
} // namespace

ZRMessageBox::ZRMessageBox()
{
    if (FAILED(LoadLayout(u"platformxtml:Ctrl/messageBox.xml|messagebox", nullptr)))
        return;
    m_noShowAgain = Find<IQVCheckBox>(u"NoShowAgain");
    EndOn(u"ID_Button1", QVEvent::Click, MessageBoxResult::FirstButton);
    EndOn(u"ID_Button2", QVEvent::Click, MessageBoxResult::SecondButton);
    EndOn(u"ID_CloseButton", QVEvent::Click, MessageBoxResult::CloseButton);
    EndOn(u"Links", QVEvent::ItemClick, MessageBoxResult::Link);
}

void ZRMessageBox::EndOn(std::u16string_view name, uint32_t event, int32_t result)
{
    if (const auto element = Find(name))
        On(element, event,
           [=, this]
           {
               m_result = result;
               Close(result);
           });
}

void ZRMessageBox::SetTitle(std::u16string_view title)
{
    SetCaption(title);
    if (const auto label = Find<IQVText>(u"ID_StaticTitle"))
        label->SetText(title);
}

void ZRMessageBox::SetText(std::u16string_view text)
{
    if (const auto label = Find<IQVText>(u"ID_StaticText"))
        label->SetText(text);
}

HRESULT ZRMessageBox::AddLink(std::u16string_view kind, IKZData* item)
{
    const auto links = Find<IQVRichText>(u"Links");
    return links && SUCCEEDED(links->AppendItem(kind, item)) ? S_OK : E_FAIL;
}

void ZRMessageBox::SetContentElement(IQVElement* element)
{
    if (const auto content = Query<IQVFrame>(element))
        content->SetParent(Find(u"Content"));
}

void ZRMessageBox::SetSize(int32_t width, int32_t height)
{
    if (!width || !height)
        return;
    IQVStandardWin::SetSize(width, height);
    for (const auto* name : {u"Body", u"Content"})
        if (const auto element = Find(name))
            element->SetFillParent(true);
}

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
    // A box never proposes to cancel, so "Cancel" is not the default button.
    if (!second.empty() && first == KZLoadString(u"CANCEL"))
        LetSecondButtonLead(*this);
}

void ZRMessageBox::SetStyle(int32_t style)
{
    if (const auto button = Find(u"ID_CloseButton"))
        button->SetHidden(!style);
}

ComPtr<IQVStandardWin> ZRMessageBox::Build()
{
    const auto text = Find<IQVLabel>(u"ID_StaticText");
    const auto links = Find<IQVRichText>(u"Links");
    const bool hasText = text && !text->GetText().empty();
    if (text)
        text->SetHidden(!hasText);
    if (links)
        links->SetHidden(hasText || !links->GetItem(0));
    return GetChildren().empty() ? nullptr : this;
}

void ZRMessageBox::ShowNoShowAgain(bool show)
{
    if (m_noShowAgain)
        m_noShowAgain->SetHidden(!show);
}
