#pragma once

#include "Platform/Core/Rects.h"
#include "Platform/Graphics/TextLine.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Colour.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Font.h"

#include <optional>

// Draws with a current pen, brush and font: on the canvas of a paint message, or on a surface of its own. All
// in pixels. Without a surface nothing happens.
class CCanvas
{
public:
    // Where a text stands in its rectangle; without any, at the top left.
    enum TextFormat : uint32_t
    {
        Center = 1,
        Right = 2,
        VCenter = 4,
        Bottom = 8
    };

    CCanvas() = default;
    explicit CCanvas(CanvasPtr surface) : m_surface(std::move(surface)) {}

    // --- Surface

    // Makes a new surface, white and opaque. False when the surface has that size already, and so keeps its
    // pixels.
    bool Resize(int32_t width, int32_t height);
    void Reset() { Resize(0, 0); }
    int32_t GetWidth() const { return GetBits().Size().cx; }
    int32_t GetHeight() const { return GetBits().Size().cy; }
    const CanvasPtr& GetSurface() const { return m_surface; }
    TexturePixels GetBits() const { return GetCanvasPixels(m_surface); }
    // The rectangle replaces the clip that was set before.
    void SetClip(const RECT& rect) { m_clip.emplace(m_surface, rect); }
    void RestoreClip() { m_clip.reset(); }

    // --- Tools

    void SetPenColor(COLORREF colour) { m_pen = colour; }
    void SetBrushColor(COLORREF colour) { m_brush = colour; }
    void SetTextColor(COLORREF colour) { m_textColour = colour; }
    void NoPen() { m_pen = noColour; }
    void NoBrush() { m_brush = noColour; }
    void SetFont(std::u16string_view name, int32_t size, uint32_t style)
    {
        m_font = {std::u16string(name), size, style};
    }

    // --- Shapes

    void FillAll(COLORREF colour) { FillRect(All(), colour); }
    void FillRect(const RECT& rect, COLORREF colour);
    void FrameAll(COLORREF colour) { FrameRect(All(), colour); }
    void FrameRect(const RECT& rect, COLORREF colour);
    void DrawFocusRect(const RECT& rect);
    void InvertRect(const RECT& rect);
    void Rectangle(const RECT& rect) { RoundRect(rect, 0); }
    // The corner is the size of the circle that rounds it.
    void RoundRect(const RECT& rect, int32_t corner);
    void Ellipse(const RECT& rect);
    void Line(POINT from, POINT to);
    // The line begins where the last one ended.
    void LineTo(POINT to) { Line(m_lineEnd, to); }

    // --- Text, in one line

    void DrawText(std::u16string_view text, const RECT& rect, uint32_t format);
    SIZE MeasureText(std::u16string_view text) const;

    // --- Pictures

    void DrawBitmap(const TexturePtr& bitmap, POINT corner);
    // Unless it is stretched, what does not fit is cut off.
    void DrawBitmap(const TexturePtr& bitmap, const RECT& rect, bool stretch);
    void StretchBitmap(const TexturePtr& bitmap, const RECT& rect, const RECT& part);
    void CopyTo(const CanvasPtr& target, POINT corner) const;
    void StretchTo(const CanvasPtr& target, const RECT& part, const RECT& rect) const;
    // Opaque, and cut at the buffer's edges.
    void CopyToBuffer(const TexturePixels& buffer, POINT corner) const;

    // --- Effects on the pixels, which know no clip

    void GradientFill(const RECT& rect, COLORREF from, COLORREF to, bool vertical);
    void SetAlpha(uint8_t alpha);
    // From 1 to 10: the share of the pixels that get a random colour grows from a tenth to nearly two thirds.
    void Noise(int32_t level);
    // Darkens each pixel by a copy of the picture that a sine wave has bent.
    void Wave(bool vertical, double amplitude, double phase);

private:
    RECT All() const { return RectAt({}, GetBits().Size()); }

    CanvasPtr m_surface;
    std::optional<CanvasClip> m_clip;
    COLORREF m_pen = 0;
    COLORREF m_brush = 0xFFFFFF;
    COLORREF m_textColour = 0;
    TRICHFONT m_font{u"Arial"};
    POINT m_lineEnd;
};
