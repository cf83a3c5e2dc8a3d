#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/ZrLoveUserInfo.pb.h"

namespace Server
{
// Who has moved to the live-streaming app.
class LiveAppFeature final : public Feature
{
public:
    explicit LiveAppFeature(RoomServer& server);

    void Move(const User& user) { m_moved.insert(user.Uid()); }

    void PreparePerson(Crowd& crowd, User& user) override;

private:
    uint32_t GetAccounts(Caller& caller, const corvane::im::bj::BatchGetUserFlickInfoReq& request,
                         corvane::im::bj::BatchGetUserFlickInfoRsp& reply);

    std::set<uint64_t> m_moved;
};
} // namespace Server
