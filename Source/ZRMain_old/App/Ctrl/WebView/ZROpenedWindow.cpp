#include "ZRMain_old/App/Ctrl/WebView/ZROpenedWindow.h"

ComPtr<IQVWebCtrl> ZROpenedWindow::Build(IQVElement* opener)
{
    if (FAILED(LoadLayout(u"platformxtml:Ctrl/OpenedWindow.xml|OpenedWindow", opener)) || !CreatePage({}))
        return Destroy(), nullptr;
    SetSize(GetSize().cx, GetSize().cy); // smaller on a small screen
    OnDestroyed(opener, [this] { Close(); });
    On(m_page.GetView(), QVEvent::PageLoaded,
       [this]
       {
           m_page.NameServer(); // "nobody" for a page that a script has written
           if (!IsShown())
               Show();
       });
    return m_page.GetView();
}
