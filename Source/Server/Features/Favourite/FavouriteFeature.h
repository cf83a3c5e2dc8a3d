#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/favor.pb.h"

namespace Server
{
// Favourite rooms.
class FavouriteFeature final : public Feature
{
public:
    explicit FavouriteFeature(RoomServer& server);

private:
    uint32_t Add(Caller& caller, const mavu::love::FavorRoomReq& request);
    uint32_t Remove(Caller& caller, const mavu::love::FavorRoomReq& request);
    uint32_t List(Caller& caller, const mavu::love::FavoriteRoomListReq& request,
                  mavu::love::FavoriteRoomListRsp& reply);

    std::map<uint64_t, std::vector<uint64_t>> m_favourites; // room ids, by uid
};
} // namespace Server
