#pragma once

#include "Platform/Core/Geometry.h"

#include <cstdint>
#include <vector>

// What has changed at an element, as far as it matters for a click: a hand presses what it saw a moment ago.
class QVChanges
{
public:
    // Moves and turns are known for so many milliseconds. A press looks back to when the hand set out, and
    // that of a quick row to when it set out for the first one.
    static constexpr uint64_t memory = 1500;
    static constexpr uint64_t now = UINT64_MAX;
    // While a click or key of the user is dealt with. Users know what they open, close and turn on: the next
    // press may be for the list that they have just opened, or for what lay below one that they have closed.
    static inline bool byUser = false;

    // To be called when a click on the element begins to mean something else.
    void Note();
    // To be called when the element has come into sight or on. If the user has caused that, clicks count at
    // once.
    void NoteArrival();
    void NoteMove(const RECT& from);
    // To be called when the element is shown or hidden.
    void NoteTurn();
    // To be called with its first place: it counts as if it had always been as it is then. What is built anew
    // may replace something like it.
    void NoteBirth();

    uint64_t Last() const { return m_last; }
    // Where the element lay in its parent at that time of the clock, which is no longer ago than `memory`.
    // Null if it lies there still.
    const RECT* PlaceAt(uint64_t clock) const;
    // Whether the element was hidden at that time of the clock if it is shown now, and the other way round.
    bool HasTurnedSince(uint64_t clock) const;

private:
    struct Move
    {
        uint64_t clock;
        RECT from;
    };

    uint64_t m_last = 0;
    uint64_t m_opened = 0;         // the last arrival that the user has caused
    std::vector<Move> m_moves;     // the latest ones
    std::vector<uint64_t> m_turns; // the latest ones
};
