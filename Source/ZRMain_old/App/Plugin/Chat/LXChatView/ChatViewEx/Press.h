#pragma once

#include "Platform/Core/Geometry.h"

#include <cstdint>
#include <optional>

// What the left button is doing in a view. Points are the view's pixels.
class CPress
{
public:
    bool IsDown() const { return m_isDown; }
    // True from the second press of a double click until its release, which is no click.
    bool IsDouble() const { return m_isDouble; }
    // The pointer is where the button went down.
    bool IsAt(POINT point) const { return m_first && m_first->point == point; }

    void Start(POINT point);
    void End() { m_isDown = m_isDouble = false; }
    // True if that has changed.
    bool SetDown(bool isDown);

private:
    struct First
    {
        POINT point;
        uint64_t time;
    };

    bool IsSecond(POINT point) const;

    bool m_isDown = false;
    bool m_isDouble = false;
    std::optional<First> m_first; // of what may become a double click
};
