#pragma once

#include "VUdod/Base/Ctrls/Animation/ElementAnimations.h"
#include "VUdod/Base/Ctrls/Animation/TweenGroup.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRPairAnimation.h"

#include <memory>

// Two rivals slide in, and two swords grow between them. The swords clash twice, throw off pieces, rest, and
// clash again.
class ZRPKAnimation final : public ZRPairAnimation
{
public:
    // Null when the page lacks "sword_1", "sword_2" or "pieces".
    static std::unique_ptr<ZRPairAnimation> For(IQVElement& page, IQVElement& left, IQVElement& right);
    ~ZRPKAnimation() override;

    void Start() override { m_entry.Start(); }
    void Stop() override;

private:
    struct Rival;
    struct SwordAnimation;
    struct PiecesAnimation;

    ZRPKAnimation(IQVElement& left, IQVElement& right, IQVElement& firstSword, IQVElement& secondSword,
                  IQVElement& pieces);
    void ShowSwords();
    void OnClashDone();

    std::list<Rival> m_rivals;
    std::list<SwordAnimation> m_swords;
    std::unique_ptr<PiecesAnimation> m_pieces;
    bool m_isSecondClash = false;

    // The steps, each of which starts the next.
    const ComPtr<IAnimationContainer> m_container = Make<AnimationContainer>();
    TweenGroup m_entry{m_container, [this] { m_beforeSwords.Start(); }};
    TweenGroup m_beforeSwords{m_container, [this] { ShowSwords(); }};
    TweenGroup m_drawing{m_container, [this] { m_beforeClash.Start(); }};
    TweenGroup m_beforeClash{m_container, [this] { m_clash.Start(); }};
    TweenGroup m_clash{m_container, [this] { OnClashDone(); }};
    TweenGroup m_rest{m_container, [this] { m_clash.Start(); }};
};
