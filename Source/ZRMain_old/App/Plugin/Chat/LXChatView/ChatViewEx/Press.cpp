#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/Press.h"

#include "Platform/Core/Clock.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Windows/System.h"

#include <cstdlib>

bool CPress::IsSecond(POINT point) const
{
    const int32_t near = Util::QV::DPI::ScaleX(5);
    return m_first && std::abs(point.x - m_first->point.x) <= near &&
           std::abs(point.y - m_first->point.y) <= near &&
           Clock::Now64() - m_first->time <= GetDoubleClickTime();
}

void CPress::Start(POINT point)
{
    m_isDown = true;
    m_isDouble = IsSecond(point);
    m_first = m_isDouble ? std::nullopt : std::optional(First{point, Clock::Now64()});
}

bool CPress::SetDown(bool isDown)
{
    if (std::exchange(m_isDown, isDown) == isDown)
        return false;
    m_isDouble = false;
    return true;
}
