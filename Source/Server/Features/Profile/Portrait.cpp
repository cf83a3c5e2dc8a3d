#include "Server/Features/Profile/Portrait.h"

#include <QPainter>
#include <QPainterPath>

#include <random>

namespace
{
// Everything is drawn on a field of 100 by 100.
class Drawing
{
public:
    Drawing(std::string_view key, int size) : m_image(size, size, QImage::Format_ARGB32_Premultiplied)
    {
        m_image.fill(Qt::transparent);
        painter.begin(&m_image);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.scale(size / 100.0, size / 100.0);
        std::seed_seq seed(key.begin(), key.end());
        m_dice.seed(seed);
    }

    size_t Roll(size_t count) { return m_dice() % count; }
    template <class List>
    const auto& Pick(const List& list)
    {
        return list[Roll(std::size(list))];
    }
    double Between(double low, double high) { return low + (high - low) * double(m_dice() % 1000) / 1000; }

    void Fill(const QPainterPath& path, const QBrush& brush) { painter.fillPath(path, brush); }
    void Oval(double x, double y, double width, double height, const QBrush& brush)
    {
        painter.setBrush(brush);
        painter.drawEllipse(QPointF(x, y), width / 2, height / 2);
    }
    void Sky(const QColor& top, const QColor& bottom)
    {
        QLinearGradient sky(0, 0, 0, 100);
        sky.setColorAt(0, top);
        sky.setColorAt(1, bottom);
        painter.fillRect(QRectF(0, 0, 100, 100), sky);
    }
    void Line(const QPainterPath& path, const QColor& color, double width)
    {
        painter.setBrush(Qt::NoBrush);
        painter.strokePath(path, QPen(color, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    }

    QImage Finish()
    {
        painter.end();
        return m_image;
    }

    QPainter painter;

private:
    QImage m_image;
    std::mt19937 m_dice;
};

QPainterPath Curve(QPointF from, QPointF control, QPointF to)
{
    QPainterPath path(from);
    path.quadTo(control, to);
    return path;
}

const QColor skins[] = {0xffe0c8, 0xfbd3b4, 0xf5c7a2, 0xe8b48c, 0xfde6d3};
const QColor hairs[] = {0x2b2320, 0x3b2a22, 0x1f2230, 0x5a3a28, 0x7a4a2c, 0x33302e};
const QColor clothes[] = {0x4f7cac, 0xc8553d, 0x588b8b, 0xf2c14e, 0x8d6a9f,
                          0xf28482, 0x2f4858, 0xf7ede2, 0x84a59d};

struct Backdrop
{
    QColor top, bottom;
};
const Backdrop backdrops[] = {{0xdfe9f7, 0xa9c3e6}, {0xfbe3e0, 0xf0b3ac}, {0xfdeed2, 0xf3cb95},
                              {0xe6f2e8, 0xabd0b5}, {0xeee6f8, 0xc2aee2}, {0xdff3f3, 0x9dcfd1},
                              {0xfce4ef, 0xeeb0cd}, {0xeceff3, 0xb4c0cf}};

void DrawClothes(Drawing& drawing, const QColor& skin, bool isWoman)
{
    const QColor color = drawing.Pick(clothes);
    QPainterPath shoulders(QPointF(8, 101));
    shoulders.cubicTo(10, 82, 28, 78, 42, 75);
    shoulders.lineTo(58, 75);
    shoulders.cubicTo(72, 78, 90, 82, 92, 101);
    drawing.Fill(shoulders, color);
    // The neck and its shade
    QPainterPath neck;
    neck.addRoundedRect(QRectF(42, 60, 16, 22), 7, 7);
    drawing.Fill(neck, skin.darker(112));
    if (isWoman || drawing.Roll(2))
        drawing.Oval(50, 78, isWoman ? 26 : 20, 12, skin.darker(106));
    else
        for (const int side : {-1, 1})
        {
            QPainterPath collar(QPointF(50, 86));
            collar.lineTo(50 + side * 10, 73);
            collar.lineTo(50 + side * 17, 80);
            drawing.Fill(collar, color.lighter(125));
        }
}

void DrawFace(Drawing& drawing, const QColor& skin, const QColor& hair, bool isWoman)
{
    const double width = isWoman ? 38 : 41;
    for (const int side : {-1, 1})
        drawing.Oval(50 + side * width / 2, 49, 8, 11, skin.darker(105));
    QPainterPath head;
    head.moveTo(50 - width / 2, 42);
    head.cubicTo(50 - width / 2, 62, isWoman ? 41 : 39, 70, 50, 71);
    head.cubicTo(isWoman ? 59 : 61, 70, 50 + width / 2, 62, 50 + width / 2, 42);
    head.cubicTo(50 + width / 2, 18, 50 - width / 2, 18, 50 - width / 2, 42);
    drawing.Fill(head, skin);

    const QColor ink(0x33, 0x28, 0x26);
    const bool smilesWithEyes = drawing.Roll(4) == 0;
    const double eyeSize = drawing.Between(4.2, 5.4);
    for (const int side : {-1, 1})
    {
        const double x = 50 + side * 9.0;
        if (smilesWithEyes)
            drawing.Line(Curve({x - 3, 49}, {x, 45.5}, {x + 3, 49}), ink, 1.5);
        else
        {
            drawing.Oval(x, 48, eyeSize, eyeSize * 1.15, ink);
            drawing.Oval(x + 0.9, 47, 1.5, 1.5, Qt::white);
            if (isWoman)
                drawing.Line(Curve({x - 3, 46.8}, {x, 44.2}, {x + side * 3.8, 45.4}), ink, 1);
        }
        drawing.Line(Curve({x - 4, 41.5}, {x, 39.4}, {x + 4, 41.5}), hair.darker(110), isWoman ? 1.1 : 1.8);
        drawing.Oval(x + side * 3.5, 55.5, 7, 4, QColor(240, 110, 110, isWoman ? 80 : 40));
    }
    drawing.Line(Curve({49, 54}, {50.5, 56}, {51.8, 54.4}), skin.darker(135), 1);
    if (drawing.Roll(3) == 0)
    {
        QPainterPath smile(QPointF(44, 60));
        smile.quadTo(50, 62, 56, 60);
        smile.quadTo(50, 69, 44, 60);
        drawing.Fill(smile, QColor(0xb8, 0x3b, 0x42));
    }
    else
        drawing.Line(Curve({44.5, 60.5}, {50, 65}, {55.5, 60.5}),
                     isWoman ? QColor(0xc8, 0x4b, 0x54) : QColor(0x9a, 0x4a, 0x42), 1.7);

    if (drawing.Roll(isWoman ? 6 : 4) == 0)
    {
        QPainterPath glasses;
        glasses.addEllipse(QPointF(41, 48.5), 6.4, 5.8);
        glasses.addEllipse(QPointF(59, 48.5), 6.4, 5.8);
        glasses.moveTo(47.4, 48);
        glasses.lineTo(52.6, 48);
        drawing.Line(glasses, QColor(0x3a, 0x3f, 0x4a), 1.2);
    }
}

// The hair behind the head
void DrawLongHair(Drawing& drawing, const QColor& hair, size_t cut)
{
    const double length = cut == 0 ? 92 : cut == 1 ? 74 : 60;
    QPainterPath back(QPointF(26, 44));
    back.cubicTo(24, 10, 76, 10, 74, 44);
    back.cubicTo(76, 60, 78, length - 8, 72, length);
    back.quadTo(50, length - 12, 28, length);
    back.cubicTo(22, length - 8, 24, 60, 26, 44);
    drawing.Fill(back, hair.darker(115));
    if (cut == 2)
        drawing.Oval(50, 14, 19, 17, hair);
}

void DrawFringe(Drawing& drawing, const QColor& hair, bool isWoman)
{
    QPainterPath top(QPointF(28, 47));
    top.cubicTo(22, 8, 78, 8, 72, 47);
    switch (drawing.Roll(3))
    {
    case 0: // parted at the side
        top.cubicTo(70, 38, 66, 34, 61, 28);
        top.cubicTo(52, 36, 38, 36, 32, 38);
        break;
    case 1: // straight
        top.cubicTo(70, 42, 69, 38, 67, 35);
        top.quadTo(50, isWoman ? 39 : 33, 33, 35);
        break;
    default: // parted in the middle
        top.cubicTo(70, 38, 62, 34, 50, 25);
        top.cubicTo(38, 34, 30, 38, 30, 42);
    }
    top.quadTo(29, 44, 28, 47);
    drawing.Fill(top, hair);
    drawing.Line(Curve({38, 21}, {48, 16.5}, {58, 19}), hair.lighter(150), 1.3);
}
} // namespace

QImage Server::DrawPortrait(std::string_view key, int size)
{
    Drawing drawing(key, size);
    const bool isWoman = key.starts_with('w');
    const Backdrop& backdrop = drawing.Pick(backdrops);
    drawing.Sky(backdrop.top, backdrop.bottom);
    const QColor skin = drawing.Pick(skins);
    const QColor hair = drawing.Pick(hairs);
    if (isWoman)
        DrawLongHair(drawing, hair, drawing.Roll(3));
    DrawClothes(drawing, skin, isWoman);
    DrawFace(drawing, skin, hair, isWoman);
    DrawFringe(drawing, hair, isWoman);
    return drawing.Finish();
}

QImage Server::DrawPhoto(std::string_view key, int size)
{
    Drawing drawing(key, size);
    const Backdrop& backdrop = drawing.Pick(backdrops);
    drawing.Sky(backdrop.bottom, backdrop.top);
    drawing.Oval(drawing.Between(20, 80), drawing.Between(18, 40), 16, 16, QColor(255, 250, 225));
    const int hill = 90 + int(drawing.Roll(180));
    for (int row = 0; row < 4; ++row)
    {
        const double y = 45 + row * 13;
        QPainterPath ridge(QPointF(0, 101));
        ridge.lineTo(0, y + drawing.Between(-6, 8));
        ridge.cubicTo(30, y + drawing.Between(-18, 10), 65, y + drawing.Between(-12, 16), 100, y);
        ridge.lineTo(100, 101);
        drawing.Fill(ridge, QColor::fromHsv(hill, 55 + row * 25, 195 - row * 32));
    }
    return drawing.Finish();
}

QImage Server::DrawBadge(std::string_view key, int size)
{
    Drawing drawing(key, size);
    const QColor metals[] = {0xc98b5a, 0xb9c3cf, 0xf3c243};
    const QColor metal = metals[std::clamp(key.empty() ? 0 : key.back() - '1', 0, 2)];
    const QColor ribbons[] = {0x4f7cac, 0xd1495b, 0x4a9d6f, 0x8e5fc7, 0x2f3e8f, 0xe0709f, 0xe08a3c};
    const QColor ribbon = ribbons[std::clamp(key.empty() ? 0 : key.front() - '1', 0, 6)];
    for (const int side : {-1, 1})
    {
        QPainterPath tail(QPointF(50, 45));
        tail.lineTo(50 + side * 34, 88);
        tail.lineTo(50 + side * 18, 86);
        tail.lineTo(50 + side * 10, 98);
        drawing.Fill(tail, ribbon);
    }
    drawing.Oval(50, 42, 76, 76, metal.darker(125));
    drawing.Oval(50, 42, 66, 66, metal);
    QPainterPath star;
    for (int point = 0; point < 10; ++point)
    {
        const double angle = (point * 36 - 90) * 3.14159265 / 180;
        const QPointF corner(50 + (point % 2 ? 11 : 26) * std::cos(angle),
                             42 + (point % 2 ? 11 : 26) * std::sin(angle));
        point ? star.lineTo(corner) : star.moveTo(corner);
    }
    drawing.Fill(star, Qt::white);
    return drawing.Finish();
}
