#include "ZRMain_old/App/Ctrl/Adore/ZRAdoreMsgBox.h"

#include "Platform/Gui/IQVLabel.h"

namespace
{
constexpr uint32_t fadeTime = 1000;
} // namespace

HRESULT ZRTimedMsgBox::ShowText(std::u16string_view text, uint32_t milliseconds)
{
    if (FAILED(LoadLayout(m_layout, nullptr)))
        return E_FAIL;
    if (const auto line = Find<IQVLabel>(u"multiLine"))
        line->SetText(text);
    m_timer.SetTimeout(milliseconds);
    return S_OK;
}

ZRVipSeatAdoreMsgBox::ZRVipSeatAdoreMsgBox()
    : ZRTimedMsgBox(u"platformxtml:Adore\\Adore.xml|VipSeatAdoreSuccWnd"),
      m_fade(fadeTime, TweenType::Line, EaseMode::In, this)
{
}

void ZRVipSeatAdoreMsgBox::OnTimeUp()
{
    m_fade.Start();
    m_faded.SetTimeout(fadeTime);
}

void ZRVipSeatAdoreMsgBox::OnAnimationStep(Animation* fade)
{
    SetAlpha(uint8_t(255 * (1 - fade->GetCurrentValue())));
}
