#pragma once

#include "VUdod/Base/Ctrls/Animation/AnimationContainer.h"
#include "VUdod/Base/Ctrls/Animation/Easing.h"

// Hears of each step of an animation, and changes what is animated.
class AnimationDelegate
{
public:
    virtual ~AnimationDelegate() = default;
    virtual void OnAnimationStep(Animation* animation) = 0;
    virtual void OnAnimationEnded(Animation*) {}
    virtual void OnAnimationCanceled(Animation*) {}
};

// Something that happens step by step. If it is destroyed while it runs, its delegate hears nothing.
class Animation
{
public:
    static constexpr uint32_t usualFrameInterval = 15;

    explicit Animation(AnimationDelegate* delegate) : m_delegate(delegate) {}
    virtual ~Animation();
    Animation(const Animation&) = delete;
    Animation& operator=(const Animation&) = delete;

    void Start();
    void Stop();
    bool IsRunning() const { return m_isRunning; }
    // Animations that share a container step together; without one, an animation has its own.
    void SetContainer(IAnimationContainer* container);
    void SetDelegate(AnimationDelegate* delegate) { m_delegate = delegate; }
    void SetDelay(uint32_t milliseconds) { m_delay = milliseconds; }
    uint32_t GetDelay() const { return m_delay; }
    // Call this before the start. A container ticks at the shortest interval of its animations.
    void SetFrameInterval(uint32_t milliseconds) { m_frameInterval = milliseconds; }
    uint32_t GetFrameInterval() const { return m_frameInterval; }
    void SetStartTime(uint64_t time) { m_startTime = time; }
    uint64_t GetStartTime() const { return m_startTime; }

    virtual void Step(uint64_t now) = 0;
    virtual float GetCurrentValue() const = 0;
    // Whether Stop would cut the animation short now.
    virtual bool IsCanceled() const { return false; }

protected:
    virtual void OnStart() {}
    virtual void OnStop() {}

    AnimationDelegate* GetDelegate() const { return m_delegate; }
    IAnimationContainer* GetContainer() const { return m_container; }

private:
    bool m_isRunning = false;
    uint64_t m_startTime = 0;
    uint32_t m_frameInterval = usualFrameInterval;
    uint32_t m_delay = 0;
    AnimationDelegate* m_delegate;
    ComPtr<IAnimationContainer> m_container;
};

// Follows a curve from 0 to its end in a given time.
class TweenAnimation final : public Animation
{
public:
    TweenAnimation(uint32_t milliseconds, TweenType type, EaseMode mode, AnimationDelegate* delegate);
    ~TweenAnimation() override;

    // The duration is at least one frame interval. A running animation starts over.
    void SetDuration(uint32_t milliseconds);
    void SetProgress(float progress);

    void Step(uint64_t now) override;
    float GetCurrentValue() const override { return m_value; }
    bool IsCanceled() const override { return m_progress != 1; }

protected:
    void OnStart() override { m_progress = 0; }

private:
    uint32_t m_duration = 0;
    TweenType m_type;
    EaseMode m_mode;
    float m_value = 0;
    float m_progress = 0;
    // Points into the step that is under way: the destructor tells the step to return.
    bool* m_isGone = nullptr;
};
