#pragma once

#include <string_view>

// The folder in which downloads are kept between runs.
inline constexpr char16_t downloadCacheFolder[] = u"GlobalSysTemp:DownloadCache";

// For whoever reads a file and finds that it is not what it should be: a hotel's network answers every
// address with its own page. So the address is fetched anew the next time. Files elsewhere stay.
void DropFromDownloadCache(std::u16string_view file);
