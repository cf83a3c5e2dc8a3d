#pragma once

#include "Platform/Graphics/Canvas.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Colour.h"

#include <string_view>

// A still picture that is made ready once, to be stretched or drawn as a frame. Its size is in units.
class CTinyImage
{
public:
    // What lies under the pictures that are loaded from now on.
    void SetBackground(COLORREF colour) { m_background = colour; }
    // Without a size it keeps the file's. The overlay comes on top, at the same size.
    bool LoadImage(std::u16string_view path, SIZE size = {}, bool dropAlpha = false,
                   const TexturePtr& overlay = nullptr);
    void Free() { m_picture = nullptr; }

    int32_t GetWidth() const { return GetTextureSize(m_picture).cx; }
    int32_t GetHeight() const { return GetTextureSize(m_picture).cy; }
    void Draw(const CanvasPtr& canvas, const RECT& rect) const { DrawImage(canvas, m_picture, rect); }
    void DrawNineGrid(const CanvasPtr& canvas, const RECT& rect, const RECT& borders) const
    {
        ::DrawNineGrid(canvas, m_picture, rect, borders);
    }

private:
    TexturePtr m_picture;
    COLORREF m_background = noColour;
};
