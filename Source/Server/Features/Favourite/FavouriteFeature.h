#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/favor.pb.h"

namespace Server
{
// Favourite rooms, and the page behind the link of an invitation.
class FavouriteFeature final : public Feature
{
public:
    explicit FavouriteFeature(RoomServer& server);

private:
    uint32_t Add(Caller& caller, const mavu::love::FavorRoomReq& request);
    uint32_t Remove(Caller& caller, const mavu::love::FavorRoomReq& request);
    uint32_t List(Caller& caller, const mavu::love::FavoriteRoomListReq& request,
                  mavu::love::FavoriteRoomListRsp& reply);
    Web::Reply ShowInvitation(const Web::Request& request);

    std::map<uint64_t, std::vector<uint64_t>> m_favourites; // room ids, by uid
};
} // namespace Server
