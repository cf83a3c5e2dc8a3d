#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Include/IZRAction.h"
#include "ZRMain_old/App/Include/IZRDatingStage.h"

struct IZRDatingProcess;
struct IZRRoom;

struct IZRDatingProcessEvt final : EventSet<IZRDatingProcessEvt>
{
    static constexpr GUID iid = "{C16ED5EE-C79A-4CA8-AE82-85FA306271FC}"_guid;

    // Comes after the old stage has stopped and before the new one starts.
    Event<IZRDatingProcess*, ZRDatingStage, IZRDatingStage*> OnDatingStageChange{
        "OnDatingStageChange (src, datingStageNo, datingStage)"};
    // The signed-in user's seat among the guests, and the one before; null for none.
    Event<IZRSeat*, IZRSeat*> OnSelfVipSeatChange{"OnSelfVipSeatChange (myVipSeat, myOldVipSeat)"};
    // Null for an empty seat.
    Event<IZRDatingProcess*, IZRUser*> OnHostChanged{"OnHostChanged (src, newUser)"};
};

// The course of a room's date: an event source of IZRDatingProcessEvt.
struct IZRDatingProcess : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{A0A4A57A-6812-400C-9A22-74D9C68AD698}"_guid;
    // The class that the seats' plugin creates once for each room window.
    static constexpr GUID clsid = "{ED0009B7-771A-4814-BE7E-C8F83A461D69}"_guid;

    // Called once. False for a room without seats.
    virtual bool SetRoom(IZRRoom* room) = 0;

    // The stage that runs now. Query it for IZRStageSelfIntro and the others to learn which one it is.
    virtual ComPtr<IZRDatingStage> GetDatingStage() = 0;
    // Whether the signed-in user's role in the room allows to lead a date.
    virtual bool CheckHostRole() = 0;
    // A new object for each call; null when the role does not allow its actions.
    virtual ComPtr<IZRHostAction> GetHostAction() = 0;
    virtual ComPtr<IZRVipAction> GetVipAction() = 0;
    virtual ComPtr<IZRSeat> GetSelfVipSeat() = 0;
};
