#include "VUdod_old/Kernel/RoomMgr/ZRRoomHeartBeat.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoom.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"

using namespace mavu::love;

namespace
{
constexpr std::u16string_view logTag = u"ZRKernel|ZRRoomHeartBeat";
}

ZRRoomHeartBeat::ZRRoomHeartBeat(ZRRoom& room) : m_room(room), m_timer([this](uint32_t) { SendHeartBeat(); })
{
}

void ZRRoomHeartBeat::Start()
{
    Util::Log::Write(Util::Log::Information, logTag, u"Start in %llu seconds", m_interval / 1000);
    m_isRunning = true;
    m_hasMissed = false;
    m_lastSend = Clock::Now64();
    ScheduleNextSend();
}

void ZRRoomHeartBeat::Stop()
{
    if (!m_isRunning)
        return;
    Util::Log::Write(Util::Log::Information, logTag, u"Stop");
    m_isRunning = false;
    m_timer.Erase();
    m_requests.Forget();
}

// The next beat is due one interval after the last, however long the answer took.
void ZRRoomHeartBeat::ScheduleNextSend()
{
    m_isScheduled = true;
    const uint64_t elapsed = Clock::Now64() - m_lastSend;
    m_timer.SetTimeout(elapsed < m_interval ? m_interval - elapsed : 0);
}

void ZRRoomHeartBeat::SendHeartBeat()
{
    m_isScheduled = false;
    m_lastSend = Clock::Now64();
    HeartbeatReq request;
    request.set_room_id(ZRUtil::Protocol::RoomIdToUInt32(m_room.GetId()));
    const auto onReply = [this](const ZRReply& reply, const HeartbeatRsp& news)
    {
        if (!reply.Succeeded())
            return OnMissed();
        const ComPtr<IZRRoom> held = &m_room;
        CatchUp();
        if (m_news.Accept(reply))
            OnRecvHeartBeat(news);
        else
            ScheduleNextSend();
    };
    if (!m_requests.Send(Command::Heartbeat, request, onReply))
        OnMissed();
}

// Pushes may have been lost while heartbeats got no answer. CatchUp then lets everybody ask for the news: at
// once after a single gap, but on a line that breaks again and again only after growing pauses, or when the
// line has held for a minute.
void ZRRoomHeartBeat::OnMissed()
{
    constexpr uint64_t calm = 300'000;
    if (Clock::Now64() - m_lastMissed > calm)
        m_pause = 0;
    m_lastMissed = Clock::Now64();
    m_hasMissed = true;
    ScheduleNextSend();
}

void ZRRoomHeartBeat::CatchUp()
{
    constexpr uint64_t steady = 60'000;
    constexpr uint64_t shortest = 15'000;
    constexpr uint64_t longest = 900'000;
    const uint64_t now = Clock::Now64();
    if (!m_hasMissed || (now - m_lastCatchUp < m_pause && now - m_lastMissed < steady))
        return;
    m_hasMissed = false;
    m_lastCatchUp = now;
    m_pause = std::clamp(m_pause * 4, shortest, longest);
    Util::Core::FireExtensions(&IZRLineEvt::OnPushesMissed);
}

void ZRRoomHeartBeat::OnPush(const HeartbeatRsp& news)
{
    m_news.Renew();
    OnRecvHeartBeat(news);
}

void ZRRoomHeartBeat::OnRecvHeartBeat(const HeartbeatRsp& news)
{
    if (!m_isRunning)
        return;
    const uint64_t interval = std::max(news.heartbeat_time(), 1u) * uint64_t(1000);
    if (interval != m_interval)
        Util::Log::Write(Util::Log::Failure, logTag, u"heart beat %lu -> %lu", uint32_t(m_interval / 1000),
                         uint32_t(interval / 1000));
    if (std::exchange(m_interval, interval) != interval || !m_isScheduled)
        ScheduleNextSend();
    m_room.OnHeartBeatInfo(news);
}
