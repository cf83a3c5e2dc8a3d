#include "ZRMain_old/App/Plugin/VipSeats/ZRVipZoneCtrl.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/StandFor.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRHostSeatCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatCtrl.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <cmath>

namespace
{
// What the button to the next stage says, by the stage that runs now.
constexpr std::pair<ZRDatingStage, std::u16string_view> nextStages[] = {
    {ZRDatingStage::Unstarted, u"NextStage_Begin"},
    {ZRDatingStage::SelfIntro, u"NextStage_Choose"},
    {ZRDatingStage::ChooseLover, u"NextStage_Results"},
    {ZRDatingStage::ShowResult, u"NextStage_NextRound"},
};

// Rows bend around the host: the outer seats stand higher.
int32_t SeatRise(uint32_t position, uint32_t count)
{
    return int32_t(std::abs(float(count - 1) * 0.5f - float(position)) * 15 - 10);
}
} // namespace

ZRVipZoneCtrl::ZRVipZoneCtrl()
{
    m_processEvents->OnDatingStageChange = [this](IZRDatingProcess*, ZRDatingStage, IZRDatingStage*)
    { UpdateButtons(); };
    m_processEvents->OnSelfVipSeatChange = [this](IZRSeat*, IZRSeat*) { UpdateButtons(); };
    m_processEvents->OnHostChanged = [this](IZRDatingProcess*, IZRUser*) { UpdateButtons(); };
    m_waitingEvents->OnWaitingList = [this](bool isNew)
    {
        if (isNew)
            UpdateButtons();
    };
    m_actionEvents->OnActionResult = [this](IZRAction*, int32_t, uint32_t code, std::u16string_view)
    { OnActionResult(code); };
}

HRESULT ZRVipZoneCtrl::Create(IQVElement* parent, IKZData*)
{
    const auto plugin = m_plugin.Lock();
    const auto room = ZRAppUtil::GetRoom(plugin);
    m_seats = room ? room->GetDatingList() : nullptr;
    if (!m_seats || FAILED(LoadLayout(u"platformxtml_old:VipSeats.xml|VipSeatsCtrl", parent)))
        return E_FAIL;

    if (const auto seat = m_seats->GetHostSeat())
    {
        const auto control = Make<ZRHostSeatCtrl>();
        control->Init(plugin, seat);
        control->Create(Find(u"hostFrame"));
        InitButtons();
    }
    CreateSeatRow(ZRSeatType::Male, u"maleVipRow");
    CreateSeatRow(ZRSeatType::Female, u"femaleVipRow");
    if (const auto faces = Util::Core::GetService<IZREmotionFaceMgr>(); faces && !faces->IsReady())
        faces->RequestEmotionFaces();
    return S_OK;
}

void ZRVipZoneCtrl::CreateSeatRow(ZRSeatType type, std::u16string_view rowName)
{
    const auto row = Find(rowName);
    const uint32_t count = m_seats->GetSeatCount(type);
    for (uint32_t i = 0; row && i < count; ++i)
        if (const auto seat = m_seats->GetSeat(type, i))
        {
            const auto control = Make<ZRVipSeatCtrl>();
            control->Init(m_plugin.Lock(), seat);
            control->SetMargins(10, 0, 10, SeatRise(i, count));
            control->Create(row);
            control->SetName(Format(u"seat_%d_%d", type, i));
        }
}

// --- Leading the date

void ZRVipZoneCtrl::InitButtons()
{
    m_process = ZRAppUtil::GetDatingProcess(m_plugin.Lock());
    if (!m_process || !m_process->CheckHostRole())
        return;
    m_hostInOut = Find<IQVButton>(u"hostInOut");
    m_datingStage = Find<IQVButton>(u"datingStage");
    if (!m_hostInOut || !m_datingStage)
        return;
    On(m_hostInOut, QVEvent::Click, [this] { OnHostInOutClick(); });
    On(m_datingStage, QVEvent::Click, [this] { OnDatingStageClick(); });
    m_hostInOut->SetHidden(false);
    m_processEvents.SetEvtSrc(m_process);
    m_waitingEvents.SetEvtSrc(ZRAppUtil::GetRoom(m_plugin.Lock())->GetWaitingList());
    UpdateButtons();
}

