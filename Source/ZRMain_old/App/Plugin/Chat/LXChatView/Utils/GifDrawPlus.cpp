#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/GifDrawPlus.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Text.h"

bool CGifDrawPlus::LoadImage(std::u16string_view path)
{
    m_file = PictureFile::Load(path);
    m_frame = 0;
    m_size = GetTextureSize(Frame(0));
    if (m_file.frames.empty())
        Util::Log::Write(Util::Log::Information, u"CGifDrawPlus", u"%s",
                         FS::IsFileExist(path) ? u"Image is NULL or FrameCount less than ZERO."
                                               : u"CreateFile failed.");
    return !m_file.frames.empty();
}

void CGifDrawPlus::SetColorKey(COLORREF colour)
{
    for (const PictureFile::Frame& frame : m_file.frames)
        SetTextureFilter(frame.picture,
                         OwnAlpha | (colour == noColour ? 0 : ColourKey | (ToArgb(colour) & 0xFFFFFF)));
}

TexturePtr CGifDrawPlus::Frame(size_t frame) const
{
    return m_file.frames.empty() ? nullptr : m_file.frames[frame % m_file.frames.size()].picture;
}

int32_t CGifDrawPlus::GetFrameDelay(size_t frame) const
{
    constexpr int32_t shortest = 100;
    return std::max(shortest, frame < m_file.frames.size() ? m_file.frames[frame].milliseconds : 0);
}

size_t CGifDrawPlus::NextFrame() { return m_frame = m_frame + 1 < GetFrameCount() ? m_frame + 1 : 0; }

void CGifDrawPlus::DrawFrame(size_t frame, const CanvasPtr& canvas, const RECT& rect) const
{
    DrawImage(canvas, Frame(frame), rect);
}

void CGifDrawPlus::DrawNineGrid(const CanvasPtr& canvas, const RECT& rect, const RECT& borders) const
{
    ::DrawNineGrid(canvas, Frame(m_frame), rect, borders);
}

bool CGifDrawPlus::SaveAs(std::u16string_view path) const
{
    using enum CxImage::Format;
    constexpr std::pair<std::u16string_view, CxImage::Format> endings[] = {
        {u".jpg", Jpeg}, {u".jpeg", Jpeg}, {u".gif", Gif}, {u".bmp", Bmp}, {u".png", Png}};
    const std::u16string name = Util::Text::ToLower(path);
    for (const auto& [ending, format] : endings)
        if (name.ends_with(ending))
            return SaveAs(path, format);
    return false;
}

bool CGifDrawPlus::SaveAs(std::u16string_view path, CxImage::Format format) const
{
    constexpr int32_t best = 100;
    if (format == CxImage::Format::Gif)
        return IsGif() && FS::WriteFile(path, m_file.gif);
    return GetFrameCount() && GetBitmap().Save(path, format, format == CxImage::Format::Jpeg ? best : -1);
}
