#include "Platform/Core/Files.h"

#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <QDateTime>
#include <QDir>
#include <QSaveFile>

#include <filesystem>

namespace
{
std::filesystem::path Real(std::u16string_view path)
{
    return Util::Convert::Utf8FromWS(FS::ConvertToPureFile(path));
}

QString Name(const std::filesystem::path& path) { return QString::fromStdString(path.native()); }

bool MakeFolderOf(const std::filesystem::path& file)
{
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    return !error;
}

uint64_t Seconds(const QDateTime& time) { return uint64_t(std::max<qint64>(time.toSecsSinceEpoch(), 0)); }
} // namespace

namespace FS
{
bool IsFileExist(std::u16string_view path)
{
    std::error_code error;
    const auto status = std::filesystem::status(Real(path), error);
    return std::filesystem::exists(status) && !std::filesystem::is_directory(status);
}

bool IsDirectory(std::u16string_view path)
{
    std::error_code error;
    return std::filesystem::is_directory(Real(path), error);
}

std::optional<std::string> ReadFile(std::u16string_view path)
{
    QFile file(Name(Real(path)));
    if (!file.open(QIODevice::ReadOnly))
        return std::nullopt;
    std::string content = file.readAll().toStdString();
    if (file.error() != QFile::NoError)
        return std::nullopt;
    return content;
}

bool WriteFile(std::u16string_view path, std::string_view content)
{
    const auto real = Real(path);
    QSaveFile file(Name(real));
    return MakeFolderOf(real) && file.open(QIODevice::WriteOnly) &&
           file.write(content.data(), qint64(content.size())) == qint64(content.size()) && file.commit();
}

bool CopyFile(std::u16string_view from, std::u16string_view to)
{
    const auto content = ReadFile(from);
    return content && WriteFile(to, *content);
}

bool MoveFile(std::u16string_view from, std::u16string_view to)
{
    const auto target = Real(to);
    std::error_code error;
    if (!MakeFolderOf(target))
        return false;
    std::filesystem::rename(Real(from), target, error);
    if (error == std::errc::cross_device_link)
        return CopyFile(from, to) && DeleteFile(from);
    return !error;
}

bool DeleteFile(std::u16string_view path)
{
    std::error_code error;
    return !IsDirectory(path) && std::filesystem::remove(Real(path), error);
}

bool CreateDirectory(std::u16string_view path)
{
    std::error_code error;
    std::filesystem::create_directories(Real(path), error);
    return IsDirectory(path);
}

bool DeleteDirectory(std::u16string_view path)
{
    std::error_code error;
    std::filesystem::remove_all(Real(path), error);
    return !error;
}

std::vector<FileInfo> ListFiles(std::u16string_view pattern)
{
    const auto real = Real(pattern);
    std::vector<FileInfo> files;
    for (const QFileInfo& file :
         QDir(Name(real.parent_path())).entryInfoList({Name(real.filename())}, QDir::Files, QDir::Name))
    {
        // A file system may not know when a file was made.
        const uint64_t written = Seconds(file.lastModified());
        const QDateTime birth = file.birthTime();
        files.push_back({.path = file.filePath().toStdU16String(),
                         .created = birth.isValid() ? std::min(Seconds(birth), written) : written,
                         .lastWritten = written});
    }
    return files;
}
} // namespace FS
