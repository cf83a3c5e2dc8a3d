#pragma once

#include "Platform/Gui/IQVWin.h"

// The regions of the room window. Each feature builds its controls in its own.
enum class ZRRegion : int32_t
{
    MainFrame = 1, // all of the window
    Profile = 2,
    WaitingList = 3,
    WealthList = 4,
    BigScreen = 5,
    VipSeats = 6,
    Gift = 7,
    ChatCtrl = 8,
    AVCtrl = 9,
    NewbieGuide = 10,
    MiddlePanel = 11,
    RightPanel = 12,
    RightTabCtrl = 13,
    AnmContainer = 14,
    VisitorListCtrl = 15
};

// The room window.
struct IZRMainWnd : ComExtension<IZRMainWnd, IQVStandardWin>
{
    static constexpr GUID iid = "{0AF21C26-4E6F-47BA-9CC0-760D735BC2A4}"_guid;

    // Null for a region that the layout lacks.
    virtual ComPtr<IQVFrame> GetRegion(ZRRegion region) = 0;
    virtual void SetRoomTitle(std::u16string_view roomName, uint64_t showNo) = 0;
};
