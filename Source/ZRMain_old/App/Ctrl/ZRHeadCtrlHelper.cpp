#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

#include "Platform/Graphics/Canvas.h"
#include "Platform/Gui/Dpi.h"
#include "VUdod/Base/Util/Image.h"
#include "VUdod/Base/Util/ImageUrl.h"

using namespace ZRUtil::Image;

namespace
{
constexpr char16_t usualFrame[] = u"platformres:App/head_frame.svg";
constexpr char16_t maleRing[] = u"platformres:app\\Head\\male_circle.png";
constexpr char16_t femaleRing[] = u"platformres:app\\Head\\female_circle.png";
} // namespace

std::u16string_view GetDefaultHead(uint32_t gender)
{
    return gender == ZRGender::Male ? u"platformres:App/male_default.svg"
                                    : u"platformres:App/female_default.svg";
}

void ZRHeadCtrlHelperBase::SetHead(uint32_t gender, std::u16string_view headKey, int32_t size, bool withFrame)
{
    Look look{.element = GetElement(),
              .room = m_room.value_or(GetElement() ? GetElement()->GetSize() : SIZE()),
              .size = ZRUtil::Kernel::SnapHeadSize(size),
              .shape = GetDefaultHead(gender),
              .frame = m_ownFrame.empty() && withFrame ? usualFrame : m_ownFrame};
    const int32_t pixels = Util::QV::DPI::ScaleX(look.size);
    const std::u16string url =
        ZRUtil::Kernel::MakeHeadImageUrl(headKey, ZRUtil::Kernel::SnapHeadSize(pixels));
    if (look == m_look && url == GetImageUrl())
        return FetchIfMissing();
    m_look = std::move(look);
    SetImageUrl(url, m_look.shape);
}

void ZRHeadCtrlHelperBase::SetRingedHead(uint32_t gender, std::u16string_view headKey, int32_t size)
{
    SetHeadFrame(gender == ZRGender::Male ? maleRing : femaleRing);
    SetHead(gender, headKey, size, true);
}

TexturePtr ZRHeadCtrlHelperBase::Compose(const TexturePtr& picture)
{
    const int32_t size = m_look.size;
    const TexturePtr head = ResizeTexture(picture, size, size);
    ClipTextureAlpha(head, ResizeTexture(LoadTexture(m_look.shape), size, size));

    const SIZE room = m_room.value_or(GetElement()->GetSize());
    const CanvasPtr canvas = CreateScaledCanvas(room.cx, room.cy);
    SetCanvasFilter(canvas, OwnAlpha);
    const int32_t left = (room.cx - size) / 2;
    const int32_t top = (room.cy - size) / 2;
    DrawImage(canvas, head, {left, top, left + size, top + size});
    if (!m_look.frame.empty())
        DrawImage(canvas, LoadTexture(m_look.frame), {0, 0, room.cx, room.cy});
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
