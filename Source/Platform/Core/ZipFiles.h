#pragma once

#include "Platform/Com/Types.h"

#include <vector>

// Packs a few files into a zip archive.
class CZipFiles
{
public:
    void AddFile(std::u16string_view folder, std::u16string_view fileName);
    // True when there are files and the archive was written, with all of them. It replaces an existing one.
    bool GetZipFile(std::u16string_view folder, std::u16string_view archiveName) const;

private:
    struct Entry
    {
        std::u16string path;
        std::string name;
    };
    std::vector<Entry> m_entries;
};
