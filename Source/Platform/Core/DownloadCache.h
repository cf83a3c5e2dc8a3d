#pragma once

// The folder in which downloads are kept between runs.
inline constexpr char16_t downloadCacheFolder[] = u"GlobalSysTemp:DownloadCache";
