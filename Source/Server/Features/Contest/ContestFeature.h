#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/pkrecordlist.pb.h"

namespace Server
{
// A room's contest with a rival room, which is only imagined: the side whose people give more in the time
// wins. In the side room the contest is its host's, and is seen only while she has the seat.
class ContestFeature final : public Feature
{
public:
    explicit ContestFeature(RoomServer& server);

    // Does nothing while a contest is running.
    void Start(Room& room, int64_t seconds = Rhythm::contestLength);
    void RaiseRival(Room& room, uint64_t beans);

    void OnGift(Room& room, const Present& gift) override;
    void Play(Crowd& crowd) override;

private:
    using StateReq = com::corvane::marble::love::proto::PkStateReq;
    using State = com::corvane::marble::love::proto::PkStateRsp;
    struct Contest
    {
        uint64_t end; // milliseconds of the clock
        uint64_t own = 0;
        uint64_t rival = 0;
        uint64_t host = 0; // the first who has had the seat since the start
    };

    uint32_t GetState(Visitor& visitor, const StateReq&, State& reply);
    Contest* Find(const Room& room);
    State Describe(const Room& room);
    void Announce(const Room& room) { m_server.Push(room, Push::PkState, Describe(room)); }
    void End(const Room& room);

    // The running contests, and a timer for the end of each, by room id.
    std::map<uint32_t, Contest> m_contests;
    CKZTimerCallbackPtr m_ends{[this](uint32_t roomId) { End(*m_server.FindRoom(roomId)); }};
};
} // namespace Server
