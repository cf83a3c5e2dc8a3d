#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/user.pb.h"
#include "VUdod_old/Protocol/user_adore.pb.h"

namespace Server
{
// How much people adore each other. A like and a super like each add 1, once a day.
class AdoreFeature final : public Feature
{
public:
    static constexpr uint32_t superLikePrice = 10;

    explicit AdoreFeature(RoomServer& server);

    // Another service knows which users follow each other. These functions connect the server to it.
    struct FollowService
    {
        std::function<bool(uint64_t uid, uint64_t followed)> follows = [](uint64_t, uint64_t)
        { return false; };
        std::function<void(uint64_t uid, uint64_t followed)> follow = [](uint64_t, uint64_t) {};
    } followService;

    uint32_t ValueOf(const User& from, const User& to) const;
    void SetValue(const User& from, User& to, uint32_t value);
    // Returns an error code.
    uint32_t Like(User& from, User& to, bool isSuper);

    void PrepareUser(User& user) override;

private:
    using Pair = std::pair<uint64_t, uint64_t>; // from whom, to whom
    struct Adoration
    {
        uint32_t value = 0;
        int32_t lastDay[2] = {}; // of a like, of a super like
    };

    Adoration Find(const User& from, const User& to) const;
    uint32_t GetList(Caller& caller, const mavu::love::GetUserAdoreListReq& request,
                     mavu::love::GetUserAdoreListRsp& reply);
    uint32_t Add(Caller& caller, const mavu::love::AddUserAdoreReq& request);
    uint32_t GetPermissions(Caller& caller, const mavu::love::checkMakeFriendsPermissionReq& request,
                            mavu::love::checkMakeFriendsPermissionRsq& reply);
    void MaybeLikeBack(User& person, User& user);

    std::map<Pair, Adoration> m_adorations;
};
} // namespace Server
