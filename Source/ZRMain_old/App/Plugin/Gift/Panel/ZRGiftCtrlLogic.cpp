#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCtrlLogic.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/PlatformCore.h"

void ZRGiftCtrlLogic::AddComboClick(const ZRGiftOrder& click)
{
    const bool isFirst = !m_combo || m_combo->click != click;
    if (isFirst)
    {
        EndCombo();
        m_combo = Combo{click, Clock::GetTickCount()};
        m_timer.SetInterval(1000);
    }
    ++m_combo->pendingClicks;
    ++m_combo->totalClicks;
    if (isFirst)
        FlushCombo();
}

bool ZRGiftCtrlLogic::EndCombo()
{
    if (!m_combo)
        return false;
    Send(true);
    m_combo.reset();
    m_timer.Erase();
    return true;
}

void ZRGiftCtrlLogic::FlushCombo()
{
    if (m_combo->pendingClicks)
        Send(false);
}

void ZRGiftCtrlLogic::Send(bool isOver)
{
    const uint32_t clicks = std::exchange(m_combo->pendingClicks, 0);
    ZRGiftOrder order = m_combo->click;
    order.count = uint32_t(std::min<uint64_t>(uint64_t(order.count) * clicks, UINT32_MAX));
    if (const auto gifts = Util::Core::GetService<IZRGift>())
        gifts->ComboSendGift(
            {.seq = m_combo->seq, .times = clicks, .totalCount = m_combo->totalClicks, .isOver = isOver},
            order);
}
