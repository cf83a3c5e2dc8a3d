#include "ZRMain_old/App/Ctrl/WebView/ZRPageWindow.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Core/WebOrigin.h"
#include "Platform/Gui/IQVLabel.h"

bool ZRPageWindow::CreatePage(ZRSignedInPage::Manner manner)
{
    if (!m_page.Create(Find(u"PageFrame"), std::move(manner)))
        return false;
    // The title follows each change of the address, and not only each load: a script can also replace the
    // content of a page that a server has sent.
    On(m_page.GetView(), QVPageEvent::Moved, [this] { NameServer(); });
    return true;
}

void ZRPageWindow::NameServer()
{
    const auto title = Find<IQVLabel>(u"title");
    const bool isOurs = m_page.IsAtHome();
    if (!title || (isOurs && !m_ownTitle))
        return;
    if (!m_ownTitle)
        m_ownTitle = title->GetText();
    const auto origin = WebOrigin::Of(m_page.GetView()->GetAddress());
    const std::u16string server = origin ? origin->ShownHost() : KZLoadString(u"PageOfNobody");
    title->SetText(isOurs ? *m_ownTitle : server);
    SetCaption(title->GetText());
}
