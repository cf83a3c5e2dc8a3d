#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/TinyImage.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Rects.h"
#include "Platform/Graphics/PictureFile.h"

bool CTinyImage::LoadImage(std::u16string_view path, SIZE size, bool dropAlpha, const TexturePtr& overlay)
{
    const PictureFile file = PictureFile::Load(path);
    if (file.frames.empty())
    {
        Util::Log::Write(Util::Log::Information, u"TinyImage",
                         FS::IsFileExist(path) ? u"Decode image: %s fail.\n" : u"Open image %s fail.", path);
        return false;
    }
    const TexturePtr& picture = file.frames.front().picture;
    const RECT all = RectAt({}, size.cx > 0 && size.cy > 0 ? size : GetTextureSize(picture));
    const CanvasPtr canvas = CreateScaledCanvas(all.right, all.bottom);
    SetCanvasFilter(canvas, OwnAlpha);
    FillCanvas(canvas, all, ToArgb(dropAlpha && m_background == noColour ? 0 : m_background));
    DrawImage(canvas, picture, all);
    DrawImage(canvas, overlay, all);
    m_picture = CanvasToTexture(canvas);
    return bool(m_picture);
}
