#include "ZRMain_old/App/Plugin/BigScreen/Gifts/ZRGiftScreenAnimation.h"

namespace
{
constexpr uint32_t duration = 500;
} // namespace

ZRGiftScreenAnimation::ZRGiftScreenAnimation(std::function<void()> onDone)
    : m_onDone(std::move(onDone)),
      m_tween(duration, TweenType::Cubic, EaseMode::Out, this)
{
}

void ZRGiftScreenAnimation::Start(IQVScrollView* list, int32_t from, int32_t to)
{
    m_list = list;
    m_from = from;
    m_to = to;
    m_list->SetScrollPos(from);
    m_tween.Start();
}

void ZRGiftScreenAnimation::OnAnimationStep(Animation* animation)
{
    m_list->SetScrollPos(int32_t(float(m_from) + float(m_to - m_from) * animation->GetCurrentValue()));
}
