#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageShowResult.h"

#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

HRESULT ZRStageShowResult::Start()
{
    const HRESULT result = ZRDatingStageImpl::Start();
    Fire(&IZRStageShowResultEvt::OnResultInited);
    return result;
}

void ZRStageShowResult::Stop()
{
    for (const auto& [key, choice] : std::exchange(m_choices, {}))
        Fire(&IZRStageShowResultEvt::OnLoverChoiceChange, choice.seat, nullptr, false);
    ZRDatingStageImpl::Stop();
}

std::pair<ComPtr<IZRSeat>, bool> ZRStageShowResult::GetLoverSeat(IZRSeat* seat)
{
    const auto chosen = ChosenBy(seat);
    return {chosen, IsPair(seat, chosen)};
}

void ZRStageShowResult::OnChoice(IZRSeat* seat, IZRSeat* chosen)
{
    const auto before = ChosenBy(seat);
    if (chosen == before)
        return;
    if (!chosen)
    {
        m_choices.erase(KeyOf(seat));
        Fire(&IZRStageShowResultEvt::OnLoverChoiceChange, seat, nullptr, false);
        return;
    }
    m_choices[KeyOf(seat)] = {seat, chosen};
    // Both seats show whether two are a pair. So the other seat is told, too, when a pair ends or begins.
    if (before && ChosenBy(before) == seat)
        Fire(&IZRStageShowResultEvt::OnLoverChoiceChange, before, seat, false);
    if (ChosenBy(chosen) == seat)
        Fire(&IZRStageShowResultEvt::OnLoverChoiceChange, chosen, seat, true);
    Fire(&IZRStageShowResultEvt::OnLoverChoiceChange, seat, chosen, IsPair(seat, chosen));
}

ComPtr<IZRSeat> ZRStageShowResult::ChosenBy(IZRSeat* seat) const
{
    const auto choice = seat ? m_choices.find(KeyOf(seat)) : m_choices.end();
    return choice == m_choices.end() ? nullptr : choice->second.chosen;
}

bool ZRStageShowResult::IsPair(IZRSeat* chooser, IZRSeat* chosen)
{
    const auto user = chooser && chosen ? chooser->GetUser() : nullptr;
    return user && chosen->GetLoverUserId() == user->GetUid();
}
