/*
 * Steps the running animations from one timer, and keeps that timer at their shortest frame
 * interval. Add and Remove adjust the interval, and each Tick arms the timer again before it steps
 * those whose start time has come. The list holds bare pointers, so an animation must be removed
 * before it dies, as its destructor does.
 */
#include "VUdod/Base/Ctrls/Animation/AnimationContainer.h"

#include "Platform/Core/Clock.h"
#include "Platform/Gui/Beat.h"
#include "VUdod/Base/Ctrls/Animation/Animation.h"

#include <algorithm>

bool AnimationContainer::Runs(const Animation* animation) const
{
    return std::ranges::find(m_animations, animation) != m_animations.end();
}

HRESULT AnimationContainer::Add(Animation* animation)
{
    if (Runs(animation))
        return S_FALSE;
    const uint64_t now = Clock::Now64();
    animation->SetStartTime(now + animation->GetDelay());
    // After an idle time the last tick is old, and SetDuration would take it as the new start of a
    // running animation.
    if (m_animations.empty())
        m_lastTick = now;
    if (m_animations.empty() || animation->GetFrameInterval() < m_interval)
        SetInterval(animation->GetFrameInterval());
    m_animations.push_back(animation);
    return S_OK;
}

HRESULT AnimationContainer::Remove(Animation* animation)
{
    if (std::erase(m_animations, animation) == 0)
        return S_FALSE;
    if (m_animations.empty())
        return m_timer.Erase(), S_OK;
    const auto interval = [](const Animation* running) { return running->GetFrameInterval(); };
    // With intervals of 15 and 40, removing the animation with 15 slows the timer down to 40.
    const uint32_t shortest = interval(*std::ranges::min_element(m_animations, {}, interval));
    if (shortest != m_interval)
        SetInterval(shortest);
    return S_OK;
}

void AnimationContainer::SetInterval(uint32_t milliseconds)
{
    m_interval = milliseconds;
    AwaitTick();
}

// While the window is minimised, a few steps are enough to reach the end, for which something may wait.
void AnimationContainer::AwaitTick()
{
    constexpr uint32_t shortest = 10;
    if (QVBeat::IsUnwatched())
        m_timer.SetTimeout(QVBeat::TimeToNext(QVBeat::unwatchedFrame));
    else if (m_interval == QVBeat::endlessFrame)
        m_timer.SetTimeout(QVBeat::TimeToNext(m_interval));
    else
        m_timer.SetTimeout(std::max(m_interval, shortest));
}

// Animations start, stop and destroy each other, themselves and the container in their steps.
void AnimationContainer::Tick()
{
    const ComPtr<IAnimationContainer> held = this;
    m_lastTick = Clock::Now64();
    // This comes before the steps, so that a step that removes the last animation can still erase
    // the timer.
    AwaitTick();
    // The copy stays valid while steps change the list. Runs compares pointers without following
    // them, so an animation destroyed by an earlier step is skipped.
    for (Animation* animation : std::vector(m_animations))
        if (Runs(animation) && m_lastTick >= animation->GetStartTime())
            animation->Step(m_lastTick);
}
