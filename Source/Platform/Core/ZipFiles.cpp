#include "Platform/Core/ZipFiles.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <limits>
#include <zlib.h>

namespace
{
constexpr uint32_t localHeader = 0x04034B50;
constexpr uint32_t directoryEntry = 0x02014B50;
constexpr uint32_t directoryEnd = 0x06054B50;
constexpr uint16_t version = 20;
constexpr uint16_t namesAreUtf8 = 0x0800;
constexpr uint16_t deflated = 8;
constexpr uint16_t midnight = 0;
constexpr uint16_t firstDay = 1 << 5 | 1; // of January 1980; the logs inside carry their own times

template <class... Numbers>
std::string LittleEndian(Numbers... numbers)
{
    std::string bytes;
    const auto add = [&](auto number)
    {
        for (size_t i = 0; i < sizeof number; ++i)
            bytes += char(number >> 8 * i);
    };
    (add(numbers), ...);
    return bytes;
}

std::optional<std::string> Deflate(std::string content)
{
    constexpr int withoutZlibHeader = -MAX_WBITS;
    z_stream stream{};
    if (content.size() > std::numeric_limits<uint32_t>::max() ||
        deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, withoutZlibHeader, 8, Z_DEFAULT_STRATEGY) !=
            Z_OK)
        return std::nullopt;
    std::string packed(deflateBound(&stream, content.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(content.data());
    stream.avail_in = uInt(content.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = uInt(packed.size());
    const int result = deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return result == Z_STREAM_END ? std::optional(packed) : std::nullopt;
}
} // namespace

void CZipFiles::AddFile(std::u16string_view folder, std::u16string_view fileName)
{
    m_entries.push_back({FS::CombineQNC(folder, fileName), Util::Convert::Utf8FromWS(fileName)});
}

bool CZipFiles::GetZipFile(std::u16string_view folder, std::u16string_view archiveName) const
{
    std::string archive;
    std::string directory;
    for (const auto& [path, name] : m_entries)
    {
        const auto content = FS::ReadFile(path);
        const auto packed = content ? Deflate(*content) : std::nullopt;
        if (!packed)
            return false;
        const uint32_t checksum =
            uint32_t(crc32_z(0, reinterpret_cast<const Bytef*>(content->data()), content->size()));
        const std::string description = LittleEndian(
            version, namesAreUtf8, deflated, midnight, firstDay, checksum, uint32_t(packed->size()),
            uint32_t(content->size()), uint16_t(name.size()), uint16_t(0));
        constexpr uint16_t none = 0;
        directory += LittleEndian(directoryEntry, version) + description +
                     LittleEndian(none, none, none, uint32_t(0), uint32_t(archive.size())) + name;
        archive += LittleEndian(localHeader) + description + name + *packed;
    }
    const uint16_t count = uint16_t(m_entries.size());
    const std::string end = LittleEndian(directoryEnd, uint32_t(0), count, count, uint32_t(directory.size()),
                                         uint32_t(archive.size()), uint16_t(0));
    return FS::WriteFile(FS::CombineQNC(folder, archiveName), archive + directory + end);
}
