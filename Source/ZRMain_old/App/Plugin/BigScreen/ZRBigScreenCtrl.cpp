#include "ZRMain_old/App/Plugin/BigScreen/ZRBigScreenCtrl.h"

#include "Platform/Core/Log.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "ZRMain_old/App/Plugin/BigScreen/Gifts/ZRGiftScreen.h"
#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <algorithm>

namespace
{
// The width of each screen is half of the control's width, plus this.
constexpr std::pair<std::u16string_view, int32_t> screens[] = {{u"DatingScreenContainer", 20},
                                                               {u"GiftScreenContainer", -20}};
} // namespace

HRESULT ZRBigScreenCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|BigScreenCtrl", parent)))
    {
        Util::Log::Write(Util::Log::Failure, u"BigScreen", u"Create Failed");
        return E_FAIL;
    }
    if (const auto container = Find(u"Container"))
    {
        LayoutContainers(container->GetSize());
        OnMessageOf(container, QVMsg::Sized, [this](QVMessage& message) { LayoutContainers(message.size); });
    }
    m_stageBar = BuildIn<ZRStageBar>(Find(u"StageBarFrm"));
    m_datingScreen = BuildIn<ZRDatingScreen>(Find(u"DatingScreenContainer"));
    BuildIn<ZRGiftScreen>(Find(u"GiftScreenContainer"));
    SyncDatingState();
    return S_OK;
}

void ZRBigScreenCtrl::SyncDatingState()
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto seats = room ? room->GetDatingList() : nullptr;
    const auto date = ZRAppUtil::GetDatingProcess(m_plugin.Lock());
    if (m_datingScreen)
        m_datingScreen->SetDatingList(seats);
    m_dateEvents->OnDatingStageChange =
        [this](IZRDatingProcess*, ZRDatingStage stageNo, IZRDatingStage* stage)
    { OnDatingStageChange(stageNo, stage); };
    m_dateEvents.SetEvtSrc(date, true);

    const bool isKnown = seats && seats->GetDatingStageNo() != ZRDatingStage::Unknown;
    OnDatingStageChange(isKnown ? seats->GetDatingStageNo() : ZRDatingStage::Unstarted,
                        date ? date->GetDatingStage() : nullptr);
}

void ZRBigScreenCtrl::OnDatingStageChange(ZRDatingStage stageNo, IZRDatingStage* stage)
{
    if (m_stageBar)
        m_stageBar->SetStage(stageNo);
    if (m_datingScreen)
        m_datingScreen->OnStageChange(stageNo, stage);
}

void ZRBigScreenCtrl::LayoutContainers(SIZE room)
{
    for (const auto& [name, beyondHalf] : screens)
        if (const auto screen = Find(name))
            screen->SetSize(std::max(0, room.cx / 2 + beyondHalf), room.cy);
}
