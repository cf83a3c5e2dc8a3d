#pragma once

#include "Server/Feature.h"

namespace mavu::love
{
class GetWealthRankReq;
class GetWealthRankRsp;
} // namespace mavu::love

namespace Server
{
// The people who stand out in a room: the week's greatest givers, the staff, and users who are heard without
// a seat.
class AudienceFeature final : public Feature
{
public:
    struct Wealth
    {
        uint64_t uid;
        uint32_t beans;
    };

    explicit AudienceFeature(RoomServer& server);

    // The greatest first. The list of members shows the places of the first ten.
    void SetWealthRanking(Room& room, std::vector<Wealth> ranking);

    // Somebody in a room is heard from now on, until he or she leaves it or gets a seat.
    void AddStrayVoice(const User& user) { m_strays[user.room->Id()].push_back(&user); }
    // The list stays valid and up to date for as long as the server lives.
    const std::vector<const User*>& StrayVoices(const Room& room) { return m_strays[room.Id()]; }

    void OnLeave(Room& room, User& user) override;
    void PrepareRoom(Crowd& crowd) override;
    void Play(Crowd& crowd) override;

private:
    uint32_t GetWealthRanking(Visitor& visitor, const mavu::love::GetWealthRankReq& request,
                              mavu::love::GetWealthRankRsp& reply);
    void InventRanking(Crowd& crowd);
    void AppointStaff(Crowd& crowd);

    std::map<uint32_t, std::vector<Wealth>> m_rankings;
    std::map<uint32_t, std::vector<const User*>> m_strays;
};
} // namespace Server
