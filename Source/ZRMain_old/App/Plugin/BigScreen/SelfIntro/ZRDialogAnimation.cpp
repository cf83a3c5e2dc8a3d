#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRDialogAnimation.h"

#include "Platform/Core/Format.h"
#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"

#include <algorithm>

namespace
{
constexpr TweenPlan growing{720, TweenType::SwingFar};
constexpr TweenPlan fadingIn{720, TweenType::SlowDown};
constexpr SIZE growth{35, 35};

constexpr TweenPlan heartMove{800, TweenType::Smooth};
constexpr TweenPlan heartTurn{800, TweenType::Twitch};
constexpr TweenPlan heartLight{800, TweenType::Glow};
constexpr uint32_t betweenHearts = 120;
constexpr float heartAngle = 10;
constexpr POINT heartWays[] = {{-35, -96}, {45, -80}, {15, -86},  {-49, -38}, {-15, -52},
                               {15, -50},  {41, -36}, {-21, -26}, {15, -16}};

constexpr TweenPlan pausing{1000, TweenType::Line};
} // namespace

struct ZRDialogAnimation::Guest
{
    explicit Guest(IQVElement& item) : item(&item), place(item.GetRect()), grow(&item), fade(&item)
    {
        grow.SetStartRect(Shrunk(place, growth));
        grow.SetEndRect(place);
        fade.SetAlpha(255);
    }

    const ComPtr<IQVElement> item;
    const RECT place;
    QVRectChangeAnimationDelegate grow;
    QVAlphaAnimationDelegate fade;
};

class ZRDialogAnimation::HeartAnimation : public TweenGroup
{
public:
    HeartAnimation(ZRDialogAnimation& owner, IQVElement* heart, size_t index)
        : TweenGroup(owner.m_container, [this, &owner] { Reset(), owner.OnHeartDone(); }),
          m_heart(heart),
          m_start(heart->GetPos())
    {
        m_move.SetStartPos(m_start);
        m_move.SetEndPos(Moved(m_start, heartWays[index]));
        m_turn.SetAngles(0, 0, heartAngle);
        m_light.SetAlpha(255);
        const uint32_t delay = betweenHearts * uint32_t(index);
        Add(heartMove, {&m_move}).SetDelay(delay);
        Add(heartTurn, {&m_turn}).SetDelay(delay);
        Add(heartLight, {&m_light}).SetDelay(delay);
    }

    void Reset()
    {
        Stop();
        m_heart->SetAlpha(0);
        m_heart->SetPos(m_start.x, m_start.y);
    }

private:
    const ComPtr<IQVElement> m_heart;
    const POINT m_start;
    QVMoveAnimationDelegate m_move{m_heart};
    QVRotationAnimationDelegate m_turn{m_heart};
    QVAlphaAnimationDelegate m_light{m_heart};
};

std::unique_ptr<ZRPairAnimation> ZRDialogAnimation::For(IQVElement& page, IQVElement& man, IQVElement& woman)
{
    if (!page.FindByName(u"heartFrame"))
        return nullptr;
    std::unique_ptr<ZRDialogAnimation> animation(new ZRDialogAnimation(man, woman));
    for (size_t index = 0; index < std::size(heartWays); ++index)
    {
        const auto heart = page.FindByName(Format(u"heart_%d", index + 1));
        if (!heart)
            return nullptr;
        animation->m_hearts.emplace_back(*animation, heart, index);
    }
    return animation;
}

ZRDialogAnimation::ZRDialogAnimation(IQVElement& man, IQVElement& woman)
{
    Guest& he = m_guests.emplace_back(man);
    Guest& she = m_guests.emplace_back(woman);
    m_entry.Add(growing, {&he.grow, &she.grow});
    m_entry.Add(fadingIn, {&he.fade, &she.fade});
    m_pause.Add(pausing);
}

ZRDialogAnimation::~ZRDialogAnimation() = default;

void ZRDialogAnimation::Stop()
{
    m_entry.Stop();
    m_pause.Stop();
    for (HeartAnimation& heart : m_hearts)
        heart.Reset();
    // Gives the guests' items their full size back. The heads of the next two guests are made for the size
    // that the items have when those guests come.
    for (Guest& guest : m_guests)
        guest.item->SetRect(guest.place);
}

void ZRDialogAnimation::StartHearts()
{
    for (HeartAnimation& heart : m_hearts)
        heart.Start();
}

void ZRDialogAnimation::OnHeartDone()
{
    if (std::ranges::none_of(m_hearts, &HeartAnimation::IsRunning))
        m_pause.Start();
}
