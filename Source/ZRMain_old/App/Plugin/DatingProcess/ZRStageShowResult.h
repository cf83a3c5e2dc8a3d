#pragma once

#include "ZRMain_old/App/Plugin/DatingProcess/ZRDatingStageImpl.h"

#include <map>

// Follows who chose whom: for everybody when the result is shown, and for the host from the choosing on.
class ZRStageShowResult : public ZRDatingStageImpl<IZRStageShowResult, IZRStageShowResultEvt>
{
public:
    static constexpr GUID clsid = "{88601760-2606-477C-AF09-A583453A7C3C}"_guid;

    explicit ZRStageShowResult(IZRDatingList* datingList = nullptr, int32_t previousStageNo = -1)
        : ZRDatingStageImpl(datingList, previousStageNo)
    {
    }

    HRESULT Start() override;
    void Stop() override;
    std::pair<ComPtr<IZRSeat>, bool> GetLoverSeat(IZRSeat* seat) override;

private:
    void OnChoice(IZRSeat* seat, IZRSeat* chosen) override;
    ComPtr<IZRSeat> ChosenBy(IZRSeat* seat) const;
    static bool IsPair(IZRSeat* chooser, IZRSeat* chosen);

    struct Choice
    {
        ComPtr<IZRSeat> seat;
        ComPtr<IZRSeat> chosen;
    };
    std::map<SeatKey, Choice> m_choices;
};
