#pragma once

#include "Platform/Com/Event.h"
#include "VUdod/Base/Util/Json.h"

#include <vector>

struct ZRReply;

// It costs nothing, and is earned by time in the room.
inline constexpr uint32_t FreeFlowerGiftId = 9999;

// A gift on offer.
struct ZRGiftInfo
{
    uint32_t giftId = 0;
    std::u16string name;
    std::u16string picUrl;
    int32_t price = 0;
    uint32_t stock = 0;      // how many the user holds
    uint64_t onlineTime = 0; // milliseconds that the free flower has grown
    std::u16string previewPicUrl;
};

// A count that means something: 520, "我爱你".
struct ZRGiftWord
{
    uint32_t count;
    std::u16string word;
};

// A gift's movie, which has been downloaded.
struct ZRGiftFlash
{
    std::u16string file;
    ZRLayoutInfo layout;
};

// What the signed-in user wants to give.
struct ZRGiftOrder
{
    uint64_t roomId;
    uint64_t receiverId;
    uint32_t giftId;
    uint32_t count;
    std::u16string sender;
    std::u16string receiver;

    bool operator==(const ZRGiftOrder&) const = default;
};

// One step of a series of clicks.
struct ZRGiftCombo
{
    uint32_t seq;        // the same in all steps
    uint32_t times;      // clicks of this step
    uint32_t totalCount; // clicks so far
    bool isOver;
};

// What somebody in the room has given, the signed-in user included.
struct ZRPushedGift
{
    uint64_t senderId;
    uint64_t receiverId;
    std::u16string sender;
    std::u16string receiver;
    uint32_t giftId;
    uint32_t num;
    std::u16string picUrl; // empty for a gift that the last list did not have
};

// For the sinks of the service, and for the extensions on this point.
struct IZRGiftEvt final : EventSet<IZRGiftEvt>
{
    static constexpr GUID iid = "{F0631F07-B827-4BBB-A353-A2F0AA64564B}"_guid;

    // Whenever the server tells the balance, changed or not.
    Event<uint32_t> OnFinanceChange{"OnFinanceChange (finance)"};
    Event<const std::vector<ZRGiftInfo>&, uint32_t> OnGetGiftList{"OnGetGiftList (giftlist, defaultGiftId)"};
    // The answer to a gift of the signed-in user; none comes after a time-out.
    Event<uint32_t, uint32_t, std::u16string_view> OnSendGift{"OnSendGift (giftId, nErrorCode, sErrorMsg)"};
    // What is left of that gift; the time is in milliseconds.
    Event<uint32_t, uint32_t, uint32_t> OnGiftChange{"OnGiftChange (giftId, stock, onlineTime)"};
    Event<const ZRPushedGift&> OnPushGift{
        "OnPushGift (senderId, receiverId, sender, receiver, giftId, num, picUrl)"};
};

// Gifts and the signed-in user's balance: a service, and an event source of IZRGiftEvt. It knows what the
// server has last said, and asks only when it is told to. False always means that nothing could be sent.
struct IZRGift : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{BC76FD86-E454-40FC-8A5F-33232E5D331E}"_guid;

    virtual bool RequestBalance() = 0;
    virtual uint32_t GetBalance() = 0;
    // Whoever was told the balance by an answer of its own hands that on.
    virtual void TakeBalance(const ZRReply& reply, uint32_t balance) = 0;

    virtual bool RequestGiftList() = 0;
    // Empty for a gift that the last list did not have.
    virtual std::u16string GetGiftPicUrl(uint32_t giftId) = 0;

    virtual bool RequestGiftConfig() = 0;
    virtual std::optional<ZRGiftFlash> FindGiftFlashConfig(uint32_t giftId, uint32_t count) = 0;
    // Nothing for gifts that are unknown or worth nothing.
    virtual std::optional<uint32_t> GetGiftEffectLevel(uint32_t giftId, uint32_t count) = 0;
    virtual std::vector<ZRGiftWord> GetGiftWordConfig() = 0;

    virtual bool SendGift(const ZRGiftOrder& order) = 0;
    virtual bool ComboSendGift(const ZRGiftCombo& combo, const ZRGiftOrder& order) = 0;
};

// Pictures that are there without waiting; "" when there is none.
namespace ZRGift
{
// The one that the program brings along.
std::u16string GetGiftPicPath(uint32_t giftId);
// For 34 × 41: an icon of that size, else what has been downloaded, else the one above.
std::u16string GetGiftSmallIconPath(uint32_t giftId);
} // namespace ZRGift
