#pragma once

#include "Platform/Com/Event.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRBadgeInfo.h"
#include "VUdod_old/Include/ZR/Kernel_old/ZRPeeragesInfo.h"

#include <string>
#include <vector>

struct IZRUser;

namespace ZRGender
{
inline constexpr uint32_t Unknown = 0;
inline constexpr uint32_t Male = 1;
inline constexpr uint32_t Female = 2;
} // namespace ZRGender

// How much of a profile is fetched. The full one includes the brief one.
enum class ZRUserLevel : uint32_t
{
    Brief = 1,
    Full = 2
};

// A user's badges and wings come in kinds.
enum class ZRPropertyType : uint32_t
{
    General = 0,
    NetLoveDay = 1 // of the love-day ranking
};

// The animation beside a seat; none when the address is empty.
struct WingInfo
{
    std::u16string flashUrl;
    int32_t width = 0;
    int32_t height = 0;
};

// Three values that a caller may leave with a user.
struct ZRUserExtraInfo
{
    uint32_t first = 11;
    uint32_t second = 0;
    std::string text;
};

struct IZRUserEvt final : EventSet<IZRUserEvt>
{
    static constexpr GUID iid = "{7ED72752-A732-4A4A-B51C-A44D84149EA4}"_guid;

    Event<IZRUser*> OnUserInfoChanged{"OnUserInfoChanged (user)"};
};

// What is known about a user: an event source of IZRUserEvt. IZRUserMgr has one object for each uid, so users
// can be compared by identity.
//
// A getter gives the value that is held, at first an empty one. If that is missing or old, the getter also
// asks the server, and OnUserInfoChanged announces the news.
struct IZRUser : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{3D13A48B-7776-4784-AA4C-084267A2E348}"_guid;

    virtual uint64_t GetUid() = 0;
    // The number that people see.
    virtual uint64_t GetShortId() = 0;

    virtual std::u16string GetNick() = 0;
    virtual uint32_t GetGender() = 0;
    virtual void SetGender(uint32_t gender) = 0;
    virtual uint32_t GetUserType() = 0;
    virtual uint32_t GetLoveAmount() = 0;
    virtual uint32_t GetPopularity() = 0;
    virtual uint32_t GetGiftAmount() = 0;
    // The key of the head picture.
    virtual std::u16string GetHeadUrl() = 0;
    virtual std::u16string GetDeclarationHeIs() = 0;
    virtual std::u16string GetDeclarationWant() = 0;
    virtual std::u16string GetDeclarationTogether() = 0;
    virtual uint32_t GetBirthYear() = 0;
    virtual uint32_t GetBirthMonth() = 0;
    virtual uint32_t GetBirthDay() = 0;
    // In whole years; 0 without a birth year.
    virtual uint32_t GetAge() = 0;
    virtual std::u16string GetAddrCountry() = 0;
    virtual std::u16string GetAddrProvince() = 0;
    virtual std::u16string GetAddrCity() = 0;
    virtual uint32_t GetHeight() = 0;
    virtual uint32_t GetWeight() = 0;
    virtual uint32_t GetBloodType() = 0;
    virtual std::u16string GetHometownCountry() = 0;
    virtual std::u16string GetHometownProvince() = 0;
    virtual std::u16string GetHometownCity() = 0;
    // The keys of the photos, the newest first.
    virtual std::vector<std::u16string> GetPhotoList() = 0;
    // The profile has a picture, all three declarations, a birthday, height, weight and a home country.
    virtual bool IsProfileComplete() = 0;

    // Fields that the server names by number only.
    virtual std::u16string GetProp25() = 0;
    virtual std::u16string GetProp26() = 0;
    virtual uint64_t GetProp28() = 0;
    virtual uint32_t GetProp36() = 0;
    virtual void SetProp36(uint32_t value) = 0;
    virtual uint32_t GetProp37() = 0;
    virtual void SetProp37(uint32_t value) = 0;

    virtual ZRPeeragesInfo GetPeeragesInfo() = 0;
    virtual void SetPeeragesInfo(const ZRPeeragesInfo& peerage) = 0;
    virtual std::vector<ComPtr<IZRUserBadgeInfo>> GetBadgeList(ZRPropertyType type) = 0;
    // For a guest seat and for the host seat. A wing lasts for some seconds; 0 takes it off.
    virtual WingInfo GetVipWing() = 0;
    virtual void SetVipWing(const WingInfo& wing, uint32_t seconds) = 0;
    virtual WingInfo GetHostWing() = 0;
    virtual void SetHostWing(const WingInfo& wing, uint32_t seconds) = 0;

    // The signed-in user has liked this one.
    virtual bool IsLiked() = 0;
    // False when nothing was sent; nobody likes himself. A success is announced like any other change.
    virtual bool Like() = 0;

    // Values that others keep with the user: the animation of a lover pair, the flag of a waiting-list entry.
    virtual uint32_t GetSwfId() = 0;
    virtual void SetSwfId(uint32_t id) = 0;
    virtual uint32_t GetWaitingFlag() = 0;
    virtual void SetWaitingFlag(uint32_t flag) = 0;
    virtual ZRUserExtraInfo GetExtraInfo() = 0;
    virtual void SetExtraInfo(const ZRUserExtraInfo& info) = 0;

    // The version of what the server sent last when asked for a level, and of the last whole profile that
    // came unasked; 0 for nothing.
    virtual uint32_t GetSeq(ZRUserLevel level) = 0;
    virtual uint32_t GetDataSeq() = 0;
    // Asks for news now, however fresh the profile is.
    virtual void ForceUpdate(ZRUserLevel level) = 0;
};
