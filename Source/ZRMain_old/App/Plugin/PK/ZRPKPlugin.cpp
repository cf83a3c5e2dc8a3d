#include "ZRMain_old/App/Plugin/PK/ZRPKPlugin.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/Layout.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/pkrecordlist.pb.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
constexpr char16_t tag[] = u"ZRPKPlugin";

constexpr uint32_t running = 1;
constexpr uint32_t ended = 3;

constexpr uint64_t second = 1000;
constexpr uint64_t firstDelay = 2 * second;
constexpr uint64_t usualDelay = 300 * second;
constexpr uint64_t timeOfResult = 300 * second;
// Seconds
constexpr uint64_t longestInterval = 24 * 3600;
constexpr uint64_t longestContest = 100 * 3600;

ComPtr<IQVLabel> FindLabel(IQVElement* frame, std::u16string_view name)
{
    return frame ? frame->FindByName<IQVLabel>(name) : nullptr;
}
} // namespace

ZRPKPlugin::ZRPKPlugin()
{
    m_pushes.On(Push::PkState,
                [this](const State& state)
                {
                    m_question.Renew();
                    handleRsp(state);
                });
    m_seatEvents->OnDatingListChange = [this](IZRDatingList*) { OnDatingListChange(); };
}

void ZRPKPlugin::OnInit()
{
    if (const auto room = GetRoom())
        m_seatEvents.SetEvtSrc(room->GetDatingList(), true);
    m_pushes.Start();
    m_timers.SetTimeout(firstDelay, FirstRequest);
}

void ZRPKPlugin::OnUninit()
{
    m_timers.Erase();
    m_pushes.Stop();
    m_question.Forget();
    m_seatEvents.ResetEvtSrc();
}

void ZRPKPlugin::OnTimer(uint32_t timer)
{
    switch (timer)
    {
    case FirstRequest:
    case NextRequest: return requestPkInfo();
    case EndOfResult: return HideFrame();
    case Countdown:
        const uint64_t left = GetSecondsLeft();
        ShowLeftTime(left);
        if (!left)
            StopCountdown();
    }
}

// A contest may belong to the host, so a new host may bring one.
void ZRPKPlugin::OnDatingListChange()
{
    const uint64_t host = FindHostUid();
    if (std::exchange(m_hostUid, host) != host && host)
        requestPkInfo();
}

uint64_t ZRPKPlugin::FindHostUid()
{
    const auto host = ZRUtil::Kernel::GetHostUser(GetRoom());
    return host ? host->GetUid() : 0;
}

// --- The server's word

void ZRPKPlugin::requestPkInfo()
{
    com::corvane::marble::love::proto::PkStateReq request;
    request.set_room_id(ZRAppUtil::GetRoomId(this));
    if (!m_question.Ask(Command::GetPkState, request,
                        [this](const ZRReply& reply, const State& state) { OnReply(reply, state); }))
        Util::Log::Write(Util::Log::Failure, tag, u"requestPkInfo Send Fail!");
}

void ZRPKPlugin::OnReply(const ZRReply& reply, const State& state)
{
    if (reply.Succeeded())
        return handleRsp(state);
    if (reply.isUnreadable)
        return Util::Log::Write(Util::Log::Failure, tag, u"requeset pk info parse pkg failed");
    Util::Log::Write(Util::Log::Failure, tag, u"requestPkInfo failed, code=%u %s", reply.code, reply.text);
}

void ZRPKPlugin::handleRsp(const State& state)
{
    Util::Log::Write(Util::Log::Detail, tag, u"pk state %u -> %u", m_lastState, state.state());
    if (!IsPkVisible(state))
        EndContest(state);
    else if (m_deadline || StartCountdown(state.left_time()))
        ShowContest(state);
    else
        return;
    m_lastState = state.state();
}

bool ZRPKPlugin::IsPkVisible(const State& state)
{
    const uint64_t host = FindHostUid();
    return state.state() == running && (state.bind_host() != 1 || (host && host == state.host_uid()));
}

void ZRPKPlugin::ShowContest(const State& state)
{
    const auto build = [this]
    {
        const auto screen = GetPluginCenter()->GetRegion(ZRRegion::BigScreen);
        return screen ? Util::QV::CreateElementByXtml(u"platformxtml_old:PK\\PK.xml|PKFrame", screen)
                      : nullptr;
    };
    if (const auto frame = m_frame.Open(this, build))
        frame->SetHidden(false);
    m_timers.Erase(EndOfResult);
    m_isResultKept = false;
    ShowPkValues(state.self_value(), state.other_value());
    ShowLeftTime(GetSecondsLeft());

    const uint64_t interval = std::min<uint64_t>(state.query_interval(), longestInterval);
    m_timers.SetTimeout(interval ? interval * second : usualDelay, NextRequest);
}

// No request is planned: the next contest is pushed.
void ZRPKPlugin::EndContest(const State& state)
{
    StopCountdown();
    if (m_lastState == running && state.state() == ended)
    {
        ShowLeftTime(0);
        m_isResultKept = true;
        m_timers.SetTimeout(timeOfResult, EndOfResult);
    }
    else if (!m_isResultKept)
        HideFrame();
}

void ZRPKPlugin::HideFrame()
{
    m_isResultKept = false;
    if (const auto frame = m_frame.Get())
        frame->SetHidden(true);
}

// --- The countdown

bool ZRPKPlugin::StartCountdown(uint64_t seconds)
{
    if (seconds > longestContest)
        return false;
    m_deadline = Clock::Now64() + seconds * second;
    m_timers.SetInterval(second, Countdown);
    return true;
}

void ZRPKPlugin::StopCountdown()
{
    m_timers.Erase(Countdown);
    m_deadline.reset();
}

// A second that has begun still counts.
uint64_t ZRPKPlugin::GetSecondsLeft() const
{
    const uint64_t now = Clock::Now64();
    return m_deadline > now ? (*m_deadline - now + second - 1) / second : 0;
}

// --- The frame

void ZRPKPlugin::ShowLeftTime(uint64_t seconds)
{
    const auto time = int32_t(seconds);
    if (const auto label = FindLabel(m_frame.Get(), u"leftTime"))
        label->SetText(Format(u"%02d:%02d:%02d", time / 3600, time / 60 % 60, time % 60));
}

// A number that is too long for its place can be read in the tip.
void ZRPKPlugin::ShowPkValues(uint64_t own, uint64_t other)
{
    for (const auto& [name, value] : {std::pair{u"selfValue", own}, {u"otherValue", other}})
        if (const auto label = FindLabel(m_frame.Get(), name))
        {
            label->SetText(Util::Text::FromNumber(value));
            label->SetTooltip(label->GetText());
        }
}
