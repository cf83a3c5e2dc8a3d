#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRPKAnimation.h"

#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"

namespace
{
constexpr TweenPlan sliding{480, TweenType::Line};
constexpr TweenPlan fadingIn{480, TweenType::Line};
constexpr TweenPlan shortPause{240, TweenType::Line};
constexpr TweenPlan longPause{1000, TweenType::Line};

constexpr TweenPlan swordGrowing{480, TweenType::Swing};
constexpr TweenPlan strikeMove{440, TweenType::Strike};
constexpr TweenPlan strikeTurn{.duration = 440, .type = TweenType::Strike, .frameInterval = 30};
constexpr SIZE swordGrowth{28, 28};

constexpr TweenPlan piecesFlying{.duration = 400, .type = TweenType::Quadratic, .delay = 200};
constexpr TweenPlan piecesFlashing{.duration = 400, .type = TweenType::Arch, .delay = 200};
constexpr SIZE piecesGrowth{30, 9};

struct Side
{
    POINT slidesFrom;
    POINT swordSwingsBy;
    float swordAngle;
};
constexpr Side leftSide{{-30, 0}, {-20, 0}, 15};
constexpr Side rightSide{{30, 0}, {20, 0}, -15};
} // namespace

struct ZRPKAnimation::Rival
{
    Rival(IQVElement& item, const Side& side) : slide(&item), fade(&item)
    {
        slide.SetStartPos(Moved(item.GetPos(), side.slidesFrom));
        slide.SetEndPos(item.GetPos());
        fade.SetAlpha(255);
    }

    QVMoveAnimationDelegate slide;
    QVAlphaAnimationDelegate fade;
};

struct ZRPKAnimation::SwordAnimation
{
    SwordAnimation(IQVElement& frame, const Side& side)
        : sword(&frame),
          start(Shrunk(frame.GetRect(), swordGrowth))
    {
        grow.SetStartRect(start);
        grow.SetEndRect(frame.GetRect());
        move.SetStartPos(frame.GetPos());
        move.SetEndPos(Moved(frame.GetPos(), side.swordSwingsBy));
        turn.SetAngles(0, 0, side.swordAngle);
    }

    void Reset()
    {
        sword->SetHidden(true);
        sword->SetRect(start);
        turn.Reset();
    }

    const ComPtr<IQVElement> sword;
    const RECT start;
    QVRectChangeAnimationDelegate grow{sword};
    QVMoveAnimationDelegate move{sword};
    QVRotationAnimationDelegate turn{sword};
};

struct ZRPKAnimation::PiecesAnimation
{
    explicit PiecesAnimation(IQVElement& frame) : pieces(&frame), start(Shrunk(frame.GetRect(), piecesGrowth))
    {
        fly.SetStartRect(start);
        fly.SetEndRect(frame.GetRect());
        flash.SetAlpha(255);
    }

    void Reset()
    {
        pieces->SetAlpha(0);
        pieces->SetRect(start);
    }

    const ComPtr<IQVElement> pieces;
    const RECT start;
    QVRectChangeAnimationDelegate fly{pieces};
    QVAlphaAnimationDelegate flash{pieces};
};

std::unique_ptr<ZRPairAnimation> ZRPKAnimation::For(IQVElement& page, IQVElement& left, IQVElement& right)
{
    const auto firstSword = page.FindByName(u"sword_1");
    const auto secondSword = page.FindByName(u"sword_2");
    const auto pieces = page.FindByName(u"pieces");
    if (!firstSword || !secondSword || !pieces)
        return nullptr;
    return std::unique_ptr<ZRPKAnimation>(new ZRPKAnimation(left, right, *firstSword, *secondSword, *pieces));
}

ZRPKAnimation::ZRPKAnimation(IQVElement& left, IQVElement& right, IQVElement& firstSword,
                             IQVElement& secondSword, IQVElement& pieces)
    : m_pieces(std::make_unique<PiecesAnimation>(pieces))
{
    Rival& one = m_rivals.emplace_back(left, leftSide);
    Rival& other = m_rivals.emplace_back(right, rightSide);
    SwordAnimation& first = m_swords.emplace_back(firstSword, leftSide);
    SwordAnimation& second = m_swords.emplace_back(secondSword, rightSide);

    m_entry.Add(sliding, {&one.slide, &other.slide});
    m_entry.Add(fadingIn, {&one.fade, &other.fade});
    m_beforeSwords.Add(shortPause);
    m_drawing.Add(swordGrowing, {&first.grow, &second.grow});
    m_beforeClash.Add(shortPause);
    m_clash.Add(strikeMove, {&first.move, &second.move});
    m_clash.Add(strikeTurn, {&first.turn, &second.turn});
    m_clash.Add(piecesFlying, {&m_pieces->fly});
    m_clash.Add(piecesFlashing, {&m_pieces->flash});
    m_rest.Add(longPause);
}

ZRPKAnimation::~ZRPKAnimation() = default;

void ZRPKAnimation::Stop()
{
    for (TweenGroup* step : {&m_entry, &m_beforeSwords, &m_drawing, &m_beforeClash, &m_clash, &m_rest})
        step->Stop();
    for (SwordAnimation& sword : m_swords)
        sword.Reset();
    m_pieces->Reset();
    m_isSecondClash = false;
}

void ZRPKAnimation::ShowSwords()
{
    for (SwordAnimation& each : m_swords)
        each.sword->SetHidden(false);
    m_drawing.Start();
}

void ZRPKAnimation::OnClashDone()
{
    m_isSecondClash = !m_isSecondClash;
    (m_isSecondClash ? m_clash : m_rest).Start();
}
