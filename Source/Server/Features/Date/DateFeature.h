#pragma once

#include "Server/Feature.h"

namespace Server
{
// Seats, stages and waiting lists: what hosts and guests do, as clients (DateFeature.cpp) and as simulated
// people (DatePlay.cpp). Gifts raise the level of a guest, and name the givers of each row.
class DateFeature final : public Feature
{
public:
    explicit DateFeature(RoomServer& server);

    void OnStandUp(Room& room, User& user) override;
    void OnStage(Room& room) override;
    void OnCouple(Room& room, User& man, User& woman) override;
    void OnGift(Room& room, const Present& gift) override;
    void Play(Crowd& crowd) override;

private:
    struct Date
    {
        std::map<uint64_t, uint64_t> received; // by each guest, since sitting down
        std::map<mavu::love::SEAT_TYPE, std::map<uint64_t, uint64_t>>
            given; // to a row in this round, by each giver
        int64_t secondsInStage = 0;
    };

    // The simulated host
    bool IsHostNeeded(Crowd& crowd);
    void Lead(Crowd& crowd, Date& date);
    void GoOn(Crowd& crowd, std::string_view line);

    std::map<uint32_t, Date> m_dates; // by room id
};
} // namespace Server
