#include "Platform/Graphics/Private/Picture.h"

#include "Platform/Core/DownloadCache.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Graphics/Private/Emoji.h"

#include <QBuffer>
#include <QDateTime>
#include <QFileInfo>
#include <QImageReader>
#include <QPainter>
#include <QSvgRenderer>

namespace
{
// Files come from anywhere: a small one may claim to hold far more than anybody wants to see.
constexpr qint64 maxBytesOfFrames = 256 << 20;
constexpr int maxSide = 16384;
constexpr qint64 maxPixels = 8192 * 6144;
constexpr qint64 maxBytesOfFile = 128 << 20;

using PicturePtr = std::shared_ptr<const Picture>;

QImage Multiplied(const QImage& pixels)
{
    return pixels.convertToFormat(pixels.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                                           : QImage::Format_RGB32);
}

bool IsDrawable(QSize size) { return !size.isEmpty() && size.width() <= maxSide && size.height() <= maxSide; }

qint64 PixelsIn(QSize size) { return qint64(size.width()) * size.height(); }

QSize Halved(QSize size, qint64 mostPixels)
{
    while (PixelsIn(size) > mostPixels)
        size = (size / 2).expandedTo({1, 1});
    return size;
}

// Whether the reader refuses a sound picture for its size alone.
bool IsTooLarge(const QByteArray& content)
{
    constexpr qint64 mostBytesOfPixel = 8;
    QBuffer buffer;
    buffer.setData(content);
    const QSize size = QImageReader(&buffer, FindPixelFormat(content)).size();
    return !size.isEmpty() && (!IsDrawable(size) || PixelsIn(size) * mostBytesOfPixel >
                                                        qint64(QImageReader::allocationLimit()) << 20);
}

// The reader of JPEG files would fill a missing part with grey, so the mark at the end is searched. The
// search begins at the scan: the segments before it may hold a whole preview, with a mark of its own.
bool IsCutJpeg(const QByteArray& content)
{
    constexpr uchar startOfScan = 0xDA;
    const auto at = [&](qsizetype index) { return uchar(content[index]); };
    qsizetype segment = 2;
    while (segment + 4 <= content.size() && at(segment) == 0xFF && at(segment + 1) != startOfScan)
        segment += at(segment + 1) == 0xFF ? 1 : 2 + (at(segment + 2) << 8 | at(segment + 3));
    return content.indexOf("\xFF\xD9", segment) < 0;
}

PicturePtr DecodeLines(const QByteArray& content)
{
    auto lines = std::make_unique<QSvgRenderer>(content);
    if (!lines->isValid() || !IsDrawable(lines->defaultSize()))
        return nullptr;
    return std::make_shared<Picture>(std::move(lines));
}

PicturePtr FirstOf(const std::vector<PictureFrame>& frames)
{
    return frames.empty() ? nullptr : std::make_shared<Picture>(frames.front().pixels);
}

PicturePtr DrawSquare(std::u16string_view emoji)
{
    constexpr int side = 128, height = 109; // with some air around
    const QImage drawn = emoji.empty() ? QImage() : Emoji::Draw(emoji, height);
    if (drawn.isNull())
        return nullptr;
    return std::make_shared<Picture>(
        drawn.copy((drawn.width() - side) / 2, (drawn.height() - side) / 2, side, side));
}
} // namespace

Picture::Picture(QImage pixels) : m_size(pixels.size()), m_pixels(Multiplied(pixels)) {}
Picture::Picture(std::unique_ptr<QSvgRenderer> lines)
    : m_size(lines->defaultSize()),
      m_lines(std::move(lines))
{
    m_lines->setAspectRatioMode(Qt::IgnoreAspectRatio);
}
Picture::~Picture() = default;

