#pragma once

#include "Platform/Com/Event.h"

// Where a guest is in the truth game.
enum class ZRTruthState : int32_t
{
    None = -1, // takes no part
    Idle = 0,
    Auction = 1,       // the right to ask is being sold
    AuctionLocked = 2, // no more bids
    Asking = 3,        // the winner may ask
    Asked = 4,
    Finished = 5
};

// What the host does with a guest in the game.
enum class ZRTruthOperation : int32_t
{
    Start = 0,
    EndAuction = 1,
    Resume = 2, // brings the guest back onto the screen
    EndQuestion = 3,
    End = 4
};

// What the big screen shows.
namespace ZRTruthScreenMode
{
inline constexpr int32_t Dating = 0;
inline constexpr int32_t Truth = 1;
} // namespace ZRTruthScreenMode

struct IZRTruthBalanceEvt final : EventSet<IZRTruthBalanceEvt>
{
    static constexpr GUID iid = "{8E3B6D14-52A9-4C7F-B0D8-71F4A9C2E635}"_guid;

    // The game has asked the server for it.
    Event<uint32_t> OnBalance;
};

// The truth game, a service.
struct IZRTruthActGameMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{5C9A5EE0-3E0B-4188-B1F7-439C556310A7}"_guid;

    // The room tells the time on the server, in milliseconds since 1970, and what the big screen shows.
    virtual void CalcServerAndLocalTimeOffset(uint64_t serverTime) = 0;
    virtual void ChangeScreenMode(int32_t mode) = 0;

    virtual int32_t GetScreenMode() = 0;
    // Some guest takes part.
    virtual bool IsTruthActGameRunning() = 0;
    virtual ZRTruthState GetUserState(uint64_t uid) = 0;
    // The guest whom the screen shows; 0 for nobody.
    virtual uint64_t GetNowUid() = 0;

    // Both ask the server, who tells everybody.
    virtual void SetTruthGameMode(int32_t mode) = 0;
    virtual void AdminTruthAct(uint64_t uid, ZRTruthOperation operation) = 0;

    // The game and the own panel tell each other the user's balance. There is one callback, the latest.
    virtual void SetBalance(uint32_t balance) = 0;
    virtual void SetBalanceCallback(IZRTruthBalanceEvt* callback) = 0;
};
