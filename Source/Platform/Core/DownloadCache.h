#pragma once

#include <string_view>

// The folder in which downloads are kept between runs.
inline constexpr char16_t downloadCacheFolder[] = u"GlobalSysTemp:DownloadCache";

// Call this for a downloaded file that turns out to be something else, such as the page with which a hotel's
// network answers every address. The address is then downloaded anew the next time. A file outside the cache
// stays.
void DropFromDownloadCache(std::u16string_view file);
