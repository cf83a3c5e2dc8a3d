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

// Puts the colour (0xAARRGGBB) in place of what is there.
void FillCanvas(const CanvasPtr& canvas, RECT rect, uint32_t colour);

// Stretches a picture into the rectangle, over what is there. Missing ones draw nothing.
void DrawImage(const CanvasPtr& canvas, const TexturePtr& texture, RECT rect);
void DrawImage(const CanvasPtr& canvas, const CanvasPtr& source, RECT rect);

// A copy of what is drawn.
TexturePtr CanvasToTexture(const CanvasPtr& canvas);
