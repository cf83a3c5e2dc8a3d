#pragma once

#include "VUdod/Base/Ctrls/Animation/Animation.h"

#include <list>

// How one tween runs. Times are milliseconds.
struct TweenPlan
{
    uint32_t duration;
    TweenType type;
    uint32_t delay = 0;
    EaseMode mode = EaseMode::Out;
    uint32_t frameInterval = Animation::usualFrameInterval;
};

// A step of a longer animation: starts several tweens together, and reports when the last of them has run to
// its end. A group that is stopped reports nothing.
//
//     TweenGroup m_entry{m_container, [this] { StartHearts(); }};
//     …
//     m_entry.Add({720, TweenType::SwingFar}, {&m_manGrows, &m_womanGrows});
class TweenGroup
{
public:
    // `onDone` may start the group again, or destroy it.
    TweenGroup(IAnimationContainer* container, std::function<void()> onDone);
    TweenGroup(const TweenGroup&) = delete;
    TweenGroup& operator=(const TweenGroup&) = delete;

    // The effects must live as long as the group. A tween without effects is a pause.
    TweenAnimation& Add(const TweenPlan& plan, std::vector<AnimationDelegate*> effects = {});

    void Start();
    void Stop();
    bool IsRunning() const;

private:
    struct Part final : AnimationDelegate
    {
        Part(TweenGroup& group, const TweenPlan& plan, std::vector<AnimationDelegate*> effects);

        void OnAnimationStep(Animation* animation) override;
        void OnAnimationEnded(Animation*) override;

        TweenGroup& group;
        const std::vector<AnimationDelegate*> effects;
        TweenAnimation tween;
    };

    const ComPtr<IAnimationContainer> m_container;
    const std::function<void()> m_onDone;
    std::list<Part> m_parts;
};
