#pragma once

#include "Platform/Core/Timer.h"
#include "Server/People.h"
#include "Server/Rhythm.h"
#include "Server/Room.h"

class RoomServer;

namespace Server
{
// Simulated people who make a room live. The crowd knows who is there, lets them come and go, and has the
// dice and the clock; what the people do is up to the features, which play once a second on the clock of the
// loop, in the same way for the same seed. The people leave with this object.
//
//     Server::Crowd crowd(server, room, {.people = 30});
class Crowd
{
public:
    struct Manner
    {
        size_t people = 30; // about, and without the host
        uint32_t seed = 1;
    };

    Crowd(RoomServer& server, Room& room, const Manner& manner);
    ~Crowd();
    Crowd(const Crowd&) = delete;
    Crowd& operator=(const Crowd&) = delete;

    Room& room;

    // The people
    bool IsOwn(uint64_t uid) const { return uid >= m_firstUid && uid < m_nextUid; }
    // The simulated host leads the date while no client with that right is in the room.
    User& Host() { return m_host; }
    // The simulated people in the room, without the host. Somebody is null when there are none.
    const std::vector<User*>& There() const { return m_there; }
    User* Somebody() { return m_there.empty() ? nullptr : Pick(m_there); }
    // The simulated people on the guests' seats.
    std::vector<User*> Guests() const;
    std::vector<User*> Guests(mavu::love::GENDER gender) const;
    // The people who are not in the room now; RoomServer::Enter brings one in.
    const std::vector<User*>& Away() const { return m_away; }
    // Adds a new person, who is not in the room yet.
    User& Invent();
    // The user stays all evening, unless removed.
    void Keep(const User& user) { m_regulars.insert(user.Uid()); }

    // The dice
    size_t Roll(size_t count) { return Server::Roll(m_dice, count); }
    template <class List>
    auto Pick(const List& list) -> decltype(list[0])
    {
        return Server::Pick(m_dice, list);
    }

    // The clock
    bool Happens(Rhythm::About time) { return Roll(time.every) == 0; }
    bool Happens(Rhythm::At time) const;
    void After(int64_t seconds, std::function<void()> deed);
    // For a deed that starts a movie, which would cover the couples. When a result is near, the deed waits
    // until the result is over.
    void AfterTheResult(std::function<void()> deed);

    // The server calls these for every user who enters or leaves the room.
    void OnEnter(User& user);
    void OnLeave(User& user);

private:
    void Act();
    void ComeAndGo();
    void Arrive();

    RoomServer& m_server;
    const size_t m_people;
    std::mt19937 m_dice;

    const uint64_t m_firstUid; // the host's
    uint64_t m_nextUid;
    User& m_host;
    std::vector<User*> m_there;
    std::vector<User*> m_away;
    std::unordered_set<uint64_t> m_regulars;
    std::unordered_set<std::string> m_names;

    int64_t m_second = -Rhythm::headStart;
    int64_t m_visitSecond = 0; // when a client last entered a room without other clients
    std::multimap<int64_t, std::function<void()>> m_deeds;
    CKZTimerCallbackPtr m_timer;
};
} // namespace Server
