#pragma once

#include "Platform/Core/Clock.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Windows/System.h"

class QMouseEvent;
class QVInput;

// Says which presses count. A hand is slower than a room full of people: it presses what it saw a moment ago,
// and the second half of a double click comes before anybody has seen what the first one did. Whoever types
// sees a box even later.
class QVPresses
{
public:
    // To be told of each press, in whichever window. Answers which element the press was meant for: the one
    // that it meets, or one that has just been covered. Null when that one does something else by now, or has
    // gone.
    ComPtr<IQVElement> FindMeant(const QVInput& input, QPointF point, const QMouseEvent& press);
    // When the hand set out for the last press.
    uint64_t Seen() const { return m_seen; }
    // Whether the element that was pressed last still does what it did then.
    bool IsSame(const IQVElement& pressed) const;
    void Forget(const QVNode& node);
    // To be told of each window that goes, with its place on the screen, and of what goes because the press
    // has ended a word.
    void NoteGone(const RECT& window) { m_gone = {Clock::Now64(), window}; }
    // To be told of each panel that comes up because the pointer has rested on an element.
    void NoteAwaited(const RECT& panel, const RECT& element) { m_awaited = {Clock::Now64(), panel, element}; }

    // To be told of each key that goes down, in whichever window.
    void NoteKey();
    // Whether the last key may press the button. Quick typing is not meant for a window that came later.
    bool AdmitsKey(const IQVElement& button) const;

private:
    // The first of a row of quick presses. Its pointers are only compared.
    struct First
    {
        const QVInput* input;
        QPointF point;
        const IQVElement* target;
        uint64_t time; // of the hand
        uint64_t clock;
    };
    struct Last
    {
        QPointF place; // on the screen
        uint64_t time;
        uint64_t clock;
    };

    struct Gone
    {
        uint64_t clock;
        RECT place;
    };
    struct Awaited
    {
        uint64_t clock;
        RECT panel, element;
    };

    First m_first{};
    Last m_last{};
    uint64_t m_seen = 0;
    Gone m_gone{};
    Awaited m_awaited{};
    uint64_t m_typingSince = 0;
    uint64_t m_lastKey = 0;
};
