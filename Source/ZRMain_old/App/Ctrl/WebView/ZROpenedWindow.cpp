#include "ZRMain_old/App/Ctrl/WebView/ZROpenedWindow.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Core/WebOrigin.h"
#include "Platform/Gui/IQVLabel.h"

ComPtr<IQVWebCtrl> ZROpenedWindow::Build(IQVElement* opener)
{
    if (FAILED(LoadLayout(u"platformxtml:Ctrl/OpenedWindow.xml|OpenedWindow", opener)) ||
        !m_page.Create(Find(u"PageFrame"), {}))
        return Destroy(), nullptr;
    SetSize(GetSize().cx, GetSize().cy); // smaller on a small screen
    OnDestroyed(opener, [this] { Close(); });
    On(m_page.GetView(), QVPageEvent::Moved, [this] { NameServer(); });
    On(m_page.GetView(), QVEvent::PageLoaded,
       [this]
       {
           NameServer();
           if (!IsShown())
               Show();
       });
    return m_page.GetView();
}

// A script can write into the window in place of the server that is named, so each address counts.
void ZROpenedWindow::NameServer()
{
    const auto origin = WebOrigin::Of(m_page.GetView()->GetAddress());
    const std::u16string server = origin ? origin->ShownHost() : KZLoadString(u"PageOfNobody");
    SetCaption(server);
    if (const auto title = Find<IQVLabel>(u"Title"))
        title->SetText(server);
}
