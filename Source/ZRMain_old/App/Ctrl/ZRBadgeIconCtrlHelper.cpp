#include "ZRMain_old/App/Ctrl/ZRBadgeIconCtrlHelper.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"

void ZRBadgeIconCtrlHelper::SetBadge(IZRUserBadgeInfo* badge, int32_t size)
{
    const auto users = Util::Core::GetService<IZRUserMgr>();
    m_badge = users ? users->GetBadgeInfoById(badge->GetBadgeId(), badge->GetLevel()) : nullptr;
    m_size = size;
    SetImageUrl(m_badge ? ZRUtil::Kernel::MakeBadgeImageUrl(m_badge->GetPic(), size) : u"");
}

bool ZRBadgeIconCtrlHelper::ShowFile(const std::u16string& file)
{
    if (!NetImageCtrlHelper::ShowFile(file))
        return false;
    m_badge->SetIconPath(uint32_t(m_size), file);
    return true;
}
