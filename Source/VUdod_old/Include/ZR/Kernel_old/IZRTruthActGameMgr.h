#pragma once

#include "Platform/Com/Event.h"

#include <optional>
#include <string>
#include <vector>

struct IZRRoom;
struct IZRTruthActGameMgr;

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

constexpr bool IsSold(ZRTruthState state) { return state >= ZRTruthState::Asking; }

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

// The game of the guest whom the screen shows.
struct ZRTruthActGameInfo
{
    uint64_t uid = 0;
    uint32_t price = 0;
    ZRTruthState state = ZRTruthState::Idle;
    std::u16string bidderName;
    std::u16string question;
};

// The signed-in user has paid so much, and may ask this guest.
struct ZRQuesAuthInfo
{
    uint64_t uid;
    uint32_t price;
};

// A guest whose auction is over, and the question of the winner.
struct ZRAskingQuesInfo
{
    int32_t seatId;
    std::u16string question;
    uint64_t answerUid;
    std::u16string askerName;
    uint32_t price;
    ZRTruthState state;
};

struct ZRTruthUserInfo
{
    std::u16string nick;
    uint32_t gender = 0;
    std::u16string headUrl;
};

enum class ZRQuesLibPage
{
    First,
    Next // after the last one, the first
};

struct IZRTruthActGameMgrEvt final : EventSet<IZRTruthActGameMgrEvt>
{
    static constexpr GUID iid = "{CF6276AB-98A3-438C-8467-F25A94FEEE2D}"_guid;

    // If the source is the manager, the state of the game has come, by the command or push of that number. If
    // the source is null, the number is the new mode of the screen, or Command::GetQuestionsList after a new
    // page of questions.
    Event<IZRTruthActGameMgr*, int32_t> OnTruthActGameCallBack{"OnTruthActGameCallBack (src, type)"};
};

// The truth game, a service and an event source of IZRTruthActGameMgrEvt.
struct IZRTruthActGameMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{5C9A5EE0-3E0B-4188-B1F7-439C556310A7}"_guid;

    // --- The room

    // The game takes only states of this room, and sends requests about a room only while there is one.
    virtual void SetRoomID(uint64_t roomId) = 0;
    virtual void SetRoom(IZRRoom* room) = 0;
    // The room tells the time on the server, in milliseconds since 1970, and what the big screen shows.
    virtual void CalcServerAndLocalTimeOffset(uint64_t serverTime) = 0;
    virtual void ChangeScreenMode(int32_t mode) = 0;

    // --- How the game stands

    virtual int32_t GetScreenMode() = 0;
    // Some guest takes part.
    virtual bool IsTruthActGameRunning() = 0;
    virtual ZRTruthState GetUserState(uint64_t uid) = 0;
    // The guest whom the screen shows; 0 for nobody.
    virtual uint64_t GetNowUid() = 0;
    virtual ZRTruthActGameInfo GetNowUserInfo() = 0;
    // Of that guest's auction: the seconds that are left, and all of them.
    virtual uint64_t GetCountDown() = 0;
    virtual uint64_t GetCountDownTotal() = 0;
    // The questions that the signed-in user has won and not asked yet.
    virtual std::optional<ZRQuesAuthInfo> HasQuesAuthOfUser(uint64_t uid) = 0;
    virtual std::vector<ZRQuesAuthInfo> GetQuesAuths() = 0;
    virtual std::vector<ZRAskingQuesInfo> GetAskingQuesList() = 0;
    // 0 if the user has no guest's seat; an empty record if the user is not known in the room.
    virtual int32_t GetUserSeatId(uint64_t uid) = 0;
    virtual ZRTruthUserInfo GetUserBaseInfo(uint64_t uid) = 0;

    // --- These ask the server, who tells everybody

    virtual void QueryTruthActInfo() = 0;
    virtual void SetTruthGameMode(int32_t mode) = 0;
    virtual void AdminTruthAct(uint64_t uid, ZRTruthOperation operation) = 0;
    virtual bool IsOperationUnderWay() = 0;
    // Keeps `wait` until the answer.
    virtual void AddTruthActPrice(uint64_t uid, uint32_t price, std::shared_ptr<void> wait = nullptr) = 0;
    virtual void SubmitQuestion(uint64_t uid, std::u16string_view question) = 0;

    // --- The window of the questions

    // The guest whose icon was clicked last.
    virtual void SetCurAnswerUid(uint64_t uid) = 0;
    virtual uint64_t GetCurAnswerUid() = 0;
    virtual void QueryQuestionsLib(ZRQuesLibPage page) = 0;
    virtual std::vector<std::u16string> GetQuestionsLib() = 0;

    // --- The balance of the gift service, for which the game has a request of its own

    virtual bool RequestBalance() = 0;
    virtual uint32_t GetBalance() = 0;
};
