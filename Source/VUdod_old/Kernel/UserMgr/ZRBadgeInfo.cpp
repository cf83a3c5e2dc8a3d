#include "VUdod_old/Kernel/UserMgr/ZRBadgeInfo.h"

#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/ImageUrl.h"

std::u16string ZRBadgeInfo::GetName() { return Util::Convert::WSFromUtf8(m_badge.badge_name()); }
std::u16string ZRBadgeInfo::GetPic() { return Util::Convert::WSFromUtf8(m_badge.badge_pic()); }
std::u16string ZRBadgeInfo::GetUnit() { return Util::Convert::WSFromUtf8(m_badge.badge_unit()); }

std::u16string ZRBadgeInfo::GetIconPath(uint32_t size)
{
    LoadIcon(size);
    return m_icons[size].path;
}

void ZRBadgeInfo::SetIconPath(uint32_t size, std::u16string_view path) { m_icons[size].path = path; }

void ZRBadgeInfo::LoadIcon(uint32_t size)
{
    Icon& icon = m_icons[size];
    if (!icon.path.empty() || icon.isLoading || m_badge.badge_pic().empty())
        return;
    icon.isLoading = true;
    if (!icon.download.Download(ZRUtil::Kernel::MakeBadgeImageUrl(GetPic(), int32_t(size))))
        icon.isLoading = false;
}
