#include "Platform/Core/DownloadCache.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"

#include <QFileInfo>

void DropFromDownloadCache(std::u16string_view file)
{
    const auto truePath = [](std::u16string_view path)
    { return QFileInfo(QString::fromStdU16String(FS::ConvertToPureFile(path))).canonicalFilePath(); };
    const QString folder = truePath(downloadCacheFolder);
    const QString path = truePath(file);
    if (folder.isEmpty() || !path.startsWith(folder + '/'))
        return;
    Util::Log::Write(Util::Log::Failure, u"DownloadCache", u"%s is not what it should be",
                     path.toStdU16String());
    FS::DeleteFile(path.toStdU16String());
}
