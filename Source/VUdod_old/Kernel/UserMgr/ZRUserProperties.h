#pragma once

#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Kernel/UserMgr/ZRBadgeInfo.h"

#include <map>

// Badges and wings: which there are, and who wears them.
class ZRUserProperties
{
public:
    // Called when the server has told of new badges.
    using OnNewBadges = std::function<void()>;

    ZRUserProperties(IZRUserMgr& users, OnNewBadges onNewBadges)
        : m_users(users),
          m_onNewBadges(std::move(onNewBadges))
    {
    }

    void GetPropertyList();
    ComPtr<IZRBadgeInfo> GetBadgeInfoById(uint32_t id, uint32_t level);
    bool GetUserProperties(uint64_t uid, ZRPropertyType type);
    void ApplyUserProperties(const mavu::love::UserPropertyList& properties);

private:
    // The wing that everybody wears on one kind of seat.
    struct Wing
    {
        std::string_view key;
        void (IZRUser::*putOn)(const WingInfo& wing, uint32_t seconds);
        WingInfo info;
        CachedHttpDownload animation{[](const std::u16string&) {}}; // only to have it on disk
    };

    void OnPropertyList(const mavu::love::GetPropertyRsp& response);
    void OnUserProperties(const ZRReply& reply, const mavu::love::BatchGetUserPropertyRsp& response,
                          ZRPropertyType type);
    void TakeWings(const mavu::love::UserPropertyList& properties);
    void PutOnWings(uint64_t uid);

    IZRUserMgr& m_users;
    const OnNewBadges m_onNewBadges;
    std::map<std::pair<uint32_t, uint32_t>, ComPtr<ZRBadgeInfo>> m_badges; // by id and level
    Wing m_wings[2] = {{"vip_wing", &IZRUser::SetVipWing}, {"host_wing", &IZRUser::SetHostWing}};
    struct Question
    {
        uint64_t askedAt = 0;
        ZRQuestion properties;
    };
    std::map<std::pair<uint64_t, ZRPropertyType>, Question> m_questions; // of the last half a minute
    ZRQuestion m_list;
    // What a user wears. The remaining times in it count from `since`.
    struct Worn
    {
        mavu::love::PropertyList properties;
        uint64_t since = 0;
        ZRNews news;
    };
    std::map<uint64_t, Worn> m_worn; // by uid
};
