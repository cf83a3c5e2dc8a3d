#include "ZRMain_old/App/ZRRoomEntry.h"

#include "Platform/Core/Clock.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Include/ZR/Core/IZRDataReport.h"
#include "VUdod/Include/ZR/Core/IZRShellService.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"

ZRRoomEntry::ZRRoomEntry() : m_tasks(this), m_enterReports(this)
{
    m_roomEvents->OnStateChange = [this](IZRRoom*, ZRRoomState state, uint32_t flag)
    { OnStateChange(state, flag); };
    m_roomEvents->OnRoomInfoChange = [this](IZRRoom*) { TellShell(); };
    m_userEvents->OnCommit = [this](uint64_t, uint32_t code) { OnCommit(code); };
    m_processEvents->OnExit = [this]
    {
        m_processExits = true;
        FinishQuitReports();
    };
}

void ZRRoomEntry::Init(uint64_t showNo)
{
    m_showNo = showNo;
    m_room = ZRUtil::Kernel::GetRoomByShowNo(showNo);
}

void ZRRoomEntry::SetParams(IKZData* startValues)
{
    m_startValues = startValues ? ComPtr<IKZData>(startValues) : Make<IKZData>();
    m_bootData.Update(*m_startValues);
}

void ZRRoomEntry::Enter()
{
    m_roomEvents.SetEvtSrc(m_room);
    const ZRRoomState state = GetRoomState();
    m_goal = m_room && m_room->IsOnItsWayOut() ? Goal::InAfterExit : Goal::In;
    if (m_goal == Goal::InAfterExit)
        return;
    FinishEnterReports();
    m_isStartReportDue = m_isEnterReportDue = m_isQuitReportDue = true;
    if (!m_room)
        return Fire(&IZRRoomEntryEvt::OnRoomEnter, 0, ErrorCode::NoResult, u"");
    if (state == ZRRoomState::In)
        return m_tasks.Post(0, &ZRRoomEntry::OnEnterState, state);
    if (const auto report = Util::Core::GetService<IZRDataReport>())
        report->ReportNumbers(u"roomentry", {uint32_t(m_showNo), 0, 0, 0});
    m_enterTick = Clock::GetTickCount();
    // If other code has begun to enter the room already, this entry joins that one.
    m_room->Enter(m_bootData.channelId, m_bootData.cycle, m_bootData.dayCycle);
}

void ZRRoomEntry::EnterAgain()
{
    if (m_goal == Goal::InAfterExit)
        Enter();
}

void ZRRoomEntry::Exit()
{
    m_goal = Goal::Out;
    FinishEnterReports();
    if (std::exchange(m_isQuitReportDue, false))
    {
        m_quitWindowSizes.push_back(GetWindowSizeText());
        m_tasks.Post(200, &ZRRoomEntry::ReportQuitRoom);
    }
    if (m_processExits)
        FinishQuitReports();
    m_window = nullptr;
    if (GetRoomState() == ZRRoomState::Out)
        m_tasks.Post(0, &ZRRoomEntry::OnEnterState, ZRRoomState::Out);
    else
        m_room->Exit();
}

void ZRRoomEntry::OnEnterState(ZRRoomState state)
{
    if (state != GetRoomState())
        return;
    if (state == ZRRoomState::In)
        Fire(&IZRRoomEntryEvt::OnRoomEnter, GetRoomId(), 0, u"");
    else
        Fire(&IZRRoomEntryEvt::OnRoomExit, GetRoomId(), 0);
}

void ZRRoomEntry::OnStateChange(ZRRoomState state, uint32_t flag)
{
    const ComPtr<IZRRoomEntry> held = this;
    m_userEvents.ResetEvtSrc();
    if (state == ZRRoomState::In && m_goal != Goal::InAfterExit)
        OnEntered(flag);
    if (state == ZRRoomState::Out)
        OnLeft(flag);
}

void ZRRoomEntry::OnEntered(uint32_t flag)
{
    m_timeConsumed = Clock::GetTickCount() - m_enterTick;
    if (m_goal != Goal::In || flag != ZRRoomFlag::InitUserInfo || !InitUserInfo())
        Fire(&IZRRoomEntryEvt::OnRoomEnter, GetRoomId(), 0, u"");
    if (m_goal != Goal::In || GetRoomState() != ZRRoomState::In)
        return;
    TellShell();
    ScheduleEnterReports();
    if (const auto shell = Util::Core::GetService<IZRShellService>())
        shell->OnRoomEntered(m_room->GetName(), uint32_t(m_room->GetShowNo()));
}

void ZRRoomEntry::OnLeft(uint32_t flag)
{
    m_roomEvents.ResetEvtSrc();
    const bool isThrownOut = flag == ZRRoomFlag::KickedOut || flag == ZRRoomFlag::KickedOff;
    if (m_goal == Goal::InAfterExit && !isThrownOut)
        return m_tasks.Post(0, &ZRRoomEntry::EnterAgain);
    m_goal = Goal::Out;
    if (flag == ZRRoomFlag::KickedOut)
        return Fire(&IZRRoomEntryEvt::OnSelfBeKickOutRoom, GetRoomId());
    if (flag != ZRRoomFlag::EnterFailed)
        return Fire(&IZRRoomEntryEvt::OnRoomExit, GetRoomId(),
                    flag == ZRRoomFlag::ExitFailed ? GetFailure(ZRRoomRequest::Exit) : 0);
    m_timeConsumed = Clock::GetTickCount() - m_enterTick;
    ScheduleEnterReports();
    KZAssert(u"进房间失败");
    Fire(&IZRRoomEntryEvt::OnRoomEnter, GetRoomId(), GetFailure(ZRRoomRequest::Enter),
         m_room->GetLastErrorMsg());
}

