#pragma once

#include "Platform/Com/Event.h"
#include "VUdod/Base/Util/Json.h"

#include <vector>

struct ZRReply;

// The free flower costs nothing. Users earn it by the time that they spend in the room.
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

// A count with a meaning: 520 is "我爱你".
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

// A step of a combo. A series of clicks on the same gift is sent in several steps.
struct ZRGiftCombo
{
    uint32_t seq;        // the same in all steps
    uint32_t times;      // clicks of this step
    uint32_t totalCount; // clicks so far
    bool isOver;
};

// A gift that somebody in the room has given, perhaps the signed-in user.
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

// Fired to the sinks of the service, and to the extensions that are registered for these events.
struct IZRGiftEvt final : EventSet<IZRGiftEvt>
{
    static constexpr GUID iid = "{F0631F07-B827-4BBB-A353-A2F0AA64564B}"_guid;

    // Whenever the server tells the balance, changed or not.
    Event<uint32_t> OnFinanceChange{"OnFinanceChange (finance)"};
    Event<const std::vector<ZRGiftInfo>&, uint32_t> OnGetGiftList{"OnGetGiftList (giftlist, defaultGiftId)"};
    // The answer to a gift of the signed-in user; none comes after a time-out.
    Event<uint32_t, uint32_t, std::u16string_view> OnSendGift{"OnSendGift (giftId, nErrorCode, sErrorMsg)"};
    // How much of the gift the user still holds; the time is in milliseconds.
    Event<uint32_t, uint32_t, uint32_t> OnGiftChange{"OnGiftChange (giftId, stock, onlineTime)"};
    Event<const ZRPushedGift&> OnPushGift{
        "OnPushGift (senderId, receiverId, sender, receiver, giftId, num, picUrl)"};
};

// Gifts and the signed-in user's balance: a service, and an event source of IZRGiftEvt. It keeps the server's
// last answers, and asks only when it is told to. False always means that no request could be sent.
struct IZRGift : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{BC76FD86-E454-40FC-8A5F-33232E5D331E}"_guid;

    virtual bool RequestBalance() = 0;
    virtual uint32_t GetBalance() = 0;
    // True if the balance is known, and too low for this price. While it is on its way, only the server can
    // tell.
    virtual bool IsBalanceBelow(uint64_t price) = 0;
    // Other services pass on the balance here when the answer to one of their own requests contains it.
    virtual void TakeBalance(const ZRReply& reply, uint32_t balance) = 0;

    virtual bool RequestGiftList() = 0;
    // Empty for a gift that the last list did not have.
    virtual std::u16string GetGiftPicUrl(uint32_t giftId) = 0;

    virtual bool RequestGiftConfig() = 0;
    virtual std::optional<ZRGiftFlash> FindGiftFlashConfig(uint32_t giftId, uint32_t count) = 0;
    // No value for gifts that are unknown or cost nothing.
    virtual std::optional<uint32_t> GetGiftEffectLevel(uint32_t giftId, uint32_t count) = 0;
    virtual std::vector<ZRGiftWord> GetGiftWordConfig() = 0;

    virtual bool SendGift(const ZRGiftOrder& order) = 0;
    virtual bool ComboSendGift(const ZRGiftCombo& combo, const ZRGiftOrder& order) = 0;
};

// Paths of pictures that need no download; "" if there is none.
namespace ZRGift
{
// The picture that comes with the program.
std::u16string GetGiftPicPath(uint32_t giftId);
// For 34 × 41: the program's icon of that size, else the downloaded picture, else GetGiftPicPath.
std::u16string GetGiftSmallIconPath(uint32_t giftId);
} // namespace ZRGift
