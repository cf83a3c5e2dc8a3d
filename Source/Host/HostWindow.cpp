/*
 * Builds the host's window from its layout and switches it between a room and the hall. SetMainWnd
 * puts a room's window inside, ShowStatus shows a text and perhaps a button, and a tab change
 * leads to ShowTab, which hides one side and shows the other. Elements are looked up by name at
 * each use, and an element that the layout lacks is skipped.
 */
#include "Host/HostWindow.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVTabCtrl.h"
#include "Platform/Gui/Layout.h"
#include "ZRMain_old/App/Include/IZRMainWnd.h"

namespace
{
constexpr char16_t tabsName[] = u"ContainerTabCtrl";
constexpr int32_t roomTab = 1;

bool IsInHall(IQVTabCtrl* tabs) { return tabs && tabs->GetSelectedTab()->GetName() == u"TB_Hall"; }
} // namespace

HostWindow::HostWindow()
{
    Create(nullptr);
    Util::QV::FillElementByXtml(u"platformxtml:Host.xml|HostWnd", this);
    if (const auto tabs = FindByName<IQVTabCtrl>(tabsName))
    {
        // The tab is selected before the listener is added, so this first choice does not run
        // ShowTab.
        tabs->SelectTab(roomTab);
        m_listener.On(tabs, QVEvent::TabChange, [this] { ShowTab(); });
    }
    Centre();
}

void HostWindow::SetMainWnd(IZRMainWnd* window)
{
    LeaveHall();
    m_room = window;
    m_listener.OnDestroyed(window, [this] { m_room = nullptr; });
    window->SetParent(this);
    window->SetMargins(0, 0, 0, 0);
    window->SetFillParent(true);
    Appear();
}

void HostWindow::Appear()
{
    if (!IsShown())
        Show();
}

void HostWindow::ShowUserCount(uint32_t count)
{
    if (const auto label = FindByName<IQVLabel>(u"UserCount"))
        label->SetText(Format(KZLoadString(u"UserCount", u"host"), count));
}

void HostWindow::ShowStatus(std::u16string_view text, std::function<void()> tryAgain)
{
    // A room replaces this caption by its name.
    SetCaption(text);
    if (const auto label = FindByName<IQVLabel>(u"Status"))
        label->SetText(text);
    const auto button = FindByName<IQVButton>(u"TryAgain");
    if (!button)
        return;
    button->SetHidden(!tryAgain);
    // The handler of an earlier status has to go first, or one click would run both.
    m_listener.Leave(button);
    if (tryAgain)
        m_listener.On(button, QVEvent::Click, std::move(tryAgain));
}

void HostWindow::LeaveHall()
{
    const auto tabs = FindByName<IQVTabCtrl>(tabsName);
    if (!IsInHall(tabs))
        return;
    tabs->SelectTab(roomTab);
    // Firing the event by hand brings the constructor's listener to ShowTab, which reads the
    // selected tab from the control itself.
    const auto change = Make<IKZData>();
    change->Set("pTabButton", tabs->GetSelectedTab());
    tabs->Fire(QVEvent::TabChange, change);
}

void HostWindow::ShowTab()
{
    const bool isInHall = IsInHall(FindByName<IQVTabCtrl>(tabsName));
    if (m_room)
        m_room->SetHidden(isInHall);
    if (const auto status = FindByName(u"StatusPanel"))
        status->SetHidden(isInHall);
    if (const auto hall = FindByName(u"Hall"))
        hall->SetHidden(!isInHall);
}
