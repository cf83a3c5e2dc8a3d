#pragma once

#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/PictureFile.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Colour.h"

// A picture file, still or animated, and the frame that is shown now. Sizes are the file's own.
class CGifDrawPlus
{
public:
    // After a failure it holds no picture.
    bool LoadImage(std::u16string_view path);
    // Frees the detail that cannot be seen when the picture is shown at that size.
    void Shrink(SIZE pixels) { m_file.Shrink(pixels); }
    void SetColorKey(COLORREF colour);

    SIZE GetSize() const { return m_size; }
    bool IsGif() const { return !m_file.gif.empty(); }
    size_t GetFrameCount() const { return m_file.frames.size(); }
    // In milliseconds, and at least 100.
    int32_t GetFrameDelay(size_t frame) const;
    int32_t GetFrameDelay() const { return GetFrameDelay(m_frame); }
    // Moves on to the next frame, after the last one to the first. Returns its index.
    size_t NextFrame();

    // Draws the current frame, stretched to the rectangle.
    void Draw(const CanvasPtr& canvas, const RECT& rect) const { DrawFrame(m_frame, canvas, rect); }
    void DrawFrame(size_t frame, const CanvasPtr& canvas, const RECT& rect) const;
    void DrawNineGrid(const CanvasPtr& canvas, const RECT& rect, const RECT& borders) const;

    // The first frame; empty without one.
    CxImage GetBitmap() const { return m_file.ToImage(); }
    // The ending of the file's name decides the format. Only a GIF can be saved as a GIF.
    bool SaveAs(std::u16string_view path) const;
    bool SaveAs(std::u16string_view path, CxImage::Format format) const;

private:
    TexturePtr Frame(size_t frame) const;

    PictureFile m_file;
    SIZE m_size;
    size_t m_frame = 0;
};
