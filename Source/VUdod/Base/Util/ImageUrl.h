#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Where the pictures of users and badges lie. "" means that there is no address.
namespace ZRUtil::Kernel
{
// The smallest size class of head pictures that is large enough: 24, 42, 50, 60, 80, 100, 120 or 160.
int32_t SnapHeadSize(int32_t size);
// The address is "" if `size` is none of these.
std::u16string MakeHeadImageUrl(std::u16string_view headKey, int32_t size);
// A photo, 120 or 320 wide.
std::u16string MakeUserPicUrl(std::u16string_view picKey, int32_t size);
// Turns every key into the address of its photo.
void ResolveUserPicUrls(std::vector<std::u16string>& keys, int32_t size);
std::u16string MakeBadgeImageUrl(std::u16string_view badgeKey, int32_t size);
} // namespace ZRUtil::Kernel
