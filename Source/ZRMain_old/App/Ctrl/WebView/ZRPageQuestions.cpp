#include "ZRMain_old/App/Ctrl/WebView/ZRPageQuestions.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/WebOrigin.h"
#include "Platform/Gui/IQVEdit.h"
#include "Platform/Gui/Layout.h"
#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"

namespace
{
// Cuts a page's text, so that a long one does not push the buttons off the screen.
std::u16string_view Shorten(std::u16string_view text)
{
    constexpr int mostLines = 12;
    constexpr size_t longest = 500;
    size_t end = 0;
    for (int line = 0; line < mostLines && end < text.size(); ++line)
        end = std::min(text.find(u'\n', end), text.size() - 1) + 1;
    return Util::Text::CutAtCluster(text.substr(0, end), longest);
}

ComPtr<IQVEdit> AddField(ZRMessageBox& box, std::u16string_view proposal)
{
    const auto field = Util::QV::CreateElementByXtml<IQVEdit>(u"platformxtml:Ctrl/messageBox.xml|PageAnswer");
    if (!field)
        return nullptr;
    box.SetContentElement(field);
    field->SetText(proposal);
    field->SelectAll();
    field->SetFocus();
    return field;
}
} // namespace

bool ZRPageQuestions::Ask(const IQVWebCtrl& page, QVPageQuestion question, std::u16string_view text,
                          std::u16string& answer)
{
    const auto boxes = Util::Core::GetService<IZRMessageBoxService>();
    if (!boxes || m_isEnough)
        return false;
    const auto origin = WebOrigin::Of(page.GetAddress());
    const auto box = Make<ZRMessageBox>();
    box->SetTitle(
        Format(KZLoadString(u"PageAsks"), origin ? origin->ShownHost() : KZLoadString(u"PageOfNobody")));
    box->SetButtonText(KZLoadString(u"OK"),
                       question == QVPageQuestion::Alert ? u"" : KZLoadString(u"CANCEL"));
    box->SetText(question == QVPageQuestion::Leave ? KZLoadString(u"PageLeave") : Shorten(text));
    const auto field = question == QVPageQuestion::Prompt ? AddField(*box, answer) : nullptr;

    // A page could block the room with endless questions: from the second one on, the user can stop them.
    bool* const offersPeace = std::exchange(m_hasAsked, true) ? &m_isEnough : nullptr;
    const bool isYes = boxes->Show(page.GetOwnerWin(), box, offersPeace) == MessageBoxResult::FirstButton;
    if (field)
        answer = field->GetText();
    return isYes;
}
