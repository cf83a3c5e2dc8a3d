#include "ZRMain_old/App/Plugin/Profile/ZRGuideEntranceLogic.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Report.h"
#include "VUdod/Include/ZR/Core/IZRNewbieGuideState.h"
#include "ZRMain_old/App/Include/IZRNewbieGuidePlugin.h"
#include "ZRMain_old/App/ZRAppUtil.h"

using namespace ZRUtil::Kernel;

void ZRGuideEntranceLogic::Init(IQVElement* panel, IZRPlugin* plugin)
{
    m_plugin = plugin;
    m_button = panel->FindByName(u"NewbieGuide");
    if (!m_button)
        return;
    m_listener.On(m_button, QVEvent::Click, [this] { OnNewbieGuideClick(); });
    ShowButton();
}

void ZRGuideEntranceLogic::ShowButton()
{
    constexpr uint32_t mostVisits = 5;
    const auto state = Util::Core::GetService<IZRNewbieGuideState>();
    m_button->SetHidden(!state || state->GetEnterCount() >= mostVisits);
}

void ZRGuideEntranceLogic::OnNewbieGuideClick()
{
    const auto plugin = m_plugin.Lock();
    if (const auto guide = ZRAppUtil::GetPlugin<IZRNewbieGuidePlugin>(plugin, ZRPluginKey::NewbieGuide))
        guide->ShowGuide();
    if (const auto state = Util::Core::GetService<IZRNewbieGuideState>())
        state->IncreaseEnterCount();
    ShowButton();
    const auto room = ZRAppUtil::GetRoom(plugin);
    ZRUtil::Report::ReportInRoom(u"click", u"newbieguide_click_enter", room,
                                 GetUserRoomRole(ZRUtil::Core::GetSelfUid(), room));
}
