#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/ZrLoveUserInfo.pb.h"

namespace Server
{
// Knows which users have moved to the live-streaming app, and shows pages that ask the others to follow.
class LiveAppFeature final : public Feature
{
public:
    // The pages that users in a room are shown unasked. The numbers are the seconds between two showings; 0
    // is never.
    struct Campaign
    {
        uint64_t guide = 0;
        uint64_t privilege = 0;
    };

    explicit LiveAppFeature(RoomServer& server);

    void Move(const User& user) { m_moved.insert(user.Uid()); }
    // Only these users are shown the privilege page.
    void Privilege(const User& user) { m_whiteList.insert(user.Uid()); }
    void SetCampaign(const Room& room, Campaign campaign) { m_campaigns[room.Id()] = campaign; }

    void PreparePerson(Crowd& crowd, User& user) override;
    void PrepareRoom(Crowd& crowd) override;
    void PrepareUser(User& user) override { Privilege(user); }

private:
    uint32_t GetAccounts(Caller& caller, const corvane::im::bj::BatchGetUserFlickInfoReq& request,
                         corvane::im::bj::BatchGetUserFlickInfoRsp& reply);
    void Describe(const User& user, corvane::im::bj::FlickUserInfo& account) const;

    std::set<uint64_t> m_moved;
    std::set<uint64_t> m_whiteList;
    std::map<uint32_t, Campaign> m_campaigns; // by room id
};
} // namespace Server
