// The date as the simulated people have it: they wait, sit and choose, and their host leads.
#include "Server/Features/Date/DateFeature.h"

#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Rights.h"

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
// Simulated people stop joining at this length. Waiting clients count towards it too, and may make
// the list longer.
constexpr int waitingPerGender = 3;

void JoinWaitingList(Crowd& crowd)
{
    const User* user = crowd.Somebody();
    if (!user || crowd.room.Waiting(user->profile.gender()).size() >= waitingPerGender)
        return;
    // Taken from the uid rather than rolled, so a person has the same answer each time: uid 9 has
    // no microphone, uid 10 has one.
    const bool hasMicrophone = user->Uid() % 3 != 0;
    crowd.room.Wait(user->Uid(), hasMicrophone);
}

// Each guest from the crowd may choose on each turn, or choose anew: the rhythm for a first choice
// differs from that for a change of mind.
void Choose(Crowd& crowd)
{
    Room& room = crowd.room;
    for (const User* guest : crowd.Guests())
    {
        const VipUser& own = *room.SeatOf(guest->Uid());
        if (!crowd.Happens(own.love_uid() ? Rhythm::changeOfHeart : Rhythm::choice))
            continue;
        // The weight is made by repetition. If one of three possible people has chosen this guest,
        // the list has 4 + 1 + 1 = 6 entries, four of them that person.
        std::vector<uint64_t> others;
        for (const VipUser& other : room.Dating().vip_users())
            if (other.uid() && other.seat_type() != SEAT_TYPE_HOST && other.seat_type() != own.seat_type())
                // People like those who have chosen them: such a person is four times as likely.
                others.insert(others.end(), other.love_uid() == own.uid() ? 4 : 1, other.uid());
        if (!others.empty())
            room.SetLover(guest->Uid(), crowd.Pick(others));
    }
}

// Each guest is rolled for separately, so the seats may empty wholly, partly or not at all.
void GoHome(Crowd& crowd)
{
    for (const User* guest : crowd.Guests())
        if (crowd.Roll(3))
            crowd.room.StandUp(guest->Uid());
}

void MakeRoom(Crowd& crowd, GENDER gender)
{
    if (const auto guests = crowd.Guests(gender); !guests.empty())
        crowd.room.StandUp(crowd.Pick(guests)->Uid());
}

// A waiting client goes first, and need not wait for the next round.
void BringUp(Crowd& crowd, GENDER gender)
{
    Room& room = crowd.room;
    const auto& waiting = room.Waiting(gender);
    const auto client = std::ranges::find_if(waiting, [&](auto& entry) { return !crowd.IsOwn(entry.uid()); });
    // The first waiting client, else the first of the list, else 0 for nobody. The uid is copied,
    // so it stays good when standing up or sitting down changes the room.
    const uint64_t next = client != waiting.end() ? client->uid() : waiting.empty() ? 0 : waiting[0].uid();
    // Only a client is worth a seat taken from the crowd; simulated people wait until one is free.
    if (next && !crowd.IsOwn(next) && !room.FreeSeat(gender))
        MakeRoom(crowd, gender);
    // Asks for the seat again, since MakeRoom may just have freed one. If it could not, there is
    // no seat and the client waits on.
    if (const VipUser* seat = room.FreeSeat(gender); seat && next && crowd.Happens(Rhythm::bringUp))
        room.Sit(next, seat->seat_no());
}

// A date opens with full rows. In a small company it opens later, with somebody in each row.
bool CanOpen(const Room& room, int64_t secondsWaited)
{
    const auto hasGuest = [&](SEAT_TYPE row)
    {
        return std::ranges::any_of(room.Dating().vip_users(), [=](const VipUser& seat)
                                   { return seat.seat_type() == row && seat.uid(); });
    };
    const bool isFull = !room.FreeSeat(GENDER_MALE) && !room.FreeSeat(GENDER_FEMALE);
    // Full rows only shorten the wait. The guests are looked for in any case, as a date needs
    // somebody on both sides.
    return secondsWaited >= (isFull ? Rhythm::opening : Rhythm::openingWithFreeSeats) &&
           hasGuest(SEAT_TYPE_MALE_VIP) && hasGuest(SEAT_TYPE_FEMALE_VIP);
}
} // namespace

