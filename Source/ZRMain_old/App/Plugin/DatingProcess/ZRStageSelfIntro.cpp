#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageSelfIntro.h"

void ZRStageSelfIntro::Stop()
{
    m_audioEvents.clear();
    Fire(&IZRStageSelfIntroEvt::OnSelfIntroVipChange, ZRSelfIntroState::Nobody, nullptr, nullptr);
    ZRDatingStageImpl::Stop();
}

ZRSelfIntroState ZRStageSelfIntro::GetSelfIntroState()
{
    const auto speaking = GetSpeakingSeats();
    switch (speaking.size())
    {
    case 0: return ZRSelfIntroState::Nobody;
    case 1: return ZRSelfIntroState::One;
    case 2: break;
    default: return ZRSelfIntroState::Many;
    }
    const bool isSameRow = speaking[0]->GetSeatType() == speaking[1]->GetSeatType();
    return isSameRow ? ZRSelfIntroState::SameRowPair : ZRSelfIntroState::Pair;
}

std::vector<ComPtr<IZRSeat>> ZRStageSelfIntro::GetSpeakingSeats()
{
    std::vector<ComPtr<IZRSeat>> speaking;
    for (uint32_t i = 0; m_datingList && i < m_datingList->GetVipSeatCount(); ++i)
    {
        const auto seat = m_datingList->GetVipSeat(i);
        const auto audio = seat ? seat->GetAudioLogic() : nullptr;
        if (audio && audio->IsMultiTypeStateOn(AudioState::VoiceOpen))
            speaking.push_back(seat);
    }
    return speaking;
}

void ZRStageSelfIntro::OnUserChange(IZRSeat* seat)
{
    auto& events = m_audioEvents[KeyOf(seat)];
    events->OnMultiTypeStateChange = [this](IAudioLogic*, uint32_t type, int32_t, int32_t)
    {
        if (type == AudioState::VoiceOpen)
            UpdateSelfIntroVip();
    };
    events.SetEvtSrc(seat->GetAudioLogic(), true);
    UpdateSelfIntroVip();
}

void ZRStageSelfIntro::UpdateSelfIntroVip()
{
    const ZRSelfIntroState state = GetSelfIntroState();
    auto speaking = GetSpeakingSeats();
    if (state == ZRSelfIntroState::Many)
        speaking.clear();
    speaking.resize(2);
    Fire(&IZRStageSelfIntroEvt::OnSelfIntroVipChange, state, speaking[0].Get(), speaking[1].Get());
}
