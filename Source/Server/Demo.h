#pragma once

#include "Server/Crowd.h"
#include "Server/RoomServer.h"

#include <list>

namespace Server
{
// What the program shows: two rooms full of people, as the server's settings say, and a user who is new.
class Demo
{
public:
    // The numbers of the rooms. The main room has a calm evening; the side room has the activities that would
    // be too much there.
    static constexpr uint32_t mainRoom = 888;
    static constexpr uint32_t sideRoom = 520;

    Demo(RoomServer& server, uint64_t uid, bool isWoman);

private:
    std::list<Crowd> m_crowds;
};
} // namespace Server
