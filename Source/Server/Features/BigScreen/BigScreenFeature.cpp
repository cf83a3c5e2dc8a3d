#include "Server/Features/BigScreen/BigScreenFeature.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr const char16_t* introductions[] = {u"大家好，我是%s，来自%s，很高兴认识大家",
                                             u"我叫%s，在%s工作，平时喜欢看书和运动",
                                             u"晚上好，我是%s，%s人，希望今晚能遇到你"};

// How a round ends. The rounds of an evening go through `fates` again and again.
enum class Fate
{
    TwoCouples, // at least
    NoCouple,
    Chance
};
constexpr Fate fates[] = {Fate::TwoCouples, Fate::NoCouple, Fate::Chance, Fate::Chance};
constexpr size_t guestsForOneMovie = 10;

Fate FateOf(size_t round) { return fates[(round - 1) % std::size(fates)]; }

void SetVoices(Room& room, const std::vector<int32_t>& seats, bool on)
{
    for (const int32_t seat : seats)
        room.SetVoice(room.Dating().vip_users(seat).uid(), on);
}

// Changes guests' cards where needed, so that one has photos, one has none, and one leaves a question open.
void VaryCards(Crowd& crowd)
{
    const auto guests = crowd.Guests();
    if (guests.size() < 2)
        return;
    const auto unlessSomebody = [&](auto has, auto change)
    {
        if (std::ranges::any_of(guests, has, &User::profile))
            return;
        User& guest = *crowd.Pick(guests);
        change(guest.profile);
        guest.Touch();
    };
    unlessSomebody([](const UserInfo& card) { return !card.photos().empty(); },
                   [](UserInfo& card) { card.add_photos(card.avatar() + "-1"); });
    unlessSomebody([](const UserInfo& card) { return card.photos().empty(); },
                   [](UserInfo& card) { card.clear_photos(); });
    unlessSomebody([](const UserInfo& card) { return card.trend().empty(); },
                   [](UserInfo& card) { card.set_trend(""); });
}

// A couple gets a movie if one of the two has SWF_ID_B. When two couples are planned, the later one gets it.
void DealMovies(Crowd& crowd, Fate fate)
{
    for (const User* guest : crowd.Guests())
    {
        const bool hasMovie = fate != Fate::TwoCouples && crowd.Roll(guestsForOneMovie) == 0;
        crowd.room.SetSwfId(guest->Uid(), hasMovie ? SWF_ID_B : SWF_ID_A);
    }
    if (const auto men = crowd.Guests(GENDER_MALE); fate == Fate::TwoCouples && men.size() >= 2)
        crowd.room.SetSwfId(men[1]->Uid(), SWF_ID_B);
}

// Makes couples of the first two men and the last two women. Guests who have not chosen anybody yet do so
// only at the last moment.
void BringTogether(Crowd& crowd, bool isLastMoment)
{
    const auto men = crowd.Guests(GENDER_MALE);
    const auto women = crowd.Guests(GENDER_FEMALE);
    const auto choose = [&](const User* guest, const User* lover)
    {
        if (isLastMoment || crowd.room.SeatOf(guest->Uid())->love_uid())
            crowd.room.SetLover(guest->Uid(), lover->Uid());
    };
    for (size_t i = 0; i < std::min({men.size(), women.size(), size_t(2)}); ++i)
    {
        choose(men[i], women.rbegin()[ptrdiff_t(i)]);
        choose(women.rbegin()[ptrdiff_t(i)], men[i]);
    }
}

// A woman who would become half of a couple takes her choice back.
void KeepApart(Crowd& crowd)
{
    Room& room = crowd.room;
    for (const User* woman : crowd.Guests(GENDER_FEMALE))
    {
        const VipUser* const man = room.SeatOf(room.SeatOf(woman->Uid())->love_uid());
        if (man && crowd.IsOwn(man->uid()) && man->love_uid() == woman->Uid())
            room.SetLover(woman->Uid(), 0);
    }
}

void SteerChoices(Crowd& crowd, Fate fate)
{
    if (fate == Fate::TwoCouples)
        BringTogether(crowd, crowd.room.Stage() == STAGE_RESULT);
    else if (fate == Fate::NoCouple)
        KeepApart(crowd);
}
} // namespace

