#pragma once

#include "VUdod/Base/Ctrls/Animation/ElementAnimations.h"
#include "VUdod/Base/Ctrls/Animation/TweenGroup.h"

// How a couple comes together: the two slide in from the sides, the logo grows between them, and a heart
// rises behind them and falls away.
class LoverPairAnimation
{
public:
    struct Cast
    {
        ComPtr<IQVElement> man;
        ComPtr<IQVElement> woman;
        ComPtr<IQVElement> logo;
        ComPtr<IQVElement> heart;
    };

    // The room that it takes, by the sizes of the two.
    static SIZE GetStageSize(const Cast& cast);
    // The two stand outside of that room, or side by side as at the end.
    static void PlaceWaiting(const Cast& cast);
    static void PlaceResting(const Cast& cast);

    // Runs from now on, until it is over or destroyed. The report may destroy it.
    LoverPairAnimation(const Cast& cast, std::function<void()> onDone);

private:
    QVMoveAnimationDelegate m_manSlides;
    QVMoveAnimationDelegate m_womanSlides;
    QVRectChangeAnimationDelegate m_logoGrows;
    QVRectChangeAnimationDelegate m_heartRises;
    QVAlphaAnimationDelegate m_heartAppears;
    QVMoveAnimationDelegate m_heartFalls;
    QVAlphaSpanAnimationDelegate m_heartFades;
    TweenGroup m_tweens;
};
