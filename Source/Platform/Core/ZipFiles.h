#pragma once

#include "Platform/Com/Types.h"

#include <vector>

// Packs a few files into a zip archive.
class CZipFiles
{
public:
    void AddFile(std::u16string_view folder, std::u16string_view fileName);
    // Writes the archive, in place of an existing one. False when there are no files, or not all of them
    // could be packed.
    bool GetZipFile(std::u16string_view folder, std::u16string_view archiveName) const;

private:
    struct Entry
    {
        std::u16string path;
        std::string name;
    };
    std::vector<Entry> m_entries;
};
