#pragma once

#include <cstddef>
#include <cstdint>

namespace AsyncTask
{
// The tasks and timers that fall due in that time, for whoever looks for what has been left behind.
size_t CountWaiting(uint64_t milliseconds);
} // namespace AsyncTask