void ZRVipZoneCtrl::UpdateButtons()
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto host = ZRUtil::Kernel::GetHostUser(m_seats);
    const bool isSelfHost = ZRUtil::Kernel::IsSelfUser(host);
    const bool isTakingPart = ZRUtil::Kernel::GetSelfSeat(room) ||
                              ZRUtil::Kernel::IsUserInWaitingList(ZRUtil::Core::GetSelfUid(), room);
    m_hostInOut->SetText(KZLoadString(isSelfHost ? u"LeaveHostSeat"
                                      : host     ? u"HostSeatTaken"
                                                 : u"TakeHostSeat"));
    StandFor(m_hostInOut, isSelfHost);
    m_hostInOut->SetEnabled(isSelfHost || (!host && !isTakingPart));
    // Without a host nothing goes on, so this is the button to find.
    m_hostInOut->SetStyle(host ? u"SeatAreaButton" : u"SeatAreaMainButton");

    m_datingStage->SetHidden(!isSelfHost);
    StandFor(m_datingStage, uint64_t(m_seats->GetDatingStageNo()));
    for (const auto& [stage, textKey] : nextStages)
        if (stage == m_seats->GetDatingStageNo())
            m_datingStage->SetText(KZLoadString(textKey));
}

void ZRVipZoneCtrl::OnHostInOutClick()
{
    const auto action = m_process->GetHostAction();
    if (!action)
        return;
    const uint64_t uid = ZRUtil::Core::GetSelfUid();
    const bool isSelfHost = ZRUtil::Kernel::IsSelfUser(ZRUtil::Kernel::GetHostUser(m_seats));
    Util::Log::Write(Util::Log::Failure, u"HOSTDROP",
                     isSelfHost ? u"hostbutton request host_out hostid: %llu"
                                : u"hostbutton request host_in hostid: %llu",
                     uid);
    if (SUCCEEDED(isSelfHost ? action->QuitHost(uid, m_actionEvents) : action->JoinHost(uid, m_actionEvents)))
        m_asking = WaitWith({m_hostInOut, m_datingStage});
}

void ZRVipZoneCtrl::OnDatingStageClick()
{
    const ComPtr<IQVElement> held = this;
    const ZRDatingStage stage = m_seats->GetDatingStageNo();
    if (stage == ZRDatingStage::SelfIntro && !ConfirmEndOfSelfIntro())
        return;
    // The date may have gone on meanwhile, or have another host.
    const auto action = m_process->GetHostAction();
    const bool isSelfHost = ZRUtil::Kernel::IsSelfUser(ZRUtil::Kernel::GetHostUser(m_seats));
    if (!action || !isSelfHost || stage != m_seats->GetDatingStageNo())
        return;
    if (SUCCEEDED(action->NextDatingStage(m_actionEvents)))
        m_asking = WaitWith({m_hostInOut, m_datingStage});
}

bool ZRVipZoneCtrl::ConfirmEndOfSelfIntro()
{
    const ComPtr<IQVWin> window = ZRAppUtil::GetMainWnd(m_plugin.Lock());
    const auto isRowTaken = [this](ZRSeatType type)
    {
        for (uint32_t i = 0; i < m_seats->GetSeatCount(type); ++i)
            if (const auto seat = m_seats->GetSeat(type, i); seat && seat->GetUser())
                return true;
        return false;
    };
    if (!isRowTaken(ZRSeatType::Male) || !isRowTaken(ZRSeatType::Female))
        return ZRUtil::ShowPrompt(window, u"TooFewVip"), false;
    const auto truthGame = Util::Core::GetService<IZRTruthActGameMgr>();
    return !truthGame || !truthGame->IsTruthActGameRunning() ||
           ZRUtil::Confirm(window, KZLoadString(u"TruthGameRunning"));
}

void ZRVipZoneCtrl::OnActionResult(uint32_t code)
{
    m_asking.reset();
    constexpr std::pair<uint32_t, std::u16string_view> texts[] = {
        {ErrorCode::BankCardCheckFailed, u"BankCardCheckFailed"}, {ErrorCode::TimeOut, u"ConnectionTimeOut"}};
    for (const auto& [known, text] : texts)
        if (code == known)
            ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(m_plugin.Lock()), text);
}
