#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageSelfIntro.h"

#include "VUdod/Base/Util/Kernel.h"

void ZRStageSelfIntro::Stop()
{
    m_audioEvents.clear();
    m_speaking.clear();
    UpdateSelfIntroVip();
    ZRDatingStageImpl::Stop();
}

ZRSelfIntroState ZRStageSelfIntro::GetSelfIntroState()
{
    switch (m_speaking.size())
    {
    case 0: return ZRSelfIntroState::Nobody;
    case 1: return ZRSelfIntroState::One;
    case 2: break;
    default: return ZRSelfIntroState::Many;
    }
    const bool isSameRow =
        m_speaking.begin()->second->GetSeatType() == m_speaking.rbegin()->second->GetSeatType();
    return isSameRow ? ZRSelfIntroState::SameRowPair : ZRSelfIntroState::Pair;
}

std::vector<ComPtr<IZRSeat>> ZRStageSelfIntro::GetSpeakingSeats()
{
    std::vector<ComPtr<IZRSeat>> seats;
    for (const auto& [key, seat] : m_speaking)
        seats.push_back(seat);
    return seats;
}

void ZRStageSelfIntro::OnUserChange(IZRSeat* seat)
{
    if (seat->GetId() == 0)
        return;
    const auto audio = seat->GetAudioLogic();
    auto& events = m_audioEvents[KeyOf(seat)];
    events->OnMultiTypeStateChange = [this](IAudioLogic* source, uint32_t type, int32_t, int32_t)
    {
        if (type == AudioState::VoiceOpen)
            OnVoiceChange(source);
    };
    events.SetEvtSrc(audio, true);
    if (audio)
        return OnVoiceChange(audio);
    m_speaking.erase(KeyOf(seat));
    UpdateSelfIntroVip();
}

void ZRStageSelfIntro::OnVoiceChange(IAudioLogic* audio)
{
    const auto user = Query<IUserAudioLogic>(audio);
    const uint64_t uid = user ? user->GetUid() : 0;
    if (uid == 0)
        return;
    if (const auto seat = ZRUtil::Kernel::FindSeatByUid(m_datingList, uid))
    {
        if (audio->IsMultiTypeStateOn(AudioState::VoiceOpen))
            m_speaking[KeyOf(seat)] = seat;
        else
            m_speaking.erase(KeyOf(seat));
    }
    UpdateSelfIntroVip();
}

void ZRStageSelfIntro::UpdateSelfIntroVip()
{
    const auto seats = m_speaking.size() <= 2 ? GetSpeakingSeats() : std::vector<ComPtr<IZRSeat>>();
    Fire(&IZRStageSelfIntroEvt::OnSelfIntroVipChange, GetSelfIntroState(),
         seats.empty() ? nullptr : seats.front().Get(), seats.size() < 2 ? nullptr : seats.back().Get());
}
