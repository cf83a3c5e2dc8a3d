#pragma once

#include "Server/Crowd.h"
#include "Server/RoomServer.h"

// Each second 200 chat lines, 50 gifts and 100 arrivals, for whom as many leave: on top of what the crowd
// does by itself, for as long as this lives.
class Storm
{
public:
    static constexpr uint32_t people = 20'000;

    struct Manner
    {
        uint32_t burstsPerSecond = 50; // bursts in a second, each with an equal share
        bool hasMovies = true;         // of peers, and of a gift each second: far more than can be played
    };

    Storm(RoomServer& server, Server::Crowd& crowd, Manner manner);

    size_t CountSeconds() const { return m_gifts / 50; }

private:
    void CatchUp();
    void Talk();
    void Give();
    void ComeAndGo();

    RoomServer& m_server;
    Server::Crowd& m_crowd;
    const Manner m_manner;
    const uint64_t m_start;
    size_t m_gifts = 0;
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { CatchUp(); }};
};
