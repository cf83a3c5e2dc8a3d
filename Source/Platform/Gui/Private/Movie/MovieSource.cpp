#include "Platform/Gui/Private/Movie/MovieSource.h"

#include "Platform/Core/DownloadCache.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Private/QtText.h"
#include "Platform/Core/Text.h"

#include <QDir>
#include <QRegularExpression>

namespace
{
QString PureFile(std::u16string_view path)
{
    // A path with ".." could lead out of the folder of an alias. Such a path is left as it is, and names no
    // file.
    const QString text = View(path).toString();
    if (text.contains(':') && text.contains(".."))
        return text;
    return QDir::cleanPath(QString::fromStdU16String(FS::ConvertToPureFile(path)));
}

QString ShippedFolder() { return PureFile(u"platformmisc:animation") + '/'; }

// The entry for a file's name in Movies.ini, such as "Entrance.xml?crown=crown3". Empty when there is none.
QString LookUpShipped(const QString& file)
{
    const QString folder = ShippedFolder();
    if (!file.startsWith(folder, Qt::CaseInsensitive))
        return {};
    const std::u16string name = file.mid(folder.size()).toStdU16String();
    QString found;
    const std::string table = FS::ReadFile((folder + "Movies.ini").toStdU16String()).value_or("");
    Util::Ini::Read(Util::Convert::WSFromUtf8(table),
                    [&](auto, std::u16string_view key, std::u16string_view value)
                    {
                        if (Util::Text::EqualsNoCase(key, name))
                            found = folder + View(value).toString();
                    });
    return found;
}

// The paths of heads are not encoded, so an "&" ends a value only where a name follows.
QVMovie::Parameters ParametersOf(const QString& text)
{
    static const QRegularExpression next(R"(&(?=[\w.-]+=))");
    QVMovie::Parameters parameters;
    for (const QString& pair : text.section('?', 1).split(next, Qt::SkipEmptyParts))
        parameters.insert(pair.section('=', 0, 0), pair.section('=', 1));
    return parameters;
}

std::variant<QVMovie, QVMovie::Fault> ReadFile(const QString& path, const QVMovie::Parameters& parameters)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return QVMovie::Fault("it cannot be read");
    const QByteArray content = file.read(QVMovie::mostBytes + 1);
    if (content.startsWith("FWS") || content.startsWith("CWS") || content.startsWith("ZWS"))
        return QVMovie::Fault("it is an SWF file");
    if (content.size() > QVMovie::mostBytes)
        return QVMovie::Fault("it is too large");
    auto movie = QVMovie::Read(content, parameters);
    if (std::holds_alternative<QVMovie::Fault>(movie))
        DropFromDownloadCache(path.toStdU16String());
    return movie;
}
} // namespace

QVMovieSource::QVMovieSource(std::u16string_view text)
    : place(View(text.substr(0, text.find(u'?'))).toString()),
      parameters(ParametersOf(View(text).toString()))
{
    if (IsAddress())
        return;
    place = PureFile(place.toStdU16String());
    if (const QString shipped = LookUpShipped(place); !shipped.isEmpty())
    {
        place = shipped.section('?', 0, 0);
        parameters.insert(ParametersOf(shipped));
    }
}

bool QVMovieSource::IsAddress() const { return place.contains("://"); }

bool QVMovieSource::IsNothing() const
{
    const QFileInfo file(place);
    return !IsAddress() && (place.isEmpty() || file.fileName().toLower() == "empty.swf" || file.isDir());
}

std::optional<QVMovie> QVMovieSource::Open() const
{
    const QString file = FindCachedOrShipped(place);
    return file.isEmpty() ? Fail("it is not in the cache or the resources") : Read(file);
}

std::optional<QVMovie> QVMovieSource::Read(const QString& file) const
{
    auto result = ReadFile(file, parameters);
    if (QVMovie* const movie = std::get_if<QVMovie>(&result))
        return std::move(*movie);
    return Fail(std::get<QVMovie::Fault>(result));
}

std::optional<QVMovie> QVMovieSource::Fail(const QVMovie::Fault& fault) const
{
    Util::Log::Write(Util::Log::Failure, u"QVFlash", u"%s is not played: %s", place.toStdU16String(),
                     fault.toStdU16String());
    if (!parameters.contains("sName"))
        return std::nullopt;
    auto plain = ReadFile(ShippedFolder() + "Gift.xml", parameters);
    QVMovie* const movie = std::get_if<QVMovie>(&plain);
    return movie ? std::optional(std::move(*movie)) : std::nullopt;
}

QString FindCachedOrShipped(const QString& path)
{
    if (path.contains(QChar::Null))
        return {};
    const QFileInfo file(PureFile(path.toStdU16String()));
    if (FS::IsOwnFile(file.filePath().toStdU16String()))
        return file.filePath();
    const QString cache = QFileInfo(PureFile(downloadCacheFolder)).canonicalFilePath();
    const bool isCached =
        !cache.isEmpty() && file.isFile() && file.canonicalFilePath().startsWith(cache + '/');
    return isCached ? file.canonicalFilePath() : QString();
}
