#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageChooseLover.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

void ZRStageChooseLover::Stop()
{
    for (const auto& [key, choice] : std::exchange(m_choices, {}))
        Fire(&IZRStageChooseLoverEvt::OnLoverChoiceChange, choice.seat, false);
    ZRDatingStageImpl::Stop();
}

std::vector<ComPtr<IZRSeat>> ZRStageChooseLover::GetChooserSeats()
{
    std::vector<ComPtr<IZRSeat>> seats;
    for (const auto& [key, choice] : m_choices)
        seats.push_back(choice.seat);
    return seats;
}

bool ZRStageChooseLover::HasChoice(IZRSeat* seat) { return seat && m_choices.contains(KeyOf(seat)); }

ComPtr<IZRSeat> ZRStageChooseLover::GetSelfChoice()
{
    return ChosenBy(ZRUtil::Kernel::FindSeatByUid(m_datingList, ZRUtil::Core::GetSelfUid()));
}

void ZRStageChooseLover::OnSelfLeft(IZRSeat* oldSeat)
{
    Fire(&IZRStageChooseLoverEvt::OnSelfChoiceChange, nullptr, ChosenBy(oldSeat));
}

void ZRStageChooseLover::OnChoice(IZRSeat* seat, IZRSeat* chosen)
{
    const auto before = ChosenBy(seat);
    if (chosen == before)
        return;
    if (chosen)
        m_choices[KeyOf(seat)] = {seat, chosen};
    else
        m_choices.erase(KeyOf(seat));

    if (ZRUtil::Kernel::IsSelfUser(seat->GetUser()))
        Fire(&IZRStageChooseLoverEvt::OnSelfChoiceChange, chosen, before);
    if (!before || !chosen)
        Fire(&IZRStageChooseLoverEvt::OnLoverChoiceChange, seat, chosen != nullptr);
}

ComPtr<IZRSeat> ZRStageChooseLover::ChosenBy(IZRSeat* seat)
{
    const auto choice = seat ? m_choices.find(KeyOf(seat)) : m_choices.end();
    return choice == m_choices.end() ? nullptr : choice->second.chosen;
}
