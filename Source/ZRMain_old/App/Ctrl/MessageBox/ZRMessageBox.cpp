#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVRichText.h"

ZRMessageBox::ZRMessageBox()
{
    if (FAILED(LoadLayout(u"platformxtml:Ctrl/messageBox.xml|messagebox", nullptr)))
        return;
    m_noShowAgain = Find<IQVCheckBox>(u"NoShowAgain");
    EndOnClick(u"ID_Button1", MessageBoxResult::FirstButton);
    EndOnClick(u"ID_Button2", MessageBoxResult::SecondButton);
    EndOnClick(u"ID_CloseButton", MessageBoxResult::CloseButton);
}

void ZRMessageBox::EndOnClick(std::u16string_view button, int32_t result)
{
    if (const auto element = Find(button))
        On(element, QVEvent::Click, [=, this] { End(result); });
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

void ZRMessageBox::SetText(std::u16string_view text)
{
    if (const auto label = Find<IQVText>(u"ID_StaticText"))
        label->SetText(text);
}
HRESULT ZRMessageBox::AddLink(std::u16string_view kind, IKZData* item)
{
    const auto links = Find<IQVRichText>(u"Links");
    if (!links || FAILED(links->AppendItem(kind, item)))
        return E_FAIL;
    On(links, QVEvent::ItemClick,
       [this, links = links.Get()](IKZData* data)
       {
           constexpr int32_t link = 2;
           const auto clicked = links->GetItem(data->GetNumber<size_t>("nIndex"));
           if (clicked && clicked->GetNumber<int32_t>("Type") == link)
               End(MessageBoxResult::Link);
       });
    return S_OK;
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