PicturePtr Picture::Load(std::u16string_view path)
{
    if (path.empty())
        return nullptr;
    const std::u16string name = FS::ConvertToPureFile(path);
    const QFileInfo file(QString::fromStdU16String(name));
    const bool isOwn = FS::IsOwnFile(name);

    // Heads and cards ask for the same few again and again. A download that was written anew is another
    // picture.
    using Key = std::pair<QString, QDateTime>;
    static QCache<Key, PicturePtr> latest(2 << 20);
    const Key key{file.filePath(), isOwn ? QDateTime() : file.lastModified()};
    if (const PicturePtr* const known = latest.object(key))
        return *known;
    const auto picture = !isOwn && !file.exists() ? DrawSquare(Emoji::StandingFor(name))
                         : isOwn && file.suffix() == "svg"
                             ? DecodeLines(QByteArray::fromStdString(FS::ReadFile(name).value_or("")))
                             : FirstOf(LoadPixelFile(path, 1).frames);
    if (picture)
        latest.insert(key, new PicturePtr(picture), 4 * PixelsIn(picture->Size()));
    return picture;
}

PicturePtr Picture::Decode(const QByteArray& content) { return FirstOf(DecodeFrames(content, 1)); }

QImage Picture::At(QSize size) const
{
    if (size == m_pixels.size())
        return m_pixels;
    if (!IsDrawable(size))
        return {};
    if (const QImage* const known = m_drawn.object(size))
        return *known;
    const QImage drawn = Draw(size);
    m_drawn.insert(size, new QImage(drawn), std::min(drawn.sizeInBytes(), m_drawn.maxCost()));
    return drawn;
}

QImage Picture::Draw(QSize size) const
{
    if (!m_lines)
        return m_pixels.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    QImage drawn(size, QImage::Format_ARGB32_Premultiplied);
    drawn.fill(Qt::transparent);
    QPainter painter(&drawn);
    m_lines->render(&painter);
    return drawn;
}

QByteArray FindPixelFormat(const QByteArray& content)
{
    constexpr struct
    {
        const char* format;
        qsizetype at;
        const char* mark;
    } marks[] = {{"png", 0, "\x89PNG"},
                 {"jpeg", 0, "\xFF\xD8\xFF"},
                 {"gif", 0, "GIF8"},
                 {"bmp", 0, "BM"},
                 {"webp", 8, "WEBP"}};
    for (const auto& [format, at, mark] : marks)
        if (content.mid(at, qsizetype(qstrlen(mark))) == mark)
            return format;
    return {};
}

std::vector<PictureFrame> DecodeFrames(const QByteArray& content, size_t most, qint64 mostPixels)
{
    const QByteArray format = FindPixelFormat(content);
    if (format.isEmpty() || (format == "jpeg" && IsCutJpeg(content)))
        return {};
    QBuffer buffer;
    buffer.setData(content);
    QImageReader reader(&buffer, format);
    reader.setAutoDetectImageFormat(false);
    reader.setAutoTransform(true);
    const QSize size = reader.size();
    if (!IsDrawable(size) || PixelsIn(size) > maxPixels)
        return {};
    const qint64 bytesOfFrame = 4 * PixelsIn(size);
    if (const QSize halved = Halved(size, mostPixels); halved != size)
        reader.setScaledSize(halved);

    std::vector<PictureFrame> frames;
    qint64 bytes = 0; // before they were halved, since it is the reading that takes the time
    while (frames.size() < most && bytes < maxBytesOfFrames)
    {
        QImage pixels = reader.read();
        if (!IsDrawable(pixels.size()))
            break;
        bytes += std::max(bytesOfFrame, 4 * PixelsIn(pixels.size()));
        // A GIF may be far larger than the first frame, whose size the reader tells.
        if (const QSize halved = Halved(pixels.size(), mostPixels); halved != pixels.size())
            pixels = pixels.scaled(halved, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        frames.push_back({pixels, reader.nextImageDelay()});
        if (!reader.supportsAnimation())
            break;
    }
    return frames;
}

PixelFile LoadPixelFile(std::u16string_view path, size_t most, qint64 mostPixels)
{
    PixelFile loaded;
    QFile file(QString::fromStdU16String(FS::ConvertToPureFile(path)));
    if (path.empty() || !QFileInfo(file).isFile() || file.size() > maxBytesOfFile ||
        !file.open(QIODevice::ReadOnly))
        return loaded;
    constexpr qint64 bytesOfMark = 16;
    if (!FindPixelFormat(file.peek(bytesOfMark)).isEmpty())
    {
        loaded.content = file.readAll();
        loaded.frames = DecodeFrames(loaded.content, most, mostPixels);
    }
    if (loaded.frames.empty() && !IsTooLarge(loaded.content))
        DropFromDownloadCache(path);
    return loaded;
}
