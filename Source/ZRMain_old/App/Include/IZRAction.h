#pragma once

#include "Platform/Com/Event.h"

#include <string_view>

struct IZRSeat;

// What a user does in a date: each call sends one request. S_OK promises one result, to the caller's
// callback, which may be null, and then to the sinks of the action; E_FAIL means that nothing was sent. By
// the time the result comes, seats and waiting lists show it.
struct IZRAction : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{F4DC8A86-AB9B-43E4-BA06-2C01D61FEEA2}"_guid;
};

struct IZRActionEvt final : EventSet<IZRActionEvt>
{
    static constexpr GUID iid = "{6AA4E0B8-5B65-4673-9E42-9CD274F30DE1}"_guid;

    // The id is the action's own: ids of hosts' and guests' actions are told apart by the source. 0 is a
    // success; the text is the server's, often empty.
    Event<IZRAction*, int32_t, uint32_t, std::u16string_view> OnActionResult{
        "OnActionResult (src, actionId, errorCode, errorMsg)"};
};

// For those who may lead a date.
struct IZRHostAction : IZRAction
{
    using Base = IZRAction;
    static constexpr GUID iid = "{A353C25C-CA6F-4F22-81FB-AD34678061F0}"_guid;

    enum Id : int32_t
    {
        JoinHostId = 0,
        QuitHostId = 1,
        AddVipId = 2,
        RemoveVipId = 3,
        CloseVoiceId = 6,
        OpenVoiceId = 7,
        NextDatingStageId = 8
    };

    // The host's seat: taken, left, or cleared of another host.
    virtual HRESULT JoinHost(uint64_t uid, IZRActionEvt* callback) = 0;
    virtual HRESULT QuitHost(uint64_t uid, IZRActionEvt* callback) = 0;
    // From the waiting list onto a guest's seat, and off it.
    virtual HRESULT AddVip(uint64_t uid, IZRActionEvt* callback) = 0;
    virtual HRESULT RemoveVip(uint64_t uid, IZRActionEvt* callback) = 0;
    virtual HRESULT OpenVoice(IZRSeat* seat, IZRActionEvt* callback) = 0;
    virtual HRESULT CloseVoice(IZRSeat* seat, IZRActionEvt* callback) = 0;
    virtual HRESULT CloseVoiceByUid(uint64_t uid, IZRActionEvt* callback) = 0;
    // After the result comes the self-introduction again.
    virtual HRESULT NextDatingStage(IZRActionEvt* callback) = 0;
};

// For everybody.
struct IZRVipAction : IZRAction
{
    using Base = IZRAction;
    static constexpr GUID iid = "{972E2E53-55A2-4C88-8B15-36179C24D16E}"_guid;

    enum Id : int32_t
    {
        JoinWaitingId = 0,
        QuitWaitingId = 1,
        RemoveWaitingId = 2,
        QuitVipId = 3,
        ChooseLoverId = 4
    };

    virtual HRESULT JoinWaiting(IZRActionEvt* callback) = 0;
    virtual HRESULT QuitWaiting(IZRActionEvt* callback) = 0;
    // Takes another user off the waiting list.
    virtual HRESULT RemoveWaiting(uint64_t uid, IZRActionEvt* callback) = 0;
    virtual HRESULT QuitVip(IZRActionEvt* callback) = 0;
    virtual HRESULT ChooseLover(uint64_t uid, IZRActionEvt* callback) = 0;
};
