#include "Server/Features/Contest/ContestFeature.h"

#include "Platform/Core/Clock.h"
#include "Server/Demo.h"

#include <algorithm>

namespace Server
{
namespace
{
constexpr uint32_t running = 1;
constexpr uint32_t ended = 3;
constexpr uint64_t secondsBetweenQueries = 30;
} // namespace

ContestFeature::ContestFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetPkState, &ContestFeature::GetState);
}

void ContestFeature::Start(Room& room, int64_t seconds)
{
    const uint64_t length = uint64_t(seconds) * 1000;
    if (!m_contests.emplace(room.Id(), Contest{Clock::Now64() + length}).second)
        return;
    m_ends.SetTimeout(length, room.Id());
    Announce(room);
}

void ContestFeature::OnGift(Room& room, const Present& gift)
{
    if (Contest* const contest = Find(room))
    {
        contest->own += gift.worth;
        Announce(room);
    }
}

void ContestFeature::RaiseRival(Room& room, uint64_t beans)
{
    if (Contest* const contest = Find(room))
    {
        contest->rival += beans;
        Announce(room);
    }
}

// Clients ignore the values in the push that ends a contest, so the last values are pushed before it.
void ContestFeature::End(const Room& room)
{
    Announce(room);
    m_contests.erase(room.Id());
    State end;
    end.set_state(ended);
    m_server.Push(room, Push::PkState, end);
}

// The rivals give more when they lie behind, so that it stays close.
void ContestFeature::Play(Crowd& crowd)
{
    constexpr size_t usualGifts = 120;
    if (crowd.Happens(Rhythm::contest))
        Start(crowd.room);
    if (const Contest* const contest = Find(crowd.room); contest && crowd.Happens(Rhythm::rivalGift))
    {
        const uint64_t behind = contest->own - std::min(contest->own, contest->rival);
        RaiseRival(crowd.room, 1 + crowd.Roll(usualGifts + behind));
    }
}

uint32_t ContestFeature::GetState(Visitor& visitor, const StateReq&, State& reply)
{
    reply = Describe(visitor.room);
    return ErrorCode::Success;
}

ContestFeature::Contest* ContestFeature::Find(const Room& room)
{
    const auto found = m_contests.find(room.Id());
    return found == m_contests.end() ? nullptr : &found->second;
}

ContestFeature::State ContestFeature::Describe(const Room& room)
{
    State state;
    Contest* const contest = Find(room);
    if (!contest)
        return state;
    state.set_state(running);
    state.set_self_value(contest->own);
    state.set_other_value(contest->rival);
    state.set_left_time((contest->end - std::min(contest->end, Clock::Now64()) + 999) / 1000);
    state.set_query_interval(secondsBetweenQueries);
    if (room.ShowNo() == Demo::sideRoom)
    {
        if (!contest->host)
            contest->host = room.Host();
        state.set_bind_host(1);
        state.set_host_uid(contest->host);
    }
    return state;
}
} // namespace Server
