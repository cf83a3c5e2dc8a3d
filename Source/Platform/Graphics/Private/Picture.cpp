#include "Platform/Graphics/Private/Picture.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"

#include <QBuffer>
#include <QDateTime>
#include <QFileInfo>
#include <QImageReader>
#include <QPainter>
#include <QSvgRenderer>

#include <algorithm>
#include <map>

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

// Its reader would fill the rest with grey. The segments before the scan may hold a whole preview.
bool IsCutJpeg(const QByteArray& content)
{
    constexpr uchar startOfScan = 0xDA;
    const auto at = [&](qsizetype index) { return uchar(content[index]); };
    qsizetype segment = 2;
    while (segment + 4 <= content.size() && at(segment) == 0xFF && at(segment + 1) != startOfScan)
        segment += at(segment + 1) == 0xFF ? 1 : 2 + (at(segment + 2) << 8 | at(segment + 3));
    return content.indexOf("\xFF\xD9", segment) < 0;
}

// The resource folder as it is set now, and the drawings in it that are in use, by the names that they were
// asked for with: styles and heads do so hundreds of times, and to find the file costs more than the rest.
struct Resources
{
    std::u16string folder;
    QString truePath;
    std::map<QString, bool> folders; // whether they truly lie in it
    std::map<std::u16string, std::weak_ptr<const Picture>, std::less<>> drawings;
};

Resources& OwnResources()
{
    static Resources own;
    if (std::u16string folder = FS::GetResourceFolder(); folder != own.folder)
        own = {folder, QFileInfo(QString::fromStdU16String(folder)).canonicalFilePath()};
    return own;
}

bool IsOwnDrawing(const QFileInfo& file)
{
    Resources& own = OwnResources();
    if (file.suffix() != "svg" || file.isSymLink() || own.truePath.isEmpty())
        return false;
    const auto [folder, isNew] = own.folders.try_emplace(file.path());
    if (isNew)
        folder->second = (QFileInfo(file.path()).canonicalFilePath() + '/').startsWith(own.truePath + '/');
    return folder->second;
}

PicturePtr DecodeLines(const QByteArray& content)
{
    auto lines = std::make_unique<QSvgRenderer>(content);
    if (!lines->isValid() || !IsDrawable(lines->defaultSize()))
        return nullptr;
    return std::make_shared<Picture>(std::move(lines));
}

// The masks and frames of heads are asked for again and again, and nobody holds them in between.
void KeepForAWhile(const PicturePtr& drawing)
{
    constexpr size_t most = 32;
    constexpr int largestSide = 200;
    static std::deque<PicturePtr> latest;
    if (std::max(drawing->Size().width(), drawing->Size().height()) > largestSide)
        return;
    latest.push_back(drawing);
    if (latest.size() > most)
        latest.pop_front();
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
    auto& drawings = OwnResources().drawings;
    if (const auto known = drawings.find(path); known != drawings.end())
        if (auto picture = known->second.lock())
            return picture;

    // Any other file that was written anew is another picture.
    using Key = std::pair<QString, QDateTime>;
    static std::map<Key, std::weak_ptr<const Picture>> inUse;

    const std::u16string name = FS::ConvertToPureFile(path);
    const QFileInfo file(QString::fromStdU16String(name));
    const Key key{file.filePath(), file.lastModified()};
    if (const auto known = inUse.find(key); known != inUse.end())
        if (auto picture = known->second.lock())
            return picture;

    const bool isDrawing = IsOwnDrawing(file);
    auto picture = isDrawing ? DecodeLines(QByteArray::fromStdString(FS::ReadFile(name).value_or("")))
                             : Decode(ReadPixelFile(path));
    if (picture && isDrawing)
    {
        drawings[std::u16string(path)] = picture;
        KeepForAWhile(picture);
    }
    if (picture)
    {
        std::erase_if(inUse, [](auto& entry) { return entry.second.expired(); });
        inUse[key] = picture;
    }
    return picture;
}

PicturePtr Picture::Decode(const QByteArray& content)
{
    const auto frames = DecodeFrames(content, 1);
    return frames.empty() ? nullptr : std::make_shared<Picture>(frames.front().pixels);
}

const QImage& Picture::At(QSize size) const
{
    if (size == m_pixels.size())
        return m_pixels;
    const auto known = std::ranges::find(m_drawn, size, &QImage::size);
    if (known != m_drawn.end())
        return *known;
    static const QImage nothing;
    if (!IsDrawable(size))
        return nothing;

    // What grows and shrinks goes through the same sizes over and over.
    constexpr qsizetype mostBytes = 4 << 20;
    m_bytesDrawn += qsizetype(4) * size.width() * size.height();
    while (!m_drawn.empty() && m_bytesDrawn > mostBytes)
    {
        m_bytesDrawn -= m_drawn.front().sizeInBytes();
        m_drawn.pop_front();
    }
    return m_drawn.emplace_back(Draw(size));
}

QImage Picture::Draw(QSize size) const
{
    if (!m_lines)
        return m_pixels.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    QImage drawn(size, QImage::Format_ARGB32_Premultiplied);
    drawn.fill(Qt::transparent);
    QImage canvas = PixelsToPaint(drawn);
    QPainter painter(&canvas);
    m_lines->render(&painter);
    return drawn;
}

QImage PixelsToPaint(QImage& image)
{
    return {image.bits(), image.width(), image.height(), image.bytesPerLine(), image.format()};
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

QByteArray ReadPixelFile(std::u16string_view path)
{
    if (path.empty())
        return {};
    QFile file(QString::fromStdU16String(FS::ConvertToPureFile(path)));
    if (!file.exists())
        return QByteArray::fromStdString(FS::ReadFile(path).value_or("")); // an emoji
    const bool isPicture = QFileInfo(file).isFile() && file.size() <= maxBytesOfFile &&
                           file.open(QIODevice::ReadOnly) && !FindPixelFormat(file.peek(16)).isEmpty();
    return isPicture ? file.readAll() : QByteArray();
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
    QSize size = reader.size();
    if (!IsDrawable(size) || PixelsIn(size) > maxPixels)
        return {};
    while (PixelsIn(size) > mostPixels)
        reader.setScaledSize(size = (size / 2).expandedTo({1, 1}));

    std::vector<PictureFrame> frames;
    qint64 bytes = 0;
    while (frames.size() < most && bytes < maxBytesOfFrames)
    {
        const QImage pixels = reader.read();
        if (!IsDrawable(pixels.size()))
            break;
        frames.push_back({pixels, reader.nextImageDelay()});
        bytes += pixels.sizeInBytes();
        if (!reader.supportsAnimation())
            break;
    }
    return frames;
}
