#pragma once

#include "Platform/Com/Event.h"

#include <string>
#include <vector>

struct IAudioLogic;
struct IZRCamera;
struct IZRSeat;
struct IZRUser;

// The rows of seats.
enum class ZRSeatType : uint32_t
{
    Male = 1,
    Female = 2,
    Host = 3 // one seat, number 0
};

// A user whose gifts have helped the guests of one side to their hats.
struct IZRHatContribInfo : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{6B8A1E30-274F-40B7-88BB-1D19AB3322B7}"_guid;

    virtual uint64_t GetUid() = 0;
    virtual uint64_t GetContribution() = 0;
    // The key of the giver's head picture.
    virtual std::u16string GetName() = 0;
    virtual uint32_t GetGender() = 0;
};

// The greatest giver comes first.
using ZRHatContribInfos = std::vector<ComPtr<IZRHatContribInfo>>;

struct IZRSeatEvt final : EventSet<IZRSeatEvt>
{
    static constexpr GUID iid = "{F75281CB-CBE2-4462-B06C-9D56C67AE1CF}"_guid;

    // Somebody else sits here now, or nobody. The seat's other getters give what belongs to the new user.
    Event<IZRSeat*, IZRUser*> OnUserChange{"OnUserChange (src, user)"};
    Event<IZRSeat*, uint64_t> OnLoverChange{"OnLoverChange (src, loverUserId)"};
    // Also fired when only the hats have changed.
    Event<IZRSeat*, uint32_t, const ZRHatContribInfos&> OnDatingLevelChange{
        "OnDatingLevelChange (src, datingLevel, hatInfos)"};
    // True while the hat of this seat is shown. The leading hats of the two sides take turns.
    Event<bool> OnFourLevelHatShow{"OnFourLevelHatShow (show)"};
};

// A seat of the room, and the user who sits there: an event source of IZRSeatEvt. Seats live as long as the
// dating list.
struct IZRSeat : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{084C6993-8BA4-4F2A-9FCC-326EBDE67A11}"_guid;

    virtual ZRSeatType GetSeatType() = 0;
    // The seat's number, which people see.
    virtual uint32_t GetId() = 0;
    // A name that a caller may give it, for logs.
    virtual std::u16string GetName() = 0;
    virtual void SetName(std::u16string_view name) = 0;
    // Name and number, for logs.
    virtual std::u16string ToString() = 0;

    // Null for an empty seat.
    virtual ComPtr<IZRUser> GetUser() = 0;
    // The user's sound and picture; null if the host program has none.
    virtual ComPtr<IAudioLogic> GetAudioLogic() = 0;
    virtual ComPtr<IZRCamera> GetCamera() = 0;
    // The user may be heard.
    virtual bool GetAudioAuth() = 0;
    // Whom the user has chosen; 0 for nobody.
    virtual uint64_t GetLoverUserId() = 0;
    // Which of its two animations a pair with this user gets.
    virtual uint32_t GetSwfId() = 0;
    // 100 × level + small level; 0 for none.
    virtual uint32_t GetDatingLevel() = 0;
    virtual ZRHatContribInfos GetHatContribInfos() = 0;
};
