#pragma once

#include <functional>
#include <memory>

class QSocketNotifier;

// While it lives, Ctrl-C, SIGTERM and the end of the terminal call the function, from the loop. Ctrl-C or
// SIGTERM a second time ends the process at once, as any such signal does without this object. A terminal that
// is closed says so twice, itself and by its shell, so from then on that ends nothing any more.
class EndSignals
{
public:
    explicit EndSignals(std::function<void()> end);
    ~EndSignals();

private:
    std::unique_ptr<QSocketNotifier> m_notifier;
};
