#pragma once

#include "Platform/Com/Types.h"

// What a path may begin with. Either slash will do, and there may be one after the alias.
namespace FSAlias
{
// The program's own files, found without regard to case.
inline constexpr char16_t PlatformRes[] = u"platformres:";
inline constexpr char16_t PlatformXtml[] = u"platformxtml:";
inline constexpr char16_t PlatformXtmlOld[] = u"platformxtml_old:";
inline constexpr char16_t PlatformMisc[] = u"platformmisc:";
// Files that stay between runs, and the user's own temporary ones.
inline constexpr char16_t GlobalSysTemp[] = u"GlobalSysTemp:";
inline constexpr char16_t UserSysWinTemp[] = u"UserSysWinTemp:";
// A full path follows.
inline constexpr char16_t OSRoot[] = u"OSRoot:";
} // namespace FSAlias

namespace FS
{
// The file that a path stands for. A path without an alias stands for itself. Where one of the program's
// pictures is asked for as ".png" and there is none, it is the ".svg" or else the ".gif" of that name.
std::u16string ConvertToPureFile(std::u16string_view path);

// Folder and relative path, with one slash between.
std::u16string CombineQNC(std::u16string_view folder, std::u16string_view relativePath);

// All files lie below two folders. Both can be set to another place; "" sets them back.
//
// The program's own files: ZR_RESOURCES in the environment, else Resources/ beside the sources. The folder is
// looked through once: a file that comes later is not found.
std::u16string GetResourceFolder();
void SetResourceFolder(std::u16string_view folder);
// Takes the file as ConvertToPureFile gives it.
bool IsOwnFile(std::u16string_view file);

// What the program writes: APPDATA in the environment, else the user's data folder.
std::u16string GetAppDataFolder();
void SetAppDataFolder(std::u16string_view folder);
} // namespace FS
