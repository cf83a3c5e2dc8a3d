#pragma once

#include "Server/People.h"
#include "Server/RoomServer.h"

// Brings invented people with faces, who do nothing: the host and a guest for each seat (uid 2000 + the
// seat's number), three for each waiting list (from 3001), and as many who watch as it takes to be 30 (from
// 4001).
inline void BringStillCrowd(RoomServer& server, Server::Room& room)
{
    using namespace mavu::love;
    std::mt19937 dice;
    const auto bring = [&](uint64_t uid, bool isMan) -> Server::User&
    {
        const GENDER gender = isMan ? GENDER_MALE : GENDER_FEMALE;
        Server::User& user = server.AddUser(uid, "", gender);
        Server::Invent(user, gender, dice);
        server.Enter(user, room);
        return user;
    };
    for (const VipUser& seat : room.Dating().vip_users())
    {
        Server::User& user = bring(2000 + uint64_t(seat.seat_no()), seat.seat_type() == SEAT_TYPE_MALE_VIP);
        if (seat.seat_type() == SEAT_TYPE_HOST)
            room.SetRole(user, USER_TYPE_ADMIN);
        room.Sit(user.Uid(), seat.seat_no());
    }
    for (uint64_t uid = 3001; uid <= 3006; ++uid)
        room.Wait(bring(uid, uid % 2).Uid(), 1);
    for (uint64_t uid = 4001; room.Count() < 30; ++uid)
        bring(uid, uid % 2);
}
