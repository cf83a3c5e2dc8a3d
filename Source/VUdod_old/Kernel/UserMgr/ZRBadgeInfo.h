#pragma once

#include "Platform/Com/ComClass.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRBadgeInfo.h"
#include "VUdod_old/Protocol/types.pb.h"

#include <map>

class ZRBadgeInfo : public ComClass<IZRBadgeInfo>
{
public:
    static constexpr GUID clsid = "{E3D4F4F9-A482-4045-B7E8-3488D081B69A}"_guid;

    void Load(const mavu::love::BadgeItem& badge) { m_badge = badge; }

    uint32_t GetId() override { return m_badge.badge_id(); }
    uint32_t GetLevel() override { return m_badge.badge_level(); }
    std::u16string GetName() override;
    std::u16string GetPic() override;
    std::u16string GetUnit() override;

    std::u16string GetIconPath(uint32_t size) override;
    void SetIconPath(uint32_t size, std::u16string_view path) override;
    void LoadIcon(uint32_t size) override;

private:
    mavu::love::BadgeItem m_badge;
    struct Icon
    {
        std::u16string path;
        bool isLoading = false;
        CachedHttpDownload download{[this](const std::u16string& file)
                                    {
                                        path = file;
                                        isLoading = false;
                                    }};
    };

    std::map<uint32_t, Icon> m_icons; // by size
};
