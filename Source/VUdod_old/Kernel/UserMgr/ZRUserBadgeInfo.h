#pragma once

#include "Platform/Core/Timer.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRBadgeInfo.h"
#include "VUdod_old/Protocol/types.pb.h"

class ZRUserBadgeInfo : public ComClass<IZRUserBadgeInfo>
{
public:
    static constexpr GUID clsid = "{340FB98A-8FDC-4374-A098-0F2F52ECC69D}"_guid;

    void Load(uint64_t uid, const mavu::love::UserBadgeInfo& badge);

    uint64_t GetUid() override { return m_uid; }
    uint32_t GetBadgeId() override { return m_badge.badge_id(); }
    uint32_t GetLevel() override { return m_badge.badge_level(); }
    std::u16string GetText() override;
    std::u16string GetBadgePic() override;
    uint32_t GetNextLevelNeed() override { return m_badge.score_to_next(); }
    uint32_t GetExpireSeconds() override;
    std::u16string GetTip(bool withNextLevel) override;

private:
    // What the badge is for everybody who wears it; null while that is unknown.
    ComPtr<IZRBadgeInfo> Definition();
    void TakeOff();

    uint64_t m_uid = 0;
    mavu::love::UserBadgeInfo m_badge;
    CKZTimerCallbackPtr m_lifetime{[this](uint32_t) { TakeOff(); }};
};
