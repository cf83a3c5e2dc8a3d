#pragma once

#include <cstddef>
#include <cstdint>

namespace AsyncTask
{
// The number of tasks and timers that fall due within that time. Tests count them to find what was left
// behind.
size_t CountWaiting(uint64_t milliseconds);
} // namespace AsyncTask
