#pragma once

#include "Platform/Core/Timer.h"
#include "VUdod/Base/Util/News.h"

class ZRRoom;

// Tells the server every few seconds that the user is still in the room. The answers tell the room what has
// changed.
class ZRRoomHeartBeat
{
public:
    explicit ZRRoomHeartBeat(ZRRoom& room);

    // The first beat follows after one interval, which the server has set the last time.
    void Start();
    void Stop();

    // Takes a heartbeat that the server pushed. Ignored after Stop.
    void OnPush(const mavu::love::HeartbeatRsp& news);

private:
    void OnRecvHeartBeat(const mavu::love::HeartbeatRsp& news);
    void ScheduleNextSend();
    void SendHeartBeat();
    void OnMissed();
    void CatchUp();

    ZRRoom& m_room;
    bool m_isRunning = false;
    bool m_isScheduled = false; // else an answer is awaited
    uint64_t m_interval = 5000; // milliseconds
    uint64_t m_lastSend = 0;

    bool m_hasMissed = false; // a heartbeat got no answer; pushes may be lost, too
    uint64_t m_lastMissed = 0;
    uint64_t m_lastCatchUp = 0;
    uint64_t m_pause = 0; // the least time between two catch-ups

    CKZTimerCallbackPtr m_timer;
    ZRNews m_news;
    ZRRequests m_requests;
};