void BigScreenFeature::OnStage(Room& room)
{
    if (!room.crowd)
        return;
    Crowd& crowd = *room.crowd;
    Evening& evening = m_evenings[room.Id()];
    // The voices of the last turn are closed, so that a client who takes over finds none open.
    if (!evening.turns.empty())
        SetVoices(room, evening.turns.front().seats, false);
    evening.turns.clear();
    evening.secondsInTurn = 0;
    if (room.Stage() == STAGE_INTRO)
    {
        VaryCards(crowd);
        // A client who leads decides who speaks.
        if (room.Host() == crowd.Host().Uid())
            evening.turns = PlanTurns(crowd);
    }
    else if (room.Stage() == STAGE_SELECT)
        DealMovies(crowd, FateOf(++evening.rounds));
    else if (room.Stage() == STAGE_RESULT)
        SteerChoices(crowd, FateOf(evening.rounds));
}

void BigScreenFeature::Play(Crowd& crowd)
{
    Evening& evening = m_evenings[crowd.room.Id()];
    LetGuestsSpeak(crowd, evening);
    if (crowd.room.Stage() == STAGE_SELECT)
        SteerChoices(crowd, FateOf(evening.rounds));
    if (crowd.Happens(Rhythm::showerOfGifts))
        ShowerWithGifts(crowd);
}

bool BigScreenFeature::HoldsStage(Crowd& crowd) { return !m_evenings[crowd.room.Id()].turns.empty(); }

// The order of the speakers: each guest alone; the host; a man and a woman; two of one row.
std::deque<BigScreenFeature::Turn> BigScreenFeature::PlanTurns(Crowd& crowd)
{
    std::deque<Turn> turns;
    std::vector<int32_t> rows[2];
    for (const VipUser& seat : crowd.room.Dating().vip_users())
        if (seat.seat_type() != SEAT_TYPE_HOST)
        {
            turns.push_back({{seat.seat_no()}, Rhythm::introduction});
            // A pair needs two seats of a row, so free seats count while there are fewer: mostly they are
            // taken long before the pairs speak.
            if (auto& row = rows[seat.seat_type() == SEAT_TYPE_MALE_VIP]; seat.uid() || row.size() < 2)
                row.push_back(seat.seat_no());
        }
    turns.push_back({{}, Rhythm::wordOfTheHost});
    if (!rows[0].empty() && !rows[1].empty())
        turns.push_back({{crowd.Pick(rows[0]), crowd.Pick(rows[1])}, Rhythm::dialogue});
    if (const auto& rivals = rows[crowd.Roll(2)]; rivals.size() >= 2)
    {
        const size_t first = crowd.Roll(rivals.size() - 1);
        turns.push_back({{rivals[first], rivals[first + 1]}, Rhythm::dialogue});
    }
    return turns;
}

void BigScreenFeature::LetGuestsSpeak(Crowd& crowd, Evening& evening)
{
    Room& room = crowd.room;
    auto& turns = evening.turns;
    const auto guestOn = [&](int32_t seat) { return room.Dating().vip_users(seat).uid(); };
    if (!turns.empty() && evening.secondsInTurn == turns.front().seconds)
    {
        SetVoices(room, turns.front().seats, false);
        turns.pop_front();
        evening.secondsInTurn = 0;
    }
    if (evening.secondsInTurn == 0)
        while (!turns.empty() && !std::ranges::all_of(turns.front().seats, guestOn))
            turns.pop_front();
    if (turns.empty() || evening.secondsInTurn++ != 0)
        return;
    const auto& seats = turns.front().seats;
    SetVoices(room, seats, true);
    if (seats.size() == 1 && crowd.IsOwn(guestOn(seats[0])))
        Introduce(crowd, *m_server.FindUser(guestOn(seats[0])));
}

void BigScreenFeature::Introduce(Crowd& crowd, User& guest)
{
    const auto line = Format(crowd.Pick(introductions), guest.profile.name(),
                             guest.profile.province() + guest.profile.city());
    m_server.Get<ChatFeature>().Say(guest, Util::Convert::Utf8FromWS(line));
}

// Many people each give a small gift to the same guest.
void BigScreenFeature::ShowerWithGifts(Crowd& crowd)
{
    constexpr size_t givers = 10;
    constexpr uint32_t smallGifts[] = {Shop::candy, Shop::kiss, Shop::balloon};
    const auto guests = crowd.Guests();
    if (guests.empty() || crowd.There().size() < 2)
        return;
    User& darling = *crowd.Pick(guests);
    for (size_t given = 0; given < givers;)
        if (User& fan = *crowd.Somebody(); &fan != &darling)
        {
            m_server.Get<GiftFeature>().Treat(fan, darling, crowd.Pick(smallGifts), 1);
            ++given;
        }
}
} // namespace Server
