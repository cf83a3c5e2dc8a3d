#pragma once

#include "Platform/Core/Timer.h"

#include <vector>

class Animation;

// Drives any number of animations with one timer, which runs only while there are any.
struct IAnimationContainer : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{4EA30A58-ED33-4F52-A5A7-673BB956F777}"_guid;

    // S_FALSE when it runs already.
    virtual HRESULT Add(Animation* animation) = 0;
    // S_FALSE when it does not run.
    virtual HRESULT Remove(Animation* animation) = 0;
    virtual uint64_t GetLastTickTime() = 0;
};

class AnimationContainer : public ComClass<IAnimationContainer>
{
public:
    static constexpr GUID clsid = "{FDC363DD-236D-4253-B0FF-C459518831E3}"_guid;

    HRESULT Add(Animation* animation) override;
    HRESULT Remove(Animation* animation) override;
    uint64_t GetLastTickTime() override { return m_lastTick; }

private:
    bool Runs(const Animation* animation) const;
    void SetInterval(uint32_t milliseconds);
    void AwaitTick();
    void Tick();

    std::vector<Animation*> m_animations;
    uint32_t m_interval = 0;
    uint64_t m_lastTick = 0;
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { Tick(); }};
};
