#include "ZRMain_old/App/Plugin/ActivityLayer/ZRLayerWin.h"

#include "ZRMain_old/App/ZRAppUtil.h"

bool ZRLayerWin::Init(IZRPlugin* plugin)
{
    const auto room = ZRAppUtil::GetMainWnd(plugin);
    const auto frame = room ? room->GetRegion(ZRRegion::MainFrame) : nullptr;
    if (!frame ||
        FAILED(LoadLayout(u"platformxtml_old:ActivityLayer\\ActivityLayer.xml|ActivityLayerWin", frame)) ||
        !GetContentFrame())
        return Destroy(), false;
    m_hall.Start(plugin, [this](bool isInHall) { SetHidden(isInHall); });
    return true;
}
