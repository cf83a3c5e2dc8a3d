#include "ZRMain_old/App/Plugin/ActivityLayer/ZREmbedWindowManager.h"

#include "Platform/Core/WebOrigin.h"
#include "Platform/Gui/IQVPanel.h"
#include "ZRMain_old/App/ZRAppUtil.h"

void ZREmbedWindowManager::ShowEmbedWindow(const ZREmbedWindowInfo& info)
{
    const auto build = [&] { return Build(info); };
    if (const auto control = m_controls.Open(m_plugin.Lock(), build, info.id))
        control->SetHidden(info.initHide);
}

ComPtr<ZREmbedWindowCtrl> ZREmbedWindowManager::Build(const ZREmbedWindowInfo& info)
{
    const auto plugin = m_plugin.Lock();
    const auto room = ZRAppUtil::GetMainWnd(plugin);
    const auto panel = room ? room->GetRegion(ZRRegion::RightPanel) : nullptr;
    const auto stack = panel ? panel->FindByName<IQVPanel>(u"EmbedStack") : nullptr;
    if (!stack || info.id.empty() || !WebOrigin::Of(info.url))
        return nullptr;
    const auto control = Make<ZREmbedWindowCtrl>();
    return control->Init(plugin, stack, info) ? control : nullptr;
}
