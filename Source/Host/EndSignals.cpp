#include "Host/EndSignals.h"

#include <QSocketNotifier>

#include <csignal>
#include <sys/eventfd.h>

namespace
{
// A signal comes at any moment and on any thread; all that it may do is to wake the loop.
int wakeUp = -1;

void WakeLoop(int) { eventfd_write(wakeUp, 1); }

void Handle(int number, void (*handler)(int), int flags = 0)
{
    struct sigaction action = {};
    action.sa_handler = handler;
    action.sa_flags = SA_RESTART | flags;
    sigaction(number, &action, nullptr);
}

// Whoever started the program with nohup wants it to outlive the terminal.
bool IsIgnored(int number)
{
    struct sigaction action = {};
    return sigaction(number, nullptr, &action) == 0 && action.sa_handler == SIG_IGN;
}
} // namespace

EndSignals::EndSignals(std::function<void()> end)
{
    if (wakeUp < 0)
        wakeUp = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    m_notifier = std::make_unique<QSocketNotifier>(wakeUp, QSocketNotifier::Read);
    QObject::connect(m_notifier.get(), &QSocketNotifier::activated,
                     [end = std::move(end)]
                     {
                         if (eventfd_t count = 0; eventfd_read(wakeUp, &count) == 0)
                             end();
                     });
    for (const int number : {SIGINT, SIGTERM})
        Handle(number, WakeLoop, SA_RESETHAND);
    if (!IsIgnored(SIGHUP))
        Handle(SIGHUP, WakeLoop);
}

EndSignals::~EndSignals()
{
    for (const int number : {SIGINT, SIGTERM})
        Handle(number, SIG_DFL);
}
