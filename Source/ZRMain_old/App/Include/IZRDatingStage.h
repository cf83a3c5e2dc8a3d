#pragma once

#include "Platform/Com/Event.h"

#include <utility>
#include <vector>

struct IZRSeat;

// What one stage of a date adds to the seats: an event source of its own events while it runs. When a stage
// starts, its events first announce everything that is so already.
struct IZRDatingStage : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{29510698-2851-4302-861E-327ED6EB8CB5}"_guid;

    virtual HRESULT Start() = 0;
    virtual void Stop() = 0;
    // The number of the stage before this one; −1 for the first.
    virtual int32_t GetStageNo() = 0;
};

struct IZRStageUnstarted : IZRDatingStage
{
    using Base = IZRDatingStage;
    static constexpr GUID iid = "{99CEC64A-A64E-4926-B897-98B77C6A084F}"_guid;
};

// How many guests may speak, and how they sit.
enum class ZRSelfIntroState : int32_t
{
    Nobody = 0,
    One = 1,
    Pair = 2,        // a man and a woman
    SameRowPair = 3, // two of one row
    Many = 4
};

struct IZRStageSelfIntroEvt final : EventSet<IZRStageSelfIntroEvt>
{
    static constexpr GUID iid = "{1CE29AAE-C4A1-4BBD-BEF6-44B7F02C4E8A}"_guid;

    // The speaking seats, as far as there are one or two.
    Event<ZRSelfIntroState, IZRSeat*, IZRSeat*> OnSelfIntroVipChange{
        "OnSelfIntroVipChange (state, first, second)"};
};

// The guests introduce themselves.
struct IZRStageSelfIntro : IZRDatingStage
{
    using Base = IZRDatingStage;
    static constexpr GUID iid = "{AE445190-5FBE-4854-8684-1C3A685C4458}"_guid;

    virtual ZRSelfIntroState GetSelfIntroState() = 0;
    // Men first, each row by number.
    virtual std::vector<ComPtr<IZRSeat>> GetSpeakingSeats() = 0;
};

struct IZRStageChooseLoverEvt final : EventSet<IZRStageChooseLoverEvt>
{
    static constexpr GUID iid = "{12DFDD45-0893-455A-8C9C-40B2BC5329FA}"_guid;

    // Somebody has chosen, or not any more.
    Event<IZRSeat*, bool> OnLoverChoiceChange{"OnLoverChoiceChange (vip, hasChoice)"};
    // The signed-in user's choice, and the one before; null for nobody.
    Event<IZRSeat*, IZRSeat*> OnSelfChoiceChange{"OnSelfChoiceChange (myLove, oldLove)"};
};

// The guests choose. Everybody sees who has chosen, and only the own choice.
struct IZRStageChooseLover : IZRDatingStage
{
    using Base = IZRDatingStage;
    static constexpr GUID iid = "{1013C635-9502-4708-A12D-99306C26D79C}"_guid;

    virtual std::vector<ComPtr<IZRSeat>> GetChooserSeats() = 0;
    virtual bool HasChoice(IZRSeat* seat) = 0;
    virtual ComPtr<IZRSeat> GetSelfChoice() = 0;
};

struct IZRStageShowResultEvt final : EventSet<IZRStageShowResultEvt>
{
    static constexpr GUID iid = "{2D764C9E-8080-411C-8464-C7ED5C971420}"_guid;

    // Null for a choice that is gone. Two who chose each other are a pair.
    Event<IZRSeat*, IZRSeat*, bool> OnLoverChoiceChange{
        "OnLoverChoiceChange (chooserVip, newChosenVip, isPair)"};
    Event<> OnResultInited{"OnResultInited ()"};
};

// Everybody sees who chose whom.
struct IZRStageShowResult : IZRDatingStage
{
    using Base = IZRDatingStage;
    static constexpr GUID iid = "{8117AD18-DAED-4080-8FA0-D6709D696686}"_guid;

    // The chosen seat, null without a choice; and whether the two are a pair.
    virtual std::pair<ComPtr<IZRSeat>, bool> GetLoverSeat(IZRSeat* seat) = 0;
};
