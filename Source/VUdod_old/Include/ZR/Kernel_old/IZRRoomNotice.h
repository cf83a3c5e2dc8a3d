#pragma once

#include "Platform/Com/Event.h"

#include <string>

struct IZRRoomNotice;

// Every request that was sent ends with its event. The number is an error code, 0 for a success.
struct IZRRoomNoticeEvt final : EventSet<IZRRoomNoticeEvt>
{
    static constexpr GUID iid = "{83CEA5DA-FE89-47FC-9F1D-7367BD92D666}"_guid;

    // Also fired when somebody publishes a notice.
    Event<IZRRoomNotice*, uint32_t> OnNoticeUpdate{"OnNoticeUpdate (src, nErrorCode)"};
    Event<IZRRoomNotice*, uint32_t> OnSetNoticeCallback{"OnSetNoticeCallback (src, nErrorCode)"};
    Event<IZRRoomNotice*, uint32_t> OnDeleteNoticeCallback{"OnDeleteNoticeCallback (src, nErrorCode)"};
    Event<IZRRoomNotice*, uint32_t> OnSetReadCallback{"OnSetReadCallback (src, nErrorCode)"};
};

// The text that the room's owner has published for everybody: an event source of IZRRoomNoticeEvt. GetNotice
// fetches the text, and pushes keep it current.
struct IZRRoomNotice : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{B04F394F-BD78-4D64-AF86-B7388AB81F7F}"_guid;

    virtual void GetNotice() = 0;
    // False when the request cannot be sent.
    virtual bool SetNotice(std::u16string_view text) = 0;
    virtual bool DeleteNotice() = 0;
    // E_FAIL when there is nothing unread.
    virtual HRESULT SetRead() = 0;

    // 0 and an empty text when there is no notice.
    virtual uint64_t GetNoticeId() = 0;
    virtual std::u16string GetContent() = 0;
    virtual bool IsRead() = 0;
};
