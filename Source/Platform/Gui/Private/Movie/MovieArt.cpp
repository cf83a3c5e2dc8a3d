#include "Platform/Gui/Private/Movie/MovieArt.h"

#include "Platform/Core/Log.h"
#include "Platform/Graphics/Private/Picture.h"
#include "Platform/Gui/Private/Look.h"
#include "Platform/Gui/Private/Movie/MovieSource.h"
#include "Platform/Gui/Private/TextBlock.h"
#include "Platform/Gui/Private/Values.h"

#include <QPainter>
#include <QRegularExpression>

#include <cmath>

namespace
{
// "heart" is one of the movies' own pictures, "Gift/qiche" any other picture of the program. No name leads
// out of the pictures' folders.
std::shared_ptr<const Picture> LoadNamed(const QString& name)
{
    static const QRegularExpression plain(R"(\A\w+(/\w+)*\z)");
    const QString folder = name.contains('/') ? "platformres:" : "platformres:Movies/";
    const auto picture =
        plain.match(name).hasMatch() ? Picture::Load((folder + name + ".png").toStdU16String()) : nullptr;
    if (!picture)
        Util::Log::Write(Util::Log::Failure, u"QVFlash", u"there is no picture \"%s\"",
                         name.simplified().toStdU16String());
    return picture;
}

QImage Blank(QSize pixels)
{
    QImage image(pixels, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    return image;
}

QImage DrawPicture(const QVMovieArt& art, QSize pixels)
{
    const auto picture = LoadNamed(art.picture);
    QImage image = picture ? picture->Draw(pixels) : QImage();
    if (art.colour && !image.isNull())
    {
        QPainter painter(&image);
        painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
        painter.fillRect(image.rect(), QColor::fromRgba(*art.colour));
    }
    return image;
}

QImage DrawHead(const QVMovieArt& art, QSize pixels)
{
    auto head = Picture::Load(FindCachedOrShipped(art.file).toStdU16String());
    if (!head && !art.picture.isEmpty())
        head = LoadNamed(art.picture);
    if (!head)
        return {};
    QImage image = Blank(pixels);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(head->At(pixels));
    painter.drawEllipse(image.rect());
    return image;
}

QImage DrawText(const QVMovieArt& art, QSize pixels)
{
    QVTextBlock text;
    text.SetText(art.text.toStdU16String());
    // A long text gets smaller letters, down to seven tenths, before it is cut.
    const double height = pixels.height() * 2.0 / 3;
    QVLook look;
    look.font = QVFont::Named(u"Movie");
    QFont font = look.Font();
    font.setPixelSize(std::max(1, int(height)));
    // Widths do not shrink quite as the letters do.
    const double fitting = 0.96 * pixels.width() / std::max(1, text.Measure(font, 0).cx);
    const double tenths = std::clamp(std::floor(10 * fitting), 7.0, 10.0);
    font.setPixelSize(std::max(1, int(height * tenths / 10)));

    QImage image = Blank(pixels);
    QPainter painter(&image);
    const auto write = [&](int down, std::optional<uint32_t> colour)
    {
        painter.setPen(QColor::fromRgba(colour.value_or(0)));
        text.Draw(painter, font, image.rect().translated(0, down), 0);
    };
    // The text gets a shadow, since anything may lie below.
    write(1 + pixels.height() / 40, QVValues::Colour(u"shade"));
    write(0, art.colour ? art.colour : QVValues::Colour(u"text"));
    return image;
}
} // namespace

QImage QVMovieArt::Draw(double density) const
{
    const QSize pixels = size * density;
    if (pixels.isEmpty())
        return {};
    return (kind == Picture ? DrawPicture : kind == Head ? DrawHead : DrawText)(*this, pixels);
}
