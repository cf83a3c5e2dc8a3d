#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageChooseLover.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"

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

void ZRStageChooseLover::OnLoverChange(IZRSeat* seat, uint64_t loverUid)
{
    const auto chosen = ZRUtil::Kernel::FindSeatByUid(m_datingList, loverUid);
    const auto before = ChosenBy(seat);
    const bool hadChoice = HasChoice(seat);
    if (chosen)
        m_choices[KeyOf(seat)] = {seat, loverUid};
    else
        m_choices.erase(KeyOf(seat));

    const auto self = ZRUtil::Kernel::FindSeatByUid(m_datingList, ZRUtil::Core::GetSelfUid());
    if (seat == self && chosen != before)
        Fire(&IZRStageChooseLoverEvt::OnSelfChoiceChange, chosen, before);
    if (hadChoice != bool(chosen))
        Fire(&IZRStageChooseLoverEvt::OnLoverChoiceChange, seat, bool(chosen));
}

// Where the one sits whom the seat's user has chosen.
ComPtr<IZRSeat> ZRStageChooseLover::ChosenBy(IZRSeat* seat)
{
    const auto choice = seat ? m_choices.find(KeyOf(seat)) : m_choices.end();
    return choice == m_choices.end() ? nullptr
                                     : ZRUtil::Kernel::FindSeatByUid(m_datingList, choice->second.loverUid);
}
