#pragma once

#include "ZRMain_old/App/Plugin/DatingProcess/ZRDatingStageImpl.h"

#include <map>

// Follows who has chosen, for everybody but the host.
class ZRStageChooseLover : public ZRDatingStageImpl<IZRStageChooseLover, IZRStageChooseLoverEvt>
{
public:
    static constexpr GUID clsid = "{AFDB355E-DEDD-4068-A727-1E0D4AE42098}"_guid;

    explicit ZRStageChooseLover(IZRDatingList* datingList = nullptr, int32_t previousStageNo = -1)
        : ZRDatingStageImpl(datingList, previousStageNo)
    {
    }

    void Stop() override;
    std::vector<ComPtr<IZRSeat>> GetChooserSeats() override;
    bool HasChoice(IZRSeat* seat) override;
    ComPtr<IZRSeat> GetSelfChoice() override;

    // The signed-in user has left the guests.
    void OnSelfLeft(IZRSeat* oldSeat);

private:
    void OnChoice(IZRSeat* seat, IZRSeat* chosen) override;
    ComPtr<IZRSeat> ChosenBy(IZRSeat* seat);

    struct Choice
    {
        ComPtr<IZRSeat> seat;
        ComPtr<IZRSeat> chosen;
    };
    std::map<SeatKey, Choice> m_choices;
};
