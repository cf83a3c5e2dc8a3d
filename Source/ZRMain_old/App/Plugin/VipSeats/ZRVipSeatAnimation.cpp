#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatAnimation.h"

#include "Platform/Core/Format.h"
#include "Platform/Gui/Beat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

#include <algorithm>
#include <cmath>

namespace
{
// Milliseconds. The waves set out one after the other; then all rest.
constexpr float waveTime = 1000;
constexpr float waveDelay = 200;
constexpr uint32_t cycleTime = 1600;
constexpr uint32_t turnTime = 500;

constexpr float turnAngle = 40;
constexpr float strongest = 200; // alpha
constexpr int32_t pastTheHead = 6;
} // namespace

ZRVipSeatAnimation::ZRVipSeatAnimation()
    : m_turn(turnTime, TweenType::ToAndFro, EaseMode::Out, &m_turned),
      m_cycle(cycleTime, TweenType::Line, EaseMode::Out, this)
{
    m_turned.SetAngles(0, turnAngle, 0);
    // The waves may run all evening, so they move at the slower rate.
    m_cycle.SetFrameInterval(QVBeat::endlessFrame);
}

bool ZRVipSeatAnimation::Init(IQVElement* seat)
{
    m_head = seat->FindByName(u"head");
    for (size_t i = 0; i < m_waves.size(); ++i)
        m_waves[i] = seat->FindByName<IQVImage>(Format(u"aniFrame%d", i + 1));
    if (!m_head || std::ranges::find(m_waves, nullptr) != m_waves.end())
        return m_head = nullptr, false;
    m_start = m_waves[0]->GetRect();
    m_growth = (m_head->GetSize().cx - m_start.Width()) / 2 + pastTheHead;
    m_turned.SetElement(m_head);
    return true;
}

void ZRVipSeatAnimation::SetGender(uint32_t gender)
{
    const bool isMan = gender == ZRGender::Male;
    if (m_head)
        for (const auto& wave : m_waves)
            wave->SetPicture(isMan ? u"platformres:VipSeats/male_speak_wave.svg"
                                   : u"platformres:VipSeats/speak_wave.svg");
}

void ZRVipSeatAnimation::Breathe()
{
    if (m_head)
        m_cycle.Start();
}

void ZRVipSeatAnimation::StartSingle()
{
    if (m_head)
        m_turn.Start();
}

void ZRVipSeatAnimation::Stop()
{
    if (!m_head)
        return;
    m_turn.Stop();
    m_turned.Reset();
    m_cycle.Stop();
    for (const auto& wave : m_waves)
    {
        wave->SetAlpha(0);
        wave->SetRect(m_start);
    }
}

void ZRVipSeatAnimation::OnAnimationStep(Animation* animation)
{
    const float time = animation->GetCurrentValue() * cycleTime;
    for (size_t i = 0; i < m_waves.size(); ++i)
    {
        const float progress = std::clamp((time - waveDelay * float(i)) / waveTime, 0.0f, 1.0f);
        const auto grown = int32_t(float(m_growth) * Ease(TweenType::Swell, EaseMode::Out, progress));
        const float light = Ease(TweenType::Flash, EaseMode::Out, progress);
        m_waves[i]->SetAlpha(uint8_t(strongest * std::max(0.0f, light)));
        m_waves[i]->SetRect(
            {m_start.left - grown, m_start.top - grown, m_start.right + grown, m_start.bottom + grown});
    }
}

void ZRVipSeatAnimation::OnAnimationEnded(Animation*) { m_cycle.Start(); }
