#include "ZRMain_old/App/Plugin/NewbieGuide/ZRNewbieGuidePlugin.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Include/ZR/Core/IZRNewbieGuideState.h"

void ZRNewbieGuidePlugin::OnInit()
{
    const auto state = Util::Core::GetService<IZRNewbieGuideState>();
    if (state && state->IsGuideShown())
        return;
    ShowGuide();
    if (state && IsGuideVisible())
        state->SetGuideShown();
}

void ZRNewbieGuidePlugin::ShowGuide()
{
    if (const auto guide = m_guide.Open(this, [this] { return BuildGuide(); }))
        guide->ShowGuide();
}

bool ZRNewbieGuidePlugin::IsGuideVisible()
{
    const auto frame = GetFrame();
    return frame && !frame->IsHidden();
}

ComPtr<IQVFrame> ZRNewbieGuidePlugin::GetFrame()
{
    const auto center = GetPluginCenter();
    return center ? center->GetRegion(ZRRegion::NewbieGuide) : nullptr;
}

ComPtr<ZRNewbieGuideCtrl> ZRNewbieGuidePlugin::BuildGuide()
{
    const auto guide = Make<ZRNewbieGuideCtrl>();
    guide->SetPlugin(this);
    guide->Create(GetFrame());
    return guide;
}
