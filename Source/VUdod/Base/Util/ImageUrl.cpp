#include "VUdod/Base/Util/ImageUrl.h"

#include "Platform/Core/StringTable.h"

#include <algorithm>
#include <iterator>

namespace ZRUtil::Kernel
{
namespace
{
// A size of picture that the servers keep, and the end of its address.
struct SizePath
{
    int32_t size;
    const char16_t* path;
};
constexpr SizePath headSizes[] = {{24, u"/40"}, {42, u"/40"},   {50, u"/80"},   {60, u"/80"},
                                  {80, u"/80"}, {100, u"/100"}, {120, u"/160"}, {160, u"/160"}};
constexpr SizePath badgeSizes[] = {{16, u"/16"}, {26, u"/26"},   {54, u"/54"},
                                   {80, u"/80"}, {108, u"/108"}, {380, u"/380"}};

template <size_t N>
const SizePath& Fitting(const SizePath (&sizes)[N], int32_t size)
{
    const auto large =
        std::find_if(sizes, std::end(sizes), [=](const SizePath& one) { return size <= one.size; });
    return large == std::end(sizes) ? sizes[N - 1] : *large;
}
} // namespace

int32_t SnapHeadSize(int32_t size) { return Fitting(headSizes, size).size; }

std::u16string MakeHeadImageUrl(std::u16string_view headKey, int32_t size)
{
    const SizePath& fitting = Fitting(headSizes, size);
    if (headKey.empty() || fitting.size != size)
        return {};
    return KZLoadString(u"URL_UserHead").append(headKey).append(fitting.path);
}

std::u16string MakeUserPicUrl(std::u16string_view picKey, int32_t size)
{
    if (size != 120 && size != 320)
        return {};
    return KZLoadString(u"URL_UserPic").append(picKey).append(size == 120 ? u"/120" : u"/340");
}

void ResolveUserPicUrls(std::vector<std::u16string>& keys, int32_t size)
{
    for (std::u16string& key : keys)
        key = MakeUserPicUrl(key, size);
}

std::u16string MakeBadgeImageUrl(std::u16string_view badgeKey, int32_t size)
{
    return KZLoadString(u"URL_BadgeServer")
        .append(u"/mv_badge/0/mvbadge")
        .append(badgeKey)
        .append(Fitting(badgeSizes, size).path);
}
} // namespace ZRUtil::Kernel
