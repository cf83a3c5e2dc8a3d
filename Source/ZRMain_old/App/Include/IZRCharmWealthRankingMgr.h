#pragma once

#include "Platform/Com/Event.h"

#include <optional>
#include <span>
#include <string>

struct IZRCharmWealthRankingMgr;

enum class ZRRankingType : uint32_t
{
    Wealth = 1, // what people have given
    Charm = 2   // what they have been given
};

// A user's entry in a ranking.
struct ZRCharmWealthRankingInfo
{
    uint64_t uid = 0;
    std::u16string name;
    std::u16string avatar; // the key of the head's picture
    uint32_t gender = 0;
    uint32_t value = 0;
    ZRRankingType type = {};
    uint32_t rank = 0;  // from 1
    uint32_t level = 0; // the hat's level

    bool operator==(const ZRCharmWealthRankingInfo&) const = default;
};

// The highest value first. The span shows the manager's own list: read it at once, and do not keep it.
using ZRRankingList = std::span<const ZRCharmWealthRankingInfo>;

struct ZRHatUserInfo
{
    uint32_t level;
    uint32_t gender;

    bool operator==(const ZRHatUserInfo&) const = default;
};

struct IZRCharmWealthRankingMgrEvt final : EventSet<IZRCharmWealthRankingMgrEvt>
{
    static constexpr GUID iid = "{B312B3EA-0CBF-4AC2-9D9E-A6594F497CB6}"_guid;

    // A list or a hat may have changed. The type is always 0.
    Event<IZRCharmWealthRankingMgr*, uint32_t> OnCharmWealthRankingDownLoadCallBack{
        "OnCharmWealthRankingDownLoadCallBack (src, type)"};
};

// The two rankings of the current date, and the user who wears the hat in each row: a service, and an event
// source of IZRCharmWealthRankingMgrEvt.
struct IZRCharmWealthRankingMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{95C41006-39B8-41A0-B588-A5013E3595ED}"_guid;

    virtual void SetRoomID(uint64_t roomId) = 0;
    // The server's pushes keep the lists current from then on.
    virtual void RequestCharmWealthRankings() = 0;
    virtual ZRRankingList GetCharmRankingList() = 0;
    virtual ZRRankingList GetWealthRankingList() = 0;

    // Reports a guest's hat level in the row of that gender; level 0 and gender 0 if the guest has left. True
    // if the guest wears the row's hat now.
    virtual bool SetHatUser(uint64_t uid, uint32_t level, uint32_t gender) = 0;
    virtual std::optional<ZRHatUserInfo> GetHatUserInfo(uint64_t uid) = 0;

    // Fires no event, and drops an answer that is under way. The users with hats stay.
    virtual void ClearRankingLists() = 0;
};
