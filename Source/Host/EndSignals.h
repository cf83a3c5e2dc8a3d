#pragma once

#include <functional>
#include <memory>

class QSocketNotifier;

// While it lives, Ctrl-C and SIGTERM call the function, from the loop. The same signal a second time ends the
// process at once, as any such signal does without this object.
class EndSignals
{
public:
    explicit EndSignals(std::function<void()> end);
    ~EndSignals();

private:
    std::unique_ptr<QSocketNotifier> m_notifier;
};
