#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityPlugin.h"

#include "VUdod/Base/Util/Env.h"
#include "ZRMain_old/App/Include/IZRLotteryPlugin.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRChargeActivityPlugin::ZRChargeActivityPlugin()
{
    m_activityEvents->OnChargeActivityInfoCallback = [this](IZRChargeActivityMgr*, ZRChargeActivityInfo info,
                                                            uint32_t) { OnChargeActivityInfo(info); };
}

void ZRChargeActivityPlugin::OnInit()
{
    if (const auto activity = Util::Core::GetService<IZRChargeActivityMgr>())
    {
        m_activityEvents.SetEvtSrc(activity);
        activity->RequestChargeActivityInfo();
    }
}

void ZRChargeActivityPlugin::OnUninit() { m_activityEvents.ResetEvtSrc(); }

// The entrance stays even when the activity has ended.
void ZRChargeActivityPlugin::OnChargeActivityInfo(const ZRChargeActivityInfo& info)
{
    const bool isRunning = info.state == ZRChargeActivityInfo::Running;
    if (isRunning)
        m_entrance.Open(this, [this] { return BuildEntrance(); });
    GetPluginCenter()->SetEntranceState(ZRPluginKey::ChargeActivity, isRunning || m_entrance.Get());
}

ComPtr<IQVElement> ZRChargeActivityPlugin::BuildEntrance()
{
    const auto entrance = Util::QV::CreateElementByXtml(
        u"platformxtml:ChargeActivity\\ChargeActivity.xml|ShowChargeActivityImg",
        GetPluginCenter()->GetRegion(ZRRegion::MiddlePanel));
    if (!entrance)
        return nullptr;
    m_listener.On(entrance, QVEvent::Click, [this] { OnEntranceClick(); });
    PlaceEntrance(*entrance);
    return entrance;
}

// The entrance takes the lottery's place, or the one beside it if the lottery is shown already. A lottery
// that starts later is not shown.
void ZRChargeActivityPlugin::PlaceEntrance(IQVElement& entrance)
{
    const auto lottery = ZRAppUtil::GetPlugin<IZRLotteryPlugin>(this, ZRPluginKey::Lottery);
    const bool isBeside = lottery && lottery->GetLotteryEntryPos();
    entrance.SetMargins(0, GetPluginCenter()->GetEntranceOffset(ZRPluginKey::ChargeActivity),
                        isBeside ? entrance.GetMargins().right : 0, 0);
    entrance.SetHidden(false);
}

void ZRChargeActivityPlugin::OnEntranceClick()
{
    if (ZRUtil::Env::GetAutoTest())
        return;
    if (const auto window = m_window.Open(this, [this] { return BuildWindow(); }))
        window->Open();
}

ComPtr<ZRChargeActivityWnd> ZRChargeActivityPlugin::BuildWindow()
{
    const auto window = Make<ZRChargeActivityWnd>();
    window->Create(GetPluginCenter()->GetMainWnd());
    return window;
}
