#pragma once

#include "Platform/Core/Geometry.h"

#include <cstdint>
#include <vector>

// What has changed at an element, as far as it matters for a click: a hand presses what it saw a moment ago.
class QVChanges
{
public:
    // Moves are known for so many milliseconds. A press looks back to when the hand set out, and that of a
    // quick row to when it set out for the first one.
    static constexpr uint64_t memory = 1500;

    // To be called when a click begins to do what it does from now on: the element has come into sight or on,
    // or is about somebody else.
    void Note();
    void NoteMove(const RECT& from);

    uint64_t Last() const { return m_last; }
    // Where the element lay in its parent at that time of the clock, which is no longer ago than `memory`.
    // Null if it lies there still.
    const RECT* PlaceAt(uint64_t clock) const;

private:
    struct Move
    {
        uint64_t clock;
        RECT from;
    };

    uint64_t m_last = 0;
    std::vector<Move> m_moves; // the latest ones
};
