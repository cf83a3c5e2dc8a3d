/*
 * Runs several tweens as one. Each part is the delegate of its own tween: it passes steps on to
 * its effects, and at the end of its tween asks the group whether another still runs. The last one
 * to end calls the handler.
 */
#include "VUdod/Base/Ctrls/Animation/TweenGroup.h"

#include <algorithm>

TweenGroup::TweenGroup(IAnimationContainer* container, std::function<void()> onDone)
    : m_container(container),
      m_onDone(std::move(onDone))
{
}

TweenAnimation& TweenGroup::Add(const TweenPlan& plan, std::vector<AnimationDelegate*> effects)
{
    // The tween keeps the address of its part as its delegate, so parts must not move; a list
    // leaves them in place as it grows.
    TweenAnimation& tween = m_parts.emplace_back(*this, plan, std::move(effects)).tween;
    tween.SetDelay(plan.delay);
    tween.SetFrameInterval(plan.frameInterval);
    tween.SetContainer(m_container);
    return tween;
}

void TweenGroup::Start()
{
    for (Part& part : m_parts)
        part.tween.Start();
}

void TweenGroup::Stop()
{
    for (Part& part : m_parts)
        part.tween.Stop();
}

bool TweenGroup::IsRunning() const
{
    return std::ranges::any_of(m_parts, [](const Part& part) { return part.tween.IsRunning(); });
}

TweenGroup::Part::Part(TweenGroup& group, const TweenPlan& plan, std::vector<AnimationDelegate*> effects)
    : group(group),
      effects(std::move(effects)),
      tween(plan.duration, plan.type, plan.mode, this)
{
}

void TweenGroup::Part::OnAnimationStep(Animation* animation)
{
    for (AnimationDelegate* effect : effects)
        effect->OnAnimationStep(animation);
}

void TweenGroup::Part::OnAnimationEnded(Animation*)
{
    // An ending tween no longer counts as running here, but one that waits out its delay does. The
    // handler is copied because it may destroy the group, and this part with it.
    if (const auto report = group.IsRunning() ? nullptr : group.m_onDone)
        report();
}
