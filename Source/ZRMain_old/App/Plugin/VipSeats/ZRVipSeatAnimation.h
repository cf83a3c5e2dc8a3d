#pragma once

#include "Platform/Gui/IQVImage.h"
#include "VUdod/Base/Ctrls/Animation/ElementAnimations.h"

#include <array>

// How a seat shows that its user speaks: waves run out from behind the head, one after the other, over and
// over. The head itself can turn to either side, once.
class ZRVipSeatAnimation final : AnimationDelegate
{
public:
    ZRVipSeatAnimation();

    // Finds "head" and the waves "aniFrame1" to "aniFrame3" in the seat. False when one is missing: then
    // nothing moves.
    bool Init(IQVElement* seat);
    void SetGender(uint32_t gender);

    void Breathe();
    void StartSingle();
    void Stop();

private:
    void OnAnimationStep(Animation* animation) override;
    void OnAnimationEnded(Animation* animation) override;

    ComPtr<IQVElement> m_head;
    std::array<ComPtr<IQVImage>, 3> m_waves;
    RECT m_start; // of every wave
    int32_t m_growth = 0;
    QVRotationAnimationDelegate m_turned{nullptr};
    TweenAnimation m_turn;
    TweenAnimation m_cycle;
};
