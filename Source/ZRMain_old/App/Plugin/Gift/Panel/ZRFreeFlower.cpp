#include "ZRMain_old/App/Plugin/Gift/Panel/ZRFreeFlower.h"

#include "Platform/Core/Format.h"

#include <algorithm>

namespace
{
constexpr uint64_t timeOfOne = 180'000;
constexpr uint64_t most = 9;

uint32_t SecondsLeft(uint64_t time) { return uint32_t((timeOfOne - time % timeOfOne) / 1000); }
} // namespace

uint32_t ZRFreeFlower::CountGrown() const { return uint32_t(std::min(GetTime() / timeOfOne, most)); }

bool ZRFreeFlower::IsFull() const { return CountGrown() == most; }

uint32_t ZRFreeFlower::GetSecondsToNext() const
{
    const uint32_t seconds = SecondsLeft(GetTime());
    return seconds ? seconds : timeOfOne / 1000;
}

std::u16string ZRFreeFlower::GetPicPath() const
{
    const uint64_t time = GetTime();
    const uint64_t percent = IsFull() || !SecondsLeft(time) ? 100 : time % timeOfOne * 100 / timeOfOne;
    // Each picture is named by the percentage from which it shows.
    constexpr uint32_t stages[] = {100, 80, 20, 10, 0};
    const uint32_t stage = *std::ranges::find_if(stages, [&](uint32_t from) { return percent >= from; });
    return Format(u"platformres:\\Gift\\free\\flower_%u.png", stage);
}
