#pragma once

#include "Platform/Graphics/Texture.h"

// A picture to draw on. The last holder frees it.
struct Canvas;
using CanvasPtr = std::shared_ptr<Canvas>;

// Null when that size cannot be made. The size is in pixels …
CanvasPtr CreateCanvas(int32_t width, int32_t height);
// … or in units, and then so is everything that is drawn on it.
CanvasPtr CreateScaledCanvas(int32_t width, int32_t height);

void SetCanvasFilter(const CanvasPtr& canvas, uint32_t filter);
// Writing to these pixels ignores the clip.
TexturePixels GetCanvasPixels(const CanvasPtr& canvas);

// Puts the colour (0xAARRGGBB) in place of what is there.
void FillCanvas(const CanvasPtr& canvas, RECT rect, uint32_t colour);

// BlendRect and BlendEllipse mix the colour into what is there, by its alpha.
void BlendRect(const CanvasPtr& canvas, RECT rect, uint32_t colour, int32_t radius = 0);
void BlendEllipse(const CanvasPtr& canvas, RECT rect, uint32_t colour);

// Each colour becomes its opposite.
void InvertCanvas(const CanvasPtr& canvas, RECT rect);

struct Pen
{
    uint32_t colour = 0xFF000000;
    int32_t width = 1;
    bool isDotted = false;
};

// Level and upright lines are sharp; their last point is left out, as the far edges of a rectangle are.
void DrawLine(const CanvasPtr& canvas, POINT from, POINT to, const Pen& pen);
// DrawOutline and DrawEllipse stay inside the rectangle, however wide the pen.
void DrawOutline(const CanvasPtr& canvas, RECT rect, const Pen& pen, int32_t radius = 0);
void DrawEllipse(const CanvasPtr& canvas, RECT rect, const Pen& pen);
// The middle of the pen runs along the circle. Angles are degrees, clockwise from three o'clock.
void DrawCircle(const CanvasPtr& canvas, POINT centre, int32_t radius, const Pen& pen);
void DrawArc(const CanvasPtr& canvas, POINT centre, int32_t radius, double start, double sweep,
             const Pen& pen);

// While the clip lives, nothing changes outside the rectangle, nor outside the clips that were there before
// it.
class CanvasClip
{
public:
    CanvasClip(CanvasPtr canvas, RECT rect);
    ~CanvasClip();
    CanvasClip(const CanvasClip&) = delete;
    CanvasClip& operator=(const CanvasClip&) = delete;

private:
    const CanvasPtr m_canvas;
};

// Stretches a picture into the rectangle, over what is there. A missing picture draws nothing.
void DrawImage(const CanvasPtr& canvas, const TexturePtr& texture, RECT rect);
void DrawImage(const CanvasPtr& canvas, const CanvasPtr& source, RECT rect);
// The same with a part of the picture, in the units of GetTextureSize.
void DrawImagePart(const CanvasPtr& canvas, const TexturePtr& texture, RECT part, RECT rect);
// As a frame: what lies within the edges (left, top, right, bottom; in units) is stretched, the sides only
// along their length, and the corners keep their size.
void DrawNineGrid(const CanvasPtr& canvas, const TexturePtr& texture, RECT rect, RECT edges);

// A copy of what is drawn.
TexturePtr CanvasToTexture(const CanvasPtr& canvas);
