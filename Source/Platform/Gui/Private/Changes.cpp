#include "Platform/Gui/Private/Changes.h"

#include "Platform/Core/Clock.h"
#include "Platform/Windows/System.h"

#include <algorithm>

void QVChanges::Note() { m_last = Clock::Now64(); }
void QVChanges::NoteArrival() { (byUser ? m_opened : m_last) = Clock::Now64(); }

void QVChanges::NoteMove(const RECT& from)
{
    const uint64_t now = Clock::Now64();
    // What the user is just opening is still on its way to its place.
    if (byUser && now - m_opened < reactionTime)
        return m_moves.clear();
    std::erase_if(m_moves, [now](const Move& move) { return now - move.clock > memory; });
    m_moves.push_back({now, from});
}

void QVChanges::NoteTurn()
{
    if (byUser)
        return m_turns.clear();
    const uint64_t now = Clock::Now64();
    std::erase_if(m_turns, [now](uint64_t turn) { return now - turn > memory; });
    m_turns.push_back(now);
}

void QVChanges::NoteBirth()
{
    NoteArrival();
    m_turns.clear();
}

const RECT* QVChanges::PlaceAt(uint64_t clock) const
{
    const auto next = std::ranges::find_if(m_moves, [=](const Move& move) { return move.clock >= clock; });
    return next == m_moves.end() ? nullptr : &next->from;
}

bool QVChanges::HasTurnedSince(uint64_t clock) const
{
    return std::ranges::count_if(m_turns, [=](uint64_t turn) { return turn >= clock; }) % 2;
}
