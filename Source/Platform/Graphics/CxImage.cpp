#include "Platform/Graphics/CxImage.h"

#include "Platform/Core/Files.h"
#include "Platform/Graphics/Private/Picture.h"
#include "Platform/Graphics/Private/QtRect.h"

#include <QBuffer>
#include <QImageWriter>

namespace
{
using Format = CxImage::Format;
using Alpha = CxImage::Alpha;

struct FormatName
{
    Format format;
    const char* name;
};
constexpr FormatName formats[] = {{Format::Bmp, "bmp"},
                                  {Format::Gif, "gif"},
                                  {Format::Jpeg, "jpeg"},
                                  {Format::Png, "png"},
                                  {Format::Webp, "webp"}};

QImage::Format PixelFormat(Alpha alpha)
{
    switch (alpha)
    {
    case Alpha::None: return QImage::Format_RGB32;
    case Alpha::Plain: return QImage::Format_ARGB32;
    case Alpha::Multiplied: return QImage::Format_ARGB32_Premultiplied;
    }
    return QImage::Format_Invalid;
}

// A view of the picture's pixels, valid as long as they are.
QImage View(const CxImage& image)
{
    if (image.IsEmpty())
        return {};
    return {reinterpret_cast<const uchar*>(image.Row(0).data()), image.Size().cx, image.Size().cy,
            PixelFormat(image.GetAlpha())};
}

CxImage Copy(const QImage& pixels, Alpha alpha)
{
    CxImage image(pixels.width(), pixels.height());
    if (image.IsEmpty())
        return image;
    image.SetAlpha(alpha);
    const QImage copied = pixels.convertToFormat(PixelFormat(alpha));
    std::memcpy(image.Row(0).data(), copied.constBits(), size_t(copied.sizeInBytes()));
    return image;
}

QByteArray Bytes(std::string_view bytes)
{
    return QByteArray::fromRawData(bytes.data(), qsizetype(bytes.size()));
}
} // namespace

CxImage ToCxImage(const QImage& pixels)
{
    return Copy(pixels, pixels.hasAlphaChannel() ? Alpha::Plain : Alpha::None);
}

CxImage::CxImage(int32_t width, int32_t height)
{
    if (width <= 0 || height <= 0)
        return;
    m_size = {width, height};
    m_pixels.assign(size_t(width) * size_t(height), 0xFF000000);
}

CxImage CxImage::FirstOf(const std::vector<PictureFrame>& frames, Format format)
{
    if (frames.empty())
        return {};
    CxImage image = ToCxImage(frames.front().pixels);
    image.m_format = format;
    return image;
}

CxImage CxImage::Decode(std::string_view bytes)
{
    return FirstOf(DecodeFrames(Bytes(bytes), 1), CxImageHelper::FindFormat(bytes));
}

CxImage CxImage::Load(std::u16string_view path)
{
    const PixelFile file = LoadPixelFile(path, 1);
    return FirstOf(file.frames,
                   CxImageHelper::FindFormat({file.content.data(), size_t(file.content.size())}));
}

CxImage CxImage::Resample(int32_t width, int32_t height) const
{
    return Copy(View(*this).scaled(width, height, Qt::IgnoreAspectRatio, Qt::SmoothTransformation), m_alpha);
}

CxImage CxImage::Crop(RECT rect) const
{
    const QRect inside = ToQt(rect) & QRect(0, 0, m_size.cx, m_size.cy);
    return inside.isEmpty() ? CxImage() : Copy(View(*this).copy(inside), m_alpha);
}

std::string CxImage::Encode(Format format, int32_t quality) const
{
    const auto known = std::find_if(std::begin(formats), std::end(formats),
                                    [=](auto& entry) { return entry.format == format; });
    QByteArray name = known == std::end(formats) ? "png" : known->name;
    if (!QImageWriter::supportedImageFormats().contains(name))
        name = "png";
    QBuffer buffer;
    QImageWriter writer(&buffer, name);
    writer.setQuality(quality);
    return writer.write(View(*this)) ? buffer.data().toStdString() : std::string();
}

bool CxImage::Save(std::u16string_view path, Format format, int32_t quality) const
{
    const std::string content = Encode(format, quality);
    return !content.empty() && FS::WriteFile(path, content);
}

Format CxImageHelper::FindFormat(std::string_view bytes)
{
    const QByteArray name = FindPixelFormat(Bytes(bytes));
    const auto known =
        std::find_if(std::begin(formats), std::end(formats), [&](auto& entry) { return entry.name == name; });
    return known == std::end(formats) ? Format::Unknown : known->format;
}

std::vector<CxFrame> CxImageHelper::LoadGif(std::string_view bytes)
{
    std::vector<CxFrame> frames;
    for (const auto& frame : DecodeFrames(Bytes(bytes)))
        frames.push_back({ToCxImage(frame.pixels), frame.milliseconds / 10});
    return frames;
}
