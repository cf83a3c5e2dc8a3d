#pragma once

#include "Platform/Core/Timer.h"

// Moves a picture on. The picture asks whenever it is painted, so one that is out of sight has no timer.
class CFrameTimer
{
public:
    explicit CFrameTimer(std::function<void()> showNextFrame)
        : m_timer(
              [this, showNextFrame = std::move(showNextFrame)](uint32_t)
              {
                  m_isWaiting = false;
                  showNextFrame();
              })
    {
    }

    // A picture that is painted again before its time still gets the next frame on time.
    void AskAfter(int32_t milliseconds)
    {
        if (!m_isWaiting)
            m_isWaiting = m_timer.SetTimeout(uint64_t(milliseconds));
    }

private:
    CKZTimerCallbackPtr m_timer;
    bool m_isWaiting = false;
};
