#pragma once

#include <cstdint>

struct IQVWin;

// The host ends the truth game of a guest, and is asked over that window first while the auction runs.
void EndTruthGame(uint64_t uid, IQVWin* window);
