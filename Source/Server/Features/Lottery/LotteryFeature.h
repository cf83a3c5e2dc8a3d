#pragma once

#include "Platform/Core/Timer.h"
#include "Server/Feature.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <deque>

namespace Server
{
// The wheel of fortune of the main room: a stake of beans always wins a gift, which goes into the stock.
class LotteryFeature final : public Feature
{
public:
    static constexpr uint32_t stake = 10;
    static constexpr uint32_t lots = 1000;
    static constexpr uint32_t spinTime = 2000; // of the wheel on the page, in milliseconds
    struct Prize
    {
        uint32_t giftId;
        uint32_t count;
        uint32_t chance; // so many of the lots win it
    };
    // In their order around the wheel.
    static std::span<const Prize> Prizes();

    explicit LotteryFeature(RoomServer& server);

    // The answer is an error code, and a refusal changes nothing. The room is told of the win once the wheel
    // stands still, or the toast would give it away.
    uint32_t Draw(User& user);
    // Shows the text in the lottery's toast to everybody in the room.
    void Call(const Room& room, const std::string& text);

    void PrepareRoom(Crowd& crowd) override;
    void Play(Crowd& crowd) override;

private:
    struct Win
    {
        const User* winner;
        const Room* room;
        size_t prize;
    };

    uint32_t GetEntrance(Caller& caller, const mavu::love::GetUserDrawlotteryConfigReq&,
                         mavu::love::GetUserDrawlotteryConfigRsp& reply);
    Web::Reply ShowPage(const Web::Request&, User& user);
    Web::Reply TellState(const Web::Request&, User& user);
    Web::Reply TakeDraw(const Web::Request& request, User& user);
    QJsonObject Describe(const User& user);

    uint32_t DrawLot(User& user, size_t lot);
    void EndSpin(uint32_t draw);
    void Announce(const Win& win);
    void LetSomebodyWin(Crowd& crowd);

    std::deque<Win> m_wins; // the latest first
    // Good for one draw, by uid. Nobody can guess it, so no other page can draw in the user's name, and a
    // request that is sent again costs nothing.
    std::map<uint64_t, std::string> m_tickets;
    // For the draws of clients, seeded anew at each start. Simulated people have the dice of their crowd.
    std::mt19937 m_dice;

    // The wins whose wheels still turn, by the number of the draw, which is also that of its timer.
    uint32_t m_draws = 0;
    std::map<uint32_t, Win> m_spinning;
    CKZTimerCallbackPtr m_spins{[this](uint32_t draw) { EndSpin(draw); }};
};
} // namespace Server
