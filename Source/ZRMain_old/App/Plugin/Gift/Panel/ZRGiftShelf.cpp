#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftShelf.h"

#include "VUdod/Base/Util/Text.h"

#include <algorithm>
#include <set>

namespace
{
int32_t Limit(uint64_t count) { return int32_t(std::min<uint64_t>(count, INT32_MAX)); }
} // namespace

void ZRGiftShelf::SetGifts(const std::vector<ZRGiftInfo>& gifts)
{
    // A longer name would make a tip that covers the screen.
    constexpr size_t longestName = 60;
    m_gifts.clear();
    std::set<uint32_t> ids;
    for (const ZRGiftInfo& gift : gifts)
        if (ids.insert(gift.giftId).second)
            m_gifts.emplace_back(gift).name = ZRUtil::Text::Shorten(gift.name, longestName);
    if (const ZRGiftInfo* const flower = Find(FreeFlowerGiftId))
        m_flower = {flower->stock, flower->onlineTime};
}

void ZRGiftShelf::SetStock(uint32_t giftId, uint32_t stock, uint64_t onlineTime)
{
    if (giftId == FreeFlowerGiftId)
        m_flower = {stock, onlineTime};
    else if (const auto gift = std::ranges::find(m_gifts, giftId, &ZRGiftInfo::giftId); gift != m_gifts.end())
        gift->stock = stock;
}

void ZRGiftShelf::Take(uint32_t giftId, uint32_t count)
{
    if (const ZRGiftInfo* const gift = Find(giftId))
        SetStock(giftId, giftId == FreeFlowerGiftId ? 0 : gift->stock - std::min(gift->stock, count), 0);
}

const ZRGiftInfo* ZRGiftShelf::Find(uint32_t giftId) const
{
    const auto gift = std::ranges::find(m_gifts, giftId, &ZRGiftInfo::giftId);
    return gift == m_gifts.end() ? nullptr : &*gift;
}

int32_t ZRGiftShelf::CountHeld(const ZRGiftInfo& gift) const
{
    return Limit(gift.giftId == FreeFlowerGiftId ? m_flower.GetCount() : gift.stock);
}

int32_t ZRGiftShelf::CountAllHeld() const
{
    uint64_t total = 0;
    for (const ZRGiftInfo& gift : m_gifts)
        total += uint64_t(CountHeld(gift));
    return Limit(total);
}

uint64_t ZRGiftShelf::GetPrice(uint32_t giftId, uint32_t count) const
{
    const ZRGiftInfo* const gift = Find(giftId);
    return gift && gift->price > 0 ? uint64_t(gift->price) * (count - std::min(count, gift->stock)) : 0;
}
