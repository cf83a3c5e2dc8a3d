#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityWindowManager.h"

#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/WebOrigin.h"
#include "VUdod/Base/Util/Wnd.h"
#include "ZRMain_old/App/ZRAppUtil.h"

void ZRActivityWindowManager::Init(IZRPlugin* plugin)
{
    m_plugin = plugin;
    m_hall.Start(plugin,
                 [this](bool isInHall)
                 {
                     if (isInHall)
                         CloseForHall();
                 });
}

void ZRActivityWindowManager::ShowActivityWindow(const ZRActivityWindowInfo& info)
{
    if (info.modal)
        return ShowModal(info);
    if (const auto window = Open(info))
    {
        window->SetHidden(false);
        window->Open();
    }
}

ComPtr<ZRActivityWindow> ZRActivityWindowManager::Open(const ZRActivityWindowInfo& info)
{
    const auto plugin = m_plugin.Lock();
    const auto build = [&]() -> ComPtr<ZRActivityWindow>
    {
        const auto owner = ZRAppUtil::GetMainWndParentHwnd(plugin);
        if (!owner || !WebOrigin::Of(info.url))
            return nullptr;
        const auto window = Make<ZRActivityWindow>();
        if (window->InitWindow(plugin, owner, info) && !ZRUtil::Wnd::CenterOnWindow(window, owner))
            window->Centre();
        return window;
    };
    return m_windows.Open(plugin, build, info.id);
}

void ZRActivityWindowManager::ShowModal(const ZRActivityWindowInfo& info)
{
    // A modal window whose page has hidden it cannot be closed by the user, and makes way.
    if (m_modal && m_modal->IsHidden())
        m_modal->Close();
    if (m_modal || m_windows.Get(info.id) || !(m_modal = Open(info)))
        return;
    SetOverlayVisible(true);
    m_listener.OnMessage(m_modal, QVMsg::Sized,
                         [this](IQVElement* modal, QVMessage&) { SetOverlayVisible(!modal->IsHidden()); });
    m_listener.OnDestroyed(m_modal, [this] { OnModalGone(); });
    // ShowModal returns only when the window closes, and the rest of the document cannot wait so long.
    Util::Misc::GetMainThreadLoop()->PostTask([window = m_modal] { window->ShowModal(); });
}

void ZRActivityWindowManager::OnModalGone()
{
    m_modal = nullptr;
    SetOverlayVisible(false);
}

void ZRActivityWindowManager::SetOverlayVisible(bool visible)
{
    const auto room = ZRAppUtil::GetMainWnd(m_plugin.Lock());
    if (const auto overlay = room ? room->FindByName(u"ActivityOverlay") : nullptr)
        overlay->SetHidden(!visible);
}

void ZRActivityWindowManager::CloseForHall()
{
    for (const auto& [id, window] : m_windows.GetAll())
        if (window->ClosesWithHall())
            window->Close();
}