// One turn of the simulated people in a room. The crowd acts first and the host last, so he
// decides on the seats and choices as this turn left them.
void DateFeature::Play(Crowd& crowd)
{
    // The reference stays good throughout the turn: a std::map does not move its entries when
    // others are added.
    Date& date = m_dates[crowd.room.Id()];
    JoinWaitingList(crowd);
    if (crowd.room.Stage() == STAGE_SELECT)
        Choose(crowd);
    // Equality, not "at least", makes the guests roll for going home on a single turn of the stage
    // instead of on each one after it.
    if (crowd.room.Stage() == STAGE_RESULT && date.secondsInStage == Rhythm::parting)
        GoHome(crowd);
    // Asked anew on each turn, so the simulated host gives up the seat soon after a client who can
    // lead comes in, and returns when none is left.
    if (IsHostNeeded(crowd))
        Lead(crowd, date);
    else
        crowd.room.StandUp(crowd.Host().Uid());
    // Each call adds one, so this counts seconds only while Play is called once a second.
    ++date.secondsInStage;
}

bool DateFeature::IsHostNeeded(Crowd& crowd)
{
    const Room& room = crowd.room;
    const auto canLead = [&](const User* user) { return CanLead(room.Role(user->Uid())); };
    // He must be in this room, the seat must be empty or already his, and no client present may
    // have a role that can lead, even one who does not want the seat.
    return crowd.Host().room == &room && (!room.Host() || room.Host() == crowd.Host().Uid()) &&
           std::ranges::none_of(m_server.ClientsIn(room), canLead);
}

// Takes the seat if it is empty, fills free seats, and then moves the stage on when its time has
// come.
void DateFeature::Lead(Crowd& crowd, Date& date)
{
    Room& room = crowd.room;
    if (!room.Host())
    {
        room.Sit(crowd.Host().Uid(), 0);
        room.SetVoice(crowd.Host().Uid(), true);
    }
    // Nobody is brought up while guests choose, so no newcomer appears among those to choose from.
    if (room.Stage() != STAGE_SELECT)
        for (const GENDER gender : {GENDER_MALE, GENDER_FEMALE})
            BringUp(crowd, gender);

    switch (room.Stage())
    {
    case STAGE_UNSTARTED:
        if (CanOpen(room, date.secondsInStage))
            GoOn(crowd, "欢迎各位嘉宾！先请大家做个自我介绍");
        break;
    case STAGE_INTRO:
        // BigScreenFeature lets the guests speak in turn, and holds the stage until all have spoken.
        GoOn(crowd, "现在请选择你心动的人");
        break;
    case STAGE_SELECT:
        // "At least" matters here and below: if a feature holds the stage at this second, GoOn is
        // tried again on the following turns.
        if (date.secondsInStage >= Rhythm::choosing)
            GoOn(crowd, "时间到，来看看今晚的结果");
        break;
    case STAGE_RESULT:
        if (date.secondsInStage >= Rhythm::result)
            GoOn(crowd, "新的一轮开始了，请嘉宾们介绍一下自己");
        break;
    }
}

// Says the line and moves on one stage, or does neither if a feature holds the stage. Callers need
// not check, as they call again on a later turn.
void DateFeature::GoOn(Crowd& crowd, std::string_view line)
{
    if (std::ranges::any_of(m_server.Features(), [&](auto& feature) { return feature->HoldsStage(crowd); }))
        return;
    m_server.Get<ChatFeature>().Say(crowd.Host(), line);
    crowd.room.SetStage(NextStage(crowd.room.Stage()));
}

// Congratulates only when the simulated host leads; a client in the seat speaks for himself. Both
// guests must still be seated, as their seat numbers are read for the line.
void DateFeature::OnCouple(Room& room, User& man, User& woman)
{
    if (!room.crowd || room.Host() != room.crowd->Host().Uid())
        return;
    const auto number = [&](const User& guest)
    { return std::to_string(room.SeatOf(guest.Uid())->seat_no()); };
    m_server.Get<ChatFeature>().Say(room.crowd->Host(),
                                    "恭喜" + number(woman) + "号和" + number(man) + "号牵手成功！");
}
} // namespace Server
