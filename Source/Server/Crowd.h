#pragma once

#include "Platform/Core/Timer.h"
#include "Server/People.h"
#include "Server/Rhythm.h"
#include "Server/Room.h"

class RoomServer;

namespace Server
{
// People of the server's own who make a room live. The crowd knows who is there, lets them come and go, and
// has the dice and the clock; what they do is up to the features, which play once a second on the clock of
// the loop, in the same way for the same seed. The people leave with this object.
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

    // Who is there
    bool IsOwn(uint64_t uid) const { return uid >= m_firstUid && uid < m_nextUid; }
    // She leads the date while no client is there who may.
    User& Host() { return m_host; }
    // The others in the room. There may be none, and then Somebody is null.
    const std::vector<User*>& There() const { return m_there; }
    User* Somebody() { return m_there.empty() ? nullptr : Pick(m_there); }
    // Those of them on the guests' seats.
    std::vector<User*> Guests() const;
    std::vector<User*> Guests(mavu::love::GENDER gender) const;
    // Those who are not in the room now; the server's Enter brings one in.
    const std::vector<User*>& Away() const { return m_away; }
    // One more of those.
    User& Invent();
    // Stays all evening, unless removed.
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
    // For what brings a movie, which would cover the couples: once the result is over when one is near, or
    // else at once.
    void SpareTheCouples(std::function<void()> deed);

    // From the server, whoever moved the user.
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
    int64_t m_visitSecond = 0; // when the last client came into a room that had none
    std::multimap<int64_t, std::function<void()>> m_deeds;
    CKZTimerCallbackPtr m_timer;
};
} // namespace Server
