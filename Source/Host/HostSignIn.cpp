/*
 * Starts the sign-in plugin for the room just joined, once the guide region is hidden or absent,
 * and ends it with the room's main window or at the next Join.
 */
#include "Host/HostSignIn.h"

#include "Platform/Core/PlatformCore.h"

namespace
{
constexpr GUID signInPluginClass = "{8E3B6C47-1F5A-4D92-B0C8-74A9D2E61F35}"_guid;
}

void HostSignIn::Join(IZRPluginCenter* center)
{
    Stop();
    m_center = center;
    m_listener.OnDestroyed(center->GetMainWnd(), [this] { Stop(); });
    if (const auto guide = center->GetRegion(ZRRegion::NewbieGuide))
        m_listener.OnMessage(guide, QVMsg::Sized, [this](QVMessage&) { StartAfterGuide(); });
    // The guide may be absent or hidden already, so this cannot wait for a Sized message.
    StartAfterGuide();
}

void HostSignIn::StartAfterGuide()
{
    const auto guide = m_center->GetRegion(ZRRegion::NewbieGuide);
    // The guide also closes when its room does, and then there is nothing to start.
    if (m_plugin || !m_center->GetMainWnd() || (guide && !guide->IsHidden()))
        return;
    m_plugin = Util::Core::CreateObject<IZRPlugin>(signInPluginClass);
    if (m_plugin)
        m_plugin->Init(m_center);
}

void HostSignIn::Stop()
{
    m_listener.LeaveAll();
    // m_plugin is empty before Uninit runs, so a nested Stop does not end the plugin twice.
    if (const auto plugin = std::exchange(m_plugin, nullptr))
        plugin->Uninit();
    m_center = nullptr;
}
