#pragma once

#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRFreeFlower.h"

// The gifts on offer, and how many of each the user holds.
class ZRGiftShelf
{
public:
    // Of two gifts with the same id, the first is taken.
    void SetGifts(const std::vector<ZRGiftInfo>& gifts);
    void SetStock(uint32_t giftId, uint32_t stock, uint64_t onlineTime);
    // Takes off the stock what the user gives away. Free flowers are always given all at once.
    void Take(uint32_t giftId, uint32_t count);

    const std::vector<ZRGiftInfo>& GetGifts() const { return m_gifts; }
    // Null for a gift that is not on offer.
    const ZRGiftInfo* Find(uint32_t giftId) const;
    const ZRFreeFlower& GetFlower() const { return m_flower; }

    int32_t CountHeld(const ZRGiftInfo& gift) const;
    int32_t CountAllHeld() const;
    // What it costs to give so many. Those that the user holds already cost nothing.
    uint64_t GetPrice(uint32_t giftId, uint32_t count) const;

private:
    std::vector<ZRGiftInfo> m_gifts;
    ZRFreeFlower m_flower;
};
