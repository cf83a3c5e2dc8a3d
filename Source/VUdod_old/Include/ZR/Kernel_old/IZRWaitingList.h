#pragma once

#include "Platform/Com/Event.h"

#include <vector>

struct IZRUser;
namespace mavu::love
{
class WaitingInfo;
}

enum class ZRWaitingType : uint32_t
{
    Male = 1,
    Female = 2,
    Both = 3 // men first
};

struct IZRWaitingListEvt final : EventSet<IZRWaitingListEvt>
{
    static constexpr GUID iid = "{DFF3A66F-2C47-4098-AB56-69B7A7B1C436}"_guid;

    // True after a change and once the lists are known, false when a request for them has failed.
    Event<bool> OnWaitingList{"OnWaitingList (bSucc)"};
};

// The users who wait for a seat, in their order: an event source of IZRWaitingListEvt.
struct IZRWaitingList : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{915EC6D5-632A-4E40-AF4D-9149571E41FF}"_guid;

    // Asks the server for both lists; E_FAIL while both are on their way.
    virtual HRESULT RequestWaitingList() = 0;
    // False until the lists have come for the first time. Until then they are empty.
    virtual bool IsKnown() = 0;
    virtual std::vector<ComPtr<IZRUser>> GetUsers(ZRWaitingType type) = 0;
    virtual uint32_t GetCount(ZRWaitingType type) = 0;
};

// Another interface of the waiting list, for code that receives news of the lists, such as in the reply to an
// action.
struct IZRWaitingListModify : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{B9CF3113-108F-49B2-9BC2-42C71259CC33}"_guid;

    // Each list changes only when its news is newer than what is held.
    virtual void ApplyWaitingInfo(const mavu::love::WaitingInfo& info) = 0;
    // Fires OnWaitingList, so that everybody reads the lists again.
    virtual void NotifyWaitingListChanged() = 0;
};
