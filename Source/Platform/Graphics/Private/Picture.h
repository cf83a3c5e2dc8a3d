#pragma once

#include "Platform/Com/Types.h"

#include <QCache>
#include <QImage>

#include <memory>
#include <vector>

class CxImage;
class QSvgRenderer;

// What a picture file holds: pixels, or lines that are sharp at any size. Lines are read from the SVG files
// in the resource folder only, since their reader opens whatever other file they name. For the platform
// itself; the module sees textures and image objects.
class Picture
{
public:
    // Null when the file is no sound picture, or is missing and no emoji stands for it.
    static std::shared_ptr<const Picture> Load(std::u16string_view path);
    static std::shared_ptr<const Picture> Decode(const QByteArray& content);

    explicit Picture(QImage pixels);
    explicit Picture(std::unique_ptr<QSvgRenderer> lines);
    ~Picture();

    QSize Size() const { return m_size; }
    // The whole picture in so many pixels, colours multiplied by alpha.
    QImage At(QSize size) const;
    // The same, but the picture does not keep the result. For callers that keep it themselves.
    QImage Draw(QSize size) const;

private:
    QSize m_size;
    QImage m_pixels;
    std::unique_ptr<QSvgRenderer> m_lines;
    // By size, up to 4 MB. The rings around a speaker's head go through the same sizes over and over: without
    // this cache, the room would take two thirds more processor time.
    mutable QCache<QSize, QImage> m_drawn{4 << 20};
};

struct PictureFrame
{
    QImage pixels;
    int32_t milliseconds;
};

// "png", "jpeg", "gif", "bmp" or "webp", by the first bytes. Any other content gives "" and reaches no
// reader.
QByteArray FindPixelFormat(const QByteArray& content);

// Large enough for whatever is shown.
inline constexpr qint64 mostPixelsShown = 16'000'000;

// The first frames of a moving picture, or the one of a still picture; none when it is broken or cut off.
// A photo is turned upright. All are halved until they have no more than so many pixels.
std::vector<PictureFrame> DecodeFrames(const QByteArray& content, size_t most = SIZE_MAX,
                                       qint64 mostPixels = mostPixelsShown);

struct PixelFile
{
    QByteArray content;
    std::vector<PictureFrame> frames;
};
// Little or nothing is read of a file that starts like none of the formats, or is larger than a picture should
// be. A broken file leaves the download cache, so that it is fetched anew; one that is only too large stays.
PixelFile LoadPixelFile(std::u16string_view path, size_t most = SIZE_MAX,
                        qint64 mostPixels = mostPixelsShown);

CxImage ToCxImage(const QImage& pixels);
