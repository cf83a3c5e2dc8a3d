#include "ZRMain_old/App/Plugin/BigScreen/Result/LoverPairAnimation.h"

#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"

namespace
{
constexpr TweenPlan sliding{800, TweenType::SwingAtOnce};
constexpr TweenPlan logoGrowing{.duration = 800, .type = TweenType::SwingFar, .delay = 700};
constexpr TweenPlan heartAppearing{.duration = 800, .type = TweenType::Cubic, .delay = 1000};
constexpr TweenPlan heartFalling{
    .duration = 1000, .type = TweenType::Sine, .delay = 1800, .mode = EaseMode::In};
constexpr TweenPlan heartFading{
    .duration = 1000, .type = TweenType::Cubic, .delay = 1800, .mode = EaseMode::In};

constexpr int32_t belowLovers = 20;
constexpr int32_t manRestsAt = 5;
constexpr int32_t overlap = 20; // of the two at rest

// Something that grows: its full size, its offset from the middle, and how much smaller it begins on each
// side.
struct Ornament
{
    SIZE size;
    POINT offset;
    SIZE growth;

    RECT In(SIZE stage) const
    {
        return RectAt(Moved({(stage.cx - size.cx) / 2, (stage.cy - size.cy) / 2}, offset), size);
    }
};
constexpr Ornament logo{{50, 38}, {-5, 75}, {20, 16}};
constexpr Ornament heart{{420, 270}, {0, 50}, {189, 121}};
constexpr int32_t heartRise = 70;
constexpr int32_t heartFall = 120;
} // namespace

SIZE LoverPairAnimation::GetStageSize(const Cast& cast)
{
    return {cast.man->GetSize().cx + cast.woman->GetSize().cx, cast.man->GetSize().cy + belowLovers};
}

void LoverPairAnimation::PlaceWaiting(const Cast& cast)
{
    cast.man->SetPos(-cast.man->GetSize().cx, 0);
    cast.woman->SetPos(GetStageSize(cast).cx, 0);
}

void LoverPairAnimation::PlaceResting(const Cast& cast)
{
    cast.man->SetPos(manRestsAt, 0);
    cast.woman->SetPos(manRestsAt + cast.man->GetSize().cx - overlap, 0);
}

LoverPairAnimation::LoverPairAnimation(const Cast& cast, std::function<void()> onDone)
    : m_manSlides(cast.man),
      m_womanSlides(cast.woman),
      m_logoGrows(cast.logo),
      m_heartRises(cast.heart),
      m_heartAppears(cast.heart),
      m_heartFalls(cast.heart),
      m_heartFades(cast.heart),
      m_tweens(Make<AnimationContainer>(), std::move(onDone))
{
    PlaceResting(cast);
    m_manSlides.SetEndPos(cast.man->GetPos());
    m_womanSlides.SetEndPos(cast.woman->GetPos());
    PlaceWaiting(cast);
    m_manSlides.SetStartPos(cast.man->GetPos());
    m_womanSlides.SetStartPos(cast.woman->GetPos());
    m_tweens.Add(sliding, {&m_manSlides, &m_womanSlides});

    const RECT logoPlace = logo.In(GetStageSize(cast));
    cast.logo->SetSize(0, 0);
    m_logoGrows.SetStartRect(Shrunk(logoPlace, logo.growth));
    m_logoGrows.SetEndRect(logoPlace);
    m_tweens.Add(logoGrowing, {&m_logoGrows});

    const RECT low = heart.In(GetStageSize(cast));
    const RECT high = OffsetRect(low, 0, -heartRise);
    cast.heart->SetAlpha(0);
    m_heartRises.SetStartRect(Shrunk(low, heart.growth));
    m_heartRises.SetEndRect(high);
    m_heartAppears.SetAlpha(255);
    m_tweens.Add(heartAppearing, {&m_heartRises, &m_heartAppears});

    m_heartFalls.SetStartPos({high.left, high.top});
    m_heartFalls.SetEndPos({high.left, high.top + heartFall});
    m_heartFades.SetStartAlpha(255);
    m_tweens.Add(heartFalling, {&m_heartFalls});
    m_tweens.Add(heartFading, {&m_heartFades});

    m_tweens.Start();
}
