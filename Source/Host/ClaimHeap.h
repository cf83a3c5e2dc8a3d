#pragma once

#include <future>

// The heap comes from the system page by page as it is first written to, and for a start these 1,700 stops
// take as long as to build the room. So it is asked for at once, in large pages where the system has them,
// and another core waits for it. Where any of that is refused, it comes as it always does.
[[nodiscard]] std::future<void> ClaimHeap();
