#include "Host/EndSignals.h"

#include <QSocketNotifier>

#include <csignal>
#include <sys/eventfd.h>

namespace
{
// A signal comes at any moment and on any thread; all that it may do is to wake the loop.
int wakeUp = -1;

void Handle(void (*handler)(int))
{
    struct sigaction action = {};
    action.sa_handler = handler;
    action.sa_flags = SA_RESTART | SA_RESETHAND;
    for (const int number : {SIGINT, SIGTERM})
        sigaction(number, &action, nullptr);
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
    Handle([](int) { eventfd_write(wakeUp, 1); });
}

EndSignals::~EndSignals() { Handle(SIG_DFL); }
