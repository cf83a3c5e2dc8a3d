#pragma once

#include "Platform/Core/Clock.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "VUdod_old/Protocol/types.pb.h"

class ZRBadgeSimpleInfo : public ComClass<IZRBadgeSimpleInfo>
{
public:
    static constexpr GUID clsid = "{F5B0998E-4AE4-4F40-A2B1-DEF7358E1566}"_guid;

    ZRBadgeSimpleInfo() = default;
    explicit ZRBadgeSimpleInfo(const mavu::love::UserBadgeInfo& badge)
        : m_badgeId(badge.badge_id()),
          m_level(badge.badge_level()),
          m_score(badge.badge_score())
    {
        if (badge.has_survival_time())
            m_validUntil = Clock::Now64() + badge.survival_time() * uint64_t(1000);
    }

    uint32_t GetBadgeId() override { return m_badgeId; }
    uint32_t GetLevel() override { return m_level; }
    uint32_t GetScore() override { return m_score; }
    bool IsValid() override { return Clock::Now64() < m_validUntil; }

private:
    uint32_t m_badgeId = 0;
    uint32_t m_level = 0;
    uint32_t m_score = 0;
    uint64_t m_validUntil = UINT64_MAX;
};
