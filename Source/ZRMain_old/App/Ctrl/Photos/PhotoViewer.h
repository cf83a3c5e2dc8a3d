#pragma once

#include <span>
#include <string>

namespace ZRUtil
{
// Has the host show a user's photos large, beginning with one of them.
void ViewPhotos(std::span<const std::u16string> keys, size_t first);
} // namespace ZRUtil
