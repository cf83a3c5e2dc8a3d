#pragma once

#include "VUdod/Base/Ctrls/Animation/ElementAnimations.h"
#include "VUdod/Base/Ctrls/Animation/TweenGroup.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRPairAnimation.h"

#include <memory>

// A man and a woman grow in. Then nine hearts float up, one after the other, and again after each pause.
class ZRDialogAnimation final : public ZRPairAnimation
{
public:
    // Null when the page lacks "heartFrame", or one of "heart_1" to "heart_9".
    static std::unique_ptr<ZRPairAnimation> For(IQVElement& page, IQVElement& man, IQVElement& woman);
    ~ZRDialogAnimation() override;

    void Start() override { m_entry.Start(); }
    void Stop() override;

private:
    struct Guest;
    class HeartAnimation;

    ZRDialogAnimation(IQVElement& man, IQVElement& woman);
    void StartHearts();
    void OnHeartDone();

    const ComPtr<IAnimationContainer> m_container = Make<AnimationContainer>();
    std::list<Guest> m_guests;
    std::list<HeartAnimation> m_hearts;
    TweenGroup m_entry{m_container, [this] { StartHearts(); }};
    TweenGroup m_pause{m_container, [this] { StartHearts(); }};
};
