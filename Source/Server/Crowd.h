#pragma once

#include "Server/People.h"
#include "Server/RoomServer.h"

namespace Server
{
// People of the server's own who make a room live: they come and go, wait, sit, choose, like each other and
// talk. One of them leads the date while no client is there who may. They act once a second on the clock of
// the loop, in the same way for the same seed, and leave with this object.
//
//     Server::Crowd crowd(server, room, {.people = 30});
class Crowd
{
public:
    struct Manner
    {
        size_t people = 30; // about
        uint32_t seed = 1;
    };

    Crowd(RoomServer& server, Room& room, const Manner& manner);
    ~Crowd();
    Crowd(const Crowd&) = delete;
    Crowd& operator=(const Crowd&) = delete;

private:
    void Act();

    // The audience
    void ComeAndGo();
    void JoinWaitingLists();
    void Like();
    void Talk();

    // The guests
    void Choose();
    void GoHome();
    void ReceiveGifts();

    // The host
    bool IsNeededAsHost();
    void Lead();
    void BringUp();
    void MakeRoomForClients(mavu::love::GENDER gender);
    bool LetNextGuestSpeak();
    void NameCouples();

    void Arrive();
    // Somebody of the crowd who is in the room; whoever was removed is noticed here.
    User& Somebody();
    std::vector<User*> Guests();
    bool IsOwn(uint64_t uid) const { return uid >= m_firstUid && uid < m_nextUid; }
    void Say(const User& user, std::string_view line);
    bool Happens(size_t everySeconds) { return Roll(m_dice, everySeconds) == 0; }

    RoomServer& m_server;
    Room& m_room;
    const Manner m_manner;
    std::mt19937 m_dice;
    const uint64_t m_firstUid;
    uint64_t m_nextUid;
    std::unordered_set<std::string> m_names;
    std::vector<User*> m_there; // without the host
    std::vector<User*> m_away;
    User& m_host;
    mavu::love::DATING_STAGE m_stage = mavu::love::STAGE_UNSTARTED;
    int m_secondsInStage = 0;
    int m_speakingSeat = 0;
    CKZTimerCallbackPtr m_timer;
};
} // namespace Server
