#pragma once

#include "Platform/Com/Unknown.h"

#include <string>

// A badge at one of its levels: what is the same for all who wear it.
struct IZRBadgeInfo : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{097F0BCA-2C9B-4070-943D-EE0C14732B93}"_guid;

    virtual uint32_t GetId() = 0;
    virtual uint32_t GetLevel() = 0;
    virtual std::u16string GetName() = 0;
    // The key from which the addresses of the icons are made.
    virtual std::u16string GetPic() = 0;
    // What the next level is counted in.
    virtual std::u16string GetUnit() = 0;

    // The icon's file; the size is in pixels. While it is missing the answer is empty and the icon is
    // fetched: ask again later.
    virtual std::u16string GetIconPath(uint32_t size) = 0;
    virtual void SetIconPath(uint32_t size, std::u16string_view path) = 0;
    virtual void LoadIcon(uint32_t size) = 0;
};

// A badge that one user wears, perhaps for a limited time: then it leaves the user's lists by itself.
struct IZRUserBadgeInfo : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{49EE5E23-D6C1-4E56-9497-C94A2BC2CE94}"_guid;

    static constexpr uint32_t Unlimited = UINT32_MAX;

    virtual uint64_t GetUid() = 0;
    virtual uint32_t GetBadgeId() = 0;
    virtual uint32_t GetLevel() = 0;
    // The wearer's own text, often empty.
    virtual std::u16string GetText() = 0;
    // The picture key of the badge; empty while the badge is unknown.
    virtual std::u16string GetBadgePic() = 0;
    // How much is missing to the next level; 0 for no hint.
    virtual uint32_t GetNextLevelNeed() = 0;
    // The seconds that the badge was given for.
    virtual uint32_t GetExpireSeconds() = 0;
    // What to say about the badge; the wearer is also told what is missing to the next level.
    virtual std::u16string GetTip(bool withNextLevel) = 0;
};
