#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Canvas.h"

#include "Platform/Core/Clock.h"

#include <cmath>
#include <numbers>
#include <random>

namespace
{
constexpr uint32_t alphaBits = 0xFF000000;
}

bool CCanvas::Resize(int32_t width, int32_t height)
{
    if (GetBits().Size() == SIZE{width, height})
        return false;
    RestoreClip();
    m_surface = width > 0 && height > 0 ? CreateCanvas(width, height) : nullptr;
    SetCanvasFilter(m_surface, OwnAlpha);
    FillAll(0xFFFFFF);
    return true;
}

// --- Shapes

void CCanvas::FillRect(const RECT& rect, COLORREF colour)
{
    if (colour != noColour && !rect.IsEmpty())
        FillCanvas(m_surface, rect, ToArgb(colour));
}
void CCanvas::FrameRect(const RECT& rect, COLORREF colour) { DrawOutline(m_surface, rect, {ToArgb(colour)}); }
void CCanvas::DrawFocusRect(const RECT& rect)
{
    DrawOutline(m_surface, rect, {.colour = ToArgb(0x808080), .isDotted = true});
}
void CCanvas::InvertRect(const RECT& rect) { InvertCanvas(m_surface, rect); }

void CCanvas::RoundRect(const RECT& rect, int32_t corner)
{
    const int32_t radius = (corner + 1) / 2;
    BlendRect(m_surface, rect, ToArgb(m_brush), radius);
    DrawOutline(m_surface, rect, {ToArgb(m_pen)}, radius);
}

void CCanvas::Ellipse(const RECT& rect)
{
    BlendEllipse(m_surface, rect, ToArgb(m_brush));
    DrawEllipse(m_surface, rect, {ToArgb(m_pen)});
}

void CCanvas::Line(POINT from, POINT to)
{
    DrawLine(m_surface, from, to, {ToArgb(m_pen)});
    m_lineEnd = to;
}

// --- Text

void CCanvas::DrawText(std::u16string_view text, const RECT& rect, uint32_t format)
{
    const SIZE size = MeasureText(text);
    const auto shift = [=](int32_t spare, uint32_t toMiddle, uint32_t toEnd) {
        return format & toMiddle ? spare / 2 : format & toEnd ? spare : 0;
    };
    const POINT corner{rect.left + shift(rect.Width() - size.cx, Center, Right),
                       rect.top + shift(rect.Height() - size.cy, VCenter, Bottom)};
    const CanvasClip inside(m_surface, rect);
    ::DrawText(m_surface, corner, text, m_font.ToSpec(), ToArgb(m_textColour));
}

SIZE CCanvas::MeasureText(std::u16string_view text) const { return ::MeasureText(text, m_font.ToSpec()); }

// --- Pictures

void CCanvas::DrawBitmap(const TexturePtr& bitmap, POINT corner)
{
    DrawImage(m_surface, bitmap, RectAt(corner, GetTextureSize(bitmap)));
}

void CCanvas::DrawBitmap(const TexturePtr& bitmap, const RECT& rect, bool stretch)
{
    const CanvasClip inside(m_surface, rect);
    DrawImage(m_surface, bitmap, stretch ? rect : RectAt({rect.left, rect.top}, GetTextureSize(bitmap)));
}

void CCanvas::StretchBitmap(const TexturePtr& bitmap, const RECT& rect, const RECT& part)
{
    DrawImagePart(m_surface, bitmap, part, rect);
}
void CCanvas::CopyTo(const CanvasPtr& target, POINT corner) const
{
    DrawImage(target, m_surface, OffsetRect(All(), corner.x, corner.y));
}
void CCanvas::StretchTo(const CanvasPtr& target, const RECT& part, const RECT& rect) const
{
    DrawImagePart(target, CanvasToTexture(m_surface), part, rect);
}

void CCanvas::CopyToBuffer(const TexturePixels& buffer, POINT corner) const
{
    if (corner.x < 0 || corner.y < 0)
        return;
    const TexturePixels own = GetBits();
    const RECT both = IntersectRect(RectAt(corner, own.Size()), RectAt({}, buffer.Size()));
    for (int32_t y = 0; y < both.Height(); ++y)
        std::ranges::transform(own.Row(y).first(both.Width()), &buffer.Row(both.top + y)[both.left],
                               [](uint32_t pixel) { return pixel | alphaBits; });
}

// --- Effects

void CCanvas::GradientFill(const RECT& rect, COLORREF from, COLORREF to, bool vertical)
{
    const int32_t steps = vertical ? rect.Height() : rect.Width();
    const auto after = [=](int32_t step)
    {
        COLORREF colour = 0;
        for (const int shift : {0, 8, 16})
        {
            const int32_t first = uint8_t(from >> shift), last = uint8_t(to >> shift);
            colour |= COLORREF(first + int64_t(last - first) * step / steps) << shift;
        }
        return ToArgb(colour);
    };
    const TexturePixels pixels = GetBits();
    const RECT seen = IntersectRect(rect, All());
    for (int32_t y = seen.top; y < seen.bottom; ++y)
        for (int32_t x = seen.left; x < seen.right; ++x)
            pixels.Row(y)[x] = after(1 + (vertical ? y - rect.top : x - rect.left));
}

void CCanvas::SetAlpha(uint8_t alpha)
{
    const TexturePixels pixels = GetBits();
    for (int32_t y = 0; y < pixels.Size().cy; ++y)
        for (uint32_t& pixel : pixels.Row(y))
        {
            // The colours are multiplied by the alpha.
            const uint32_t old = std::max(1u, pixel >> 24);
            uint32_t changed = uint32_t(alpha) << 24;
            for (const int shift : {0, 8, 16})
                changed |= std::min<uint32_t>(alpha, (pixel >> shift & 0xFF) * alpha / old) << shift;
            pixel = changed;
        }
}

void CCanvas::Noise(int32_t level)
{
    const TexturePixels pixels = GetBits();
    if (!pixels || level < 1)
        return;
    const auto [width, height] = pixels.Size();
    std::mt19937 random(Clock::GetTickCount());
    std::uniform_int_distribution<uint32_t> bright(64, 255);
    for (int32_t left = width * height / (11 - std::min(level, 10)); left > 0; --left)
    {
        uint32_t& pixel = pixels.Row(int32_t(random() % height))[random() % width];
        pixel &= alphaBits;
        for (const int shift : {0, 8, 16})
            pixel |= bright(random) * (pixel >> 24) / 255 << shift;
    }
}

void CCanvas::Wave(bool vertical, double amplitude, double phase)
{
    using std::numbers::pi;
    const TexturePixels pixels = GetBits();
    const TexturePixels before = GetTexturePixels(CanvasToTexture(m_surface));
    const auto [width, height] = pixels.Size();
    const RECT all = All();
    POINT last;
    for (int32_t x = 0; x < width; ++x)
        for (int32_t y = 0; y < height; ++y)
        {
            const double bend =
                amplitude * std::sin((vertical ? 2 * pi * y / height : pi * x / width) + phase);
            const POINT target = vertical ? POINT{int32_t(x + bend), y} : POINT{x, int32_t(y + bend)};
            // Pixels that are bent out of the picture leave a black seam.
            const bool isInside = all.Contains(target);
            last = isInside ? target : last;
            pixels.Row(last.y)[last.x] &= alphaBits | (isInside ? before.Row(y)[x] : 0);
        }
}
