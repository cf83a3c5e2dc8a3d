#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"

struct IZRDatingList;
namespace mavu::love
{
class EssentialDatingInfo;
}

enum class ZRDatingStage : uint32_t
{
    Unstarted = 0,
    SelfIntro = 1,
    ChooseLover = 2,
    ShowResult = 3,
    Unknown = UINT32_MAX // until the server has said
};

struct IZRDatingListEvt final : EventSet<IZRDatingListEvt>
{
    static constexpr GUID iid = "{C40B8BB0-450F-403E-A99B-8BA768710D52}"_guid;

    Event<IZRDatingList*, ZRDatingStage> OnDatingStageNoChange{"OnDatingStageNoChange (src, datingStageNo)"};
    // Comes after all news of the seats, when the seats have announced their own changes.
    Event<IZRDatingList*> OnDatingListChange{"OnDatingListChange (src)"};
};

// The seats of a room, and the stage of the date: an event source of IZRDatingListEvt. Seats are added when
// the server first names them, and stay.
struct IZRDatingList : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{D8EF200F-A422-4A54-939B-2F0DB9472BBE}"_guid;

    virtual ZRDatingStage GetDatingStageNo() = 0;

    // A position is counted from 0 within its row; past the end there is no seat.
    virtual uint32_t GetSeatCount(ZRSeatType type) = 0;
    virtual ComPtr<IZRSeat> GetSeat(ZRSeatType type, uint32_t position) = 0;
    // The seats of the guests, men first.
    virtual uint32_t GetVipSeatCount() = 0;
    virtual ComPtr<IZRSeat> GetVipSeat(uint32_t position) = 0;
    virtual ComPtr<IZRSeat> GetHostSeat() = 0;
    // Men, women, host.
    virtual std::vector<ComPtr<IZRSeat>> GetAllSeats() = 0;

    // The user sits on a seat, the host's included, and may be heard.
    virtual bool IsUserOnAudioSeat(uint64_t uid) = 0;
    // Of the men's or the women's side.
    virtual ZRHatContribInfos GetHatContribInfos(ZRSeatType side) = 0;
};

// Another interface of the dating list, for code that receives news of the seats, such as in the reply to an
// action.
struct IZRDatingListModify : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{F2C64DEF-F3B7-49B7-93D4-94E7735F9466}"_guid;

    // News that is not newer than what is held changes nothing.
    virtual void ApplyEssentialDatingInfo(const mavu::love::EssentialDatingInfo& info) = 0;
};
