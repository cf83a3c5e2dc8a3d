#include "Platform/Core/ZipFiles.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <deque>
#include <memory>
#include <zip.h>

void CZipFiles::AddFile(std::u16string_view folder, std::u16string_view fileName)
{
    m_entries.push_back({FS::CombineQNC(folder, fileName), Util::Convert::Utf8FromWS(fileName)});
}

bool CZipFiles::GetZipFile(std::u16string_view folder, std::u16string_view archiveName) const
{
    const std::string file =
        Util::Convert::Utf8FromWS(FS::ConvertToPureFile(FS::CombineQNC(folder, archiveName)));
    if (m_entries.empty() || !FS::CreateDirectory(folder))
        return false;
    // Read beforehand: a log may grow while it is packed.
    std::deque<std::string> contents;
    std::unique_ptr<zip_t, decltype(&zip_discard)> archive(
        zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr), zip_discard);
    if (!archive)
        return false;
    for (const auto& [path, name] : m_entries)
    {
        auto content = FS::ReadFile(path);
        if (!content)
            return false;
        const std::string& bytes = contents.emplace_back(std::move(*content));
        zip_source_t* const source = zip_source_buffer(archive.get(), bytes.data(), bytes.size(), 0);
        if (zip_file_add(archive.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8) < 0)
        {
            zip_source_free(source);
            return false;
        }
    }
    // Closing writes the archive, whole or not at all, and frees it when that succeeds.
    return zip_close(archive.get()) == 0 && archive.release();
}
