#include "ZRMain_old/App/Ctrl/WebView/ZROpenedWindow.h"

#include "Platform/Core/WebOrigin.h"
#include "Platform/Gui/IQVLabel.h"

ComPtr<IQVWebCtrl> ZROpenedWindow::Build(IQVElement* opener)
{
    if (FAILED(LoadLayout(u"platformxtml:Ctrl/OpenedWindow.xml|OpenedWindow", opener)) ||
        !m_page.Create(Find(u"PageFrame"), {}))
        return Destroy(), nullptr;
    SetSize(GetSize().cx, GetSize().cy); // smaller on a small screen
    OnDestroyed(opener, [this] { Close(); });
    On(m_page.GetView(), QVEvent::PageLoaded, [this] { OnLoaded(); });
    return m_page.GetView();
}

void ZROpenedWindow::OnLoaded()
{
    const auto origin = WebOrigin::Of(m_page.GetView()->GetAddress());
    const std::u16string server = origin ? origin->host : u"";
    SetCaption(server);
    if (const auto title = Find<IQVLabel>(u"Title"))
        title->SetText(server);
    if (!IsShown())
        Show();
}
