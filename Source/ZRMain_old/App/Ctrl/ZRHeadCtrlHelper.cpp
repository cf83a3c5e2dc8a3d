#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/IQVImageObject.h"
#include "Platform/Gui/Dpi.h"
#include "VUdod/Base/Util/Image.h"
#include "VUdod/Base/Util/ImageUrl.h"

namespace
{
constexpr char16_t usualFrame[] = u"platformres:App/head_frame.svg";

TexturePtr LoadPicture(std::u16string_view path)
{
    const auto picture = Make<IQVImageObject>();
    picture->Load(path);
    return picture->GetTexture();
}
} // namespace

void ZRHeadCtrlHelperBase::SetHead(uint32_t gender, std::u16string_view headKey, int32_t size, bool withFrame)
{
    m_size = ZRUtil::Kernel::SnapHeadSize(size);
    m_hasFrame = withFrame;
    m_shape = gender == ZRGender::Male ? u"platformres:App/male_default.svg"
                                       : u"platformres:App/female_default.svg";
    const int32_t pixels = Util::QV::DPI::ScaleX(m_size);
    SetImageUrl(ZRUtil::Kernel::MakeHeadImageUrl(headKey, ZRUtil::Kernel::SnapHeadSize(pixels)), m_shape);
}

TexturePtr ZRHeadCtrlHelperBase::Compose(const TexturePtr& picture)
{
    const TexturePtr head = ResizeTexture(picture, m_size, m_size);
    ZRUtil::Image::ClipTextureAlpha(head, ResizeTexture(LoadPicture(m_shape), m_size, m_size));

    const SIZE room = m_room.value_or(GetElement()->GetSize());
    const CanvasPtr canvas = CreateScaledCanvas(room.cx, room.cy);
    SetCanvasFilter(canvas, OwnAlpha);
    const int32_t left = (room.cx - m_size) / 2;
    const int32_t top = (room.cy - m_size) / 2;
    DrawImage(canvas, head, {left, top, left + m_size, top + m_size});
    if (!m_ownFrame.empty() || m_hasFrame)
        DrawImage(canvas, LoadPicture(m_ownFrame.empty() ? usualFrame : m_ownFrame),
                  {0, 0, room.cx, room.cy});
    return CanvasToTexture(canvas);
}

ZRHeadCtrlHelper::ZRHeadCtrlHelper()
{
    m_user->OnUserInfoChanged = [this](IZRUser* user) { ShowUser(user); };
}

void ZRHeadCtrlHelper::SetUser(IZRUser* user, int32_t size, bool withFrame)
{
    m_userSize = size;
    m_hasUserFrame = withFrame;
    m_user.SetEvtSrc(user, true);
    ShowUser(user);
}

void ZRHeadCtrlHelper::ShowUser(IZRUser* user)
{
    if (user)
        SetHead(user->GetGender(), user->GetHeadUrl(), m_userSize, m_hasUserFrame);
}
