#include "ZRMain_old/App/Ctrl/ZRHallWatch.h"

#include "Platform/Gui/IQVTabCtrl.h"
#include "ZRMain_old/App/ZRAppUtil.h"

void ZRHallWatch::Start(IZRPlugin* plugin, std::function<void(bool isInHall)> onChange)
{
    const auto host = ZRAppUtil::GetMainWndParentHwnd(plugin);
    const auto tabs = host ? host->FindByName<IQVTabCtrl>(u"ContainerTabCtrl") : nullptr;
    if (!tabs)
        return;
    m_listener.On(tabs, QVEvent::TabChange,
                  [onChange = std::move(onChange)](IKZData* change)
                  {
                      if (const auto tab = change ? change->Get("pTabButton").Object<IQVLabel>() : nullptr)
                          onChange(tab->GetName() == u"TB_Hall");
                  });
}