uint32_t ZRRoomEntry::GetFailure(ZRRoomRequest request) const
{
    return m_room->GetRequestResult(request).value_or(ErrorCode::NoResult);
}

void ZRRoomEntry::TellShell()
{
    const auto shell = Util::Core::GetService<IZRShellService>();
    if (shell && m_goal == Goal::In)
        shell->OnRoomInfo(m_room->GetName(), m_room->GetUserCount(), uint32_t(m_room->GetShowNo()));
}

// --- The profile of a new user

namespace
{
struct TextEdit
{
    std::string_view key;
    void (IZRUserModify::*edit)(std::u16string_view);
};
constexpr TextEdit textEdits[] = {
    {"s_nick", &IZRUserModify::EditNick},
    {"s_addr_country", &IZRUserModify::EditAddrCountry},
    {"s_addr_prov", &IZRUserModify::EditAddrProvince},
    {"s_addr_city", &IZRUserModify::EditAddrCity},
    {"s_hometown_country", &IZRUserModify::EditHometownCountry},
    {"s_hometown_prov", &IZRUserModify::EditHometownProvince},
    {"s_hometown_city", &IZRUserModify::EditHometownCity},
};

struct NumberEdit
{
    std::string_view key;
    void (IZRUserModify::*edit)(uint32_t);
};
constexpr NumberEdit numberEdits[] = {
    {"n_gender", &IZRUserModify::EditGender},           {"n_blood_type", &IZRUserModify::EditBloodType},
    {"n_birthday_year", &IZRUserModify::EditBirthYear}, {"n_birthday_month", &IZRUserModify::EditBirthMonth},
    {"n_birthday_day", &IZRUserModify::EditBirthDay},
};
} // namespace

bool ZRRoomEntry::InitUserInfo()
{
    const auto user = Query<IZRUserModify>(ZRUtil::Kernel::GetSelfUser());
    const auto isGiven = [this](const auto& edit) { return !m_startValues->Get(edit.key).IsEmpty(); };
    if (!user || (std::ranges::none_of(textEdits, isGiven) && std::ranges::none_of(numberEdits, isGiven)))
        return false;

    m_userEvents.SetEvtSrc(user);
    for (const auto& [key, edit] : textEdits)
        (user->*edit)(m_startValues->GetText(key));
    for (const auto& [key, edit] : numberEdits)
        (user->*edit)(m_startValues->GetNumber<uint32_t>(key));
    if (!ZRUtil::Kernel::IsValidGender(m_startValues->GetNumber<uint32_t>("n_gender")))
        user->EditGender(ZRGender::Female);
    Util::Log::Write(Util::Log::Information, u"RoomEntry", u"Init User Info");
    user->Commit();
    return true;
}

void ZRRoomEntry::OnCommit(uint32_t code)
{
    m_userEvents.ResetEvtSrc();
    if (code)
        KZAssert(u"初始化用户信息失败");
    Fire(&IZRRoomEntryEvt::OnRoomEnter, GetRoomId(), code ? ErrorCode::NoResult : 0, u"");
}

// --- Usage records

void ZRRoomEntry::ScheduleEnterReports()
{
    m_enterReports.Post(10000, &ZRRoomEntry::ReportStartParams);
    m_enterReports.Post(12000, &ZRRoomEntry::ReportEnterRoom);
}

void ZRRoomEntry::FinishEnterReports()
{
    m_enterReports.RevokeAll();
    ReportStartParams();
    ReportEnterRoom();
}

void ZRRoomEntry::ReportStartParams()
{
    const auto report = Util::Core::GetService<IZRDataReport>();
    if (std::exchange(m_isStartReportDue, false) && report)
        report->ReportStart(m_startValues);
}

void ZRRoomEntry::ReportEnterRoom()
{
    const auto report = Util::Core::GetService<IZRDataReport>();
    if (!std::exchange(m_isEnterReportDue, false) || !report || !m_room)
        return;
    const auto record = Make<IKZData>();
    record->Set("int1", 1);
    record->Set("roomId", GetRoomId());
    record->Set("int2", m_room->GetRequestResult(ZRRoomRequest::Enter).value_or(0));
    record->Set("timeconsume", m_timeConsumed);
    record->Set("str4", m_startValues->GetText("sourceVersion"));
    record->Set("str1", GetWindowSizeText());
    report->ReportRecord(u"enterroom", record);
}

void ZRRoomEntry::FinishQuitReports()
{
    while (!m_quitWindowSizes.empty())
        ReportQuitRoom();
}

void ZRRoomEntry::ReportQuitRoom()
{
    if (m_quitWindowSizes.empty())
        return;
    const std::u16string windowSize = std::move(m_quitWindowSizes.front());
    m_quitWindowSizes.pop_front();
    const auto report = Util::Core::GetService<IZRDataReport>();
    if (!report)
        return;
    const auto record = Make<IKZData>();
    record->Set("timeconsume", Clock::GetTickCount() - m_enterTick);
    record->Set("int1", m_processExits ? 1 : 2);
    record->Set("str1", windowSize);
    record->Set("roomId", GetRoomId());
    report->ReportRecord(u"quitroom", record);
}

std::u16string ZRRoomEntry::GetWindowSizeText() const
{
    const SIZE size = m_window ? m_window->GetSize() : SIZE();
    return Format(u"windowWidth:%d,windowHeight:%d", size.cx, size.cy);
}
