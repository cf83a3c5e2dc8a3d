#pragma once

#include "Tests/Fixtures/WholeProgram.h"

// Enters one of the demo's rooms and leaves it while two cards, a pop-up and a box are open, and whatever one
// of the room's buttons has opened: the round's number says which. False when the cards or the box were not
// there.
bool VisitAndLeaveInAHurry(WholeProgram& program, size_t round);

// What visits have left behind once the last requests have timed out. The host's window and the timers of the
// two crowds do not count.
struct Leftovers
{
    explicit Leftovers(WholeProgram& program);

    int64_t objects; // of the class map; the module's services stay
    int64_t windows;
    int64_t widgets;
    int64_t timers;
    int64_t pageProcesses;
};
