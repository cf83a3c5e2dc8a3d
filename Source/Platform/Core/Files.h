#pragma once

#include "Platform/Com/Types.h"

#include <vector>

// Files and folders. All paths may begin with an alias and use either slash, as Paths.h tells.
namespace FS
{
bool IsFileExist(std::u16string_view path);
bool IsDirectory(std::u16string_view path);

// The whole content; nothing when the file cannot be read.
std::optional<std::string> ReadFile(std::u16string_view path);

// WriteFile, CopyFile and MoveFile never leave half a file, even if the process is killed meanwhile. They
// make missing folders and replace an existing file.
bool WriteFile(std::u16string_view path, std::string_view content);
bool CopyFile(std::u16string_view from, std::u16string_view to);
bool MoveFile(std::u16string_view from, std::u16string_view to);

bool DeleteFile(std::u16string_view path);
// With all missing parents.
bool CreateDirectory(std::u16string_view path);
// With its content. Of a link only the link itself is deleted.
bool DeleteDirectory(std::u16string_view path);

struct FileInfo
{
    std::u16string path;
    // Seconds since 1970, UTC.
    uint64_t created;
    uint64_t lastWritten;
};
// The files that fit a pattern such as "…\\Logs\\ZRApp*", by name.
std::vector<FileInfo> ListFiles(std::u16string_view pattern);
} // namespace FS
