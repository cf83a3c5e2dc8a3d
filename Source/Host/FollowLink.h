#pragma once

#include "Host/HostClient.h"
#include "Server/Features/Adore/AdoreFeature.h"

// Only the host's service keeps whom the user follows, so the room server asks this service.
inline void LinkFollows(RoomServer& server, HostClient& host)
{
    const uint64_t self = host.settings.uid;
    server.Get<Server::AdoreFeature>().followService = {
        .follows = [self, follows = host.follows](uint64_t uid, uint64_t followed)
        { return uid == self && follows->IsSubscribed(followed); },
        .follow =
            [self, follows = host.follows](uint64_t uid, uint64_t followed)
        {
            if (uid == self)
                follows->Subscribe(followed);
        }};
}
