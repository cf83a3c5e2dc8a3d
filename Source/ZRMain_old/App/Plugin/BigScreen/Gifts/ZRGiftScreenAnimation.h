#pragma once

#include "Platform/Gui/IQVScrollView.h"
#include "VUdod/Base/Ctrls/Animation/Animation.h"

// Scrolls a list softly. The end is reported, unless it was stopped.
class ZRGiftScreenAnimation final : AnimationDelegate
{
public:
    explicit ZRGiftScreenAnimation(std::function<void()> onDone);

    void Start(IQVScrollView* list, int32_t from, int32_t to);
    void Stop() { m_tween.Stop(); }
    bool IsRunning() const { return m_tween.IsRunning(); }

private:
    void OnAnimationStep(Animation* animation) override;
    void OnAnimationEnded(Animation*) override { m_onDone(); }

    const std::function<void()> m_onDone;
    ComPtr<IQVScrollView> m_list;
    int32_t m_from = 0;
    int32_t m_to = 0;
    TweenAnimation m_tween;
};
