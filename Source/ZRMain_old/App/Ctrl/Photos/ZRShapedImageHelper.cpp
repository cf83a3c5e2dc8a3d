#include "ZRMain_old/App/Ctrl/Photos/ZRShapedImageHelper.h"

#include "Platform/Graphics/Canvas.h"
#include "VUdod/Base/Util/Image.h"

#include <algorithm>

TexturePtr ZRShapedImageHelper::Compose(const TexturePtr& picture)
{
    const SIZE room = GetElement()->GetSize();
    const SIZE size = GetTextureSize(picture);
    const CanvasPtr canvas = CreateScaledCanvas(room.cx, room.cy);
    const TexturePtr shape = ZRUtil::Image::LoadTexture(m_shape);
    if (!canvas || !shape)
        return picture;

    const int32_t width = std::max(room.cx, MulDiv(size.cx, room.cy, size.cy));
    const int32_t height = std::max(room.cy, MulDiv(size.cy, room.cx, size.cx));
    const POINT corner{(room.cx - width) / 2, (room.cy - height) / 2};
    SetCanvasFilter(canvas, OwnAlpha);
    DrawImage(canvas, picture, {corner.x, corner.y, corner.x + width, corner.y + height});

    const TexturePtr cut = ResizeTexture(CanvasToTexture(canvas), room.cx, room.cy);
    ZRUtil::Image::ClipTextureAlpha(cut, ResizeTexture(shape, room.cx, room.cy));
    return cut;
}
