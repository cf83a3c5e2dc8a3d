#include "ZRMain_old/App/Ctrl/ZRBadgeIconCtrlHelper.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"

void ZRBadgeIconCtrlHelper::SetBadge(IZRUserBadgeInfo* badge, int32_t size)
{
    m_id = badge->GetBadgeId();
    m_level = badge->GetLevel();
    m_size = size;
    SetImageUrl(ZRUtil::Kernel::MakeBadgeImageUrl(badge->GetBadgePic(), size));
}

bool ZRBadgeIconCtrlHelper::ShowFile(const std::u16string& file)
{
    if (!NetImageCtrlHelper::ShowFile(file))
        return false;
    const auto users = Util::Core::GetService<IZRUserMgr>();
    if (const auto badge = users ? users->GetBadgeInfoById(m_id, m_level) : nullptr)
        badge->SetIconPath(m_size, file);
    return true;
}
