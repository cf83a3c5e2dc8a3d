/*
 * Carries an animation from Start to Stop and tells its delegate how it ended. Start registers it
 * with a container, whose ticks call Step; a tween turns the elapsed time into a progress and an
 * eased value, and stops itself at 1. A delegate may destroy the tween during a step.
 */
#include "VUdod/Base/Ctrls/Animation/Animation.h"

#include <algorithm>

Animation::~Animation()
{
    if (m_isRunning)
        m_container->Remove(this);
}

void Animation::Start()
{
    if (std::exchange(m_isRunning, true))
        return;
    if (!m_container)
        m_container = Make<AnimationContainer>();
    m_container->Add(this);
    OnStart();
}

void Animation::Stop()
{
    // The flag falls before the delegate hears of the end, so a nested Stop does nothing and the
    // delegate may start the animation again.
    if (!std::exchange(m_isRunning, false))
        return;
    m_container->Remove(this);
    OnStop();
    if (!m_delegate)
        return;
    if (IsCanceled())
        m_delegate->OnAnimationCanceled(this);
    else
        m_delegate->OnAnimationEnded(this);
}

void Animation::SetContainer(IAnimationContainer* container)
{
    if (m_isRunning)
        m_container->Remove(this);
    m_container = container ? ComPtr<IAnimationContainer>(container) : Make<AnimationContainer>();
    if (m_isRunning)
        m_container->Add(this);
}

TweenAnimation::TweenAnimation(uint32_t milliseconds, TweenType type, EaseMode mode,
                               AnimationDelegate* delegate)
    : Animation(delegate),
      m_type(type),
      m_mode(mode)
{
    SetDuration(milliseconds);
}
TweenAnimation::~TweenAnimation()
{
    if (m_isGone)
        *m_isGone = true;
}

void TweenAnimation::SetDuration(uint32_t milliseconds)
{
    // Step divides by the duration. With the usual interval of 15, a wish for 5 becomes 15.
    m_duration = std::max(milliseconds, GetFrameInterval());
    if (IsRunning())
        SetStartTime(GetContainer()->GetLastTickTime());
}

void TweenAnimation::SetProgress(float progress)
{
    m_progress = progress;
    m_value = Ease(m_type, m_mode, progress);
}

void TweenAnimation::Step(uint64_t now)
{
    // For a start at 1000 and a duration of 200, this is 0.25 at 1050 and exactly 1 from 1200 on,
    // so the comparison below can be exact.
    const float progress = std::min(1.0f, float(now - GetStartTime()) / float(m_duration));
    SetProgress(progress);
    // The flag lives on the stack, so it can still be read after the destructor has set it and the
    // members are gone.
    bool isGone = false;
    m_isGone = &isGone;
    if (GetDelegate())
        GetDelegate()->OnAnimationStep(this);
    if (isGone)
        return;
    m_isGone = nullptr;
    if (progress == 1)
        Stop();
}
