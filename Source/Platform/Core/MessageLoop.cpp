#include "Platform/Core/MessageLoop.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Private/Waiting.h"
#include "Platform/Core/Timer.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QTimer>

#include <algorithm>
#include <ctime>
#include <limits>
#include <map>

namespace
{
AsyncTask::MessageLoop* theLoop = nullptr;

// Set while time is driven by hand.
std::optional<uint64_t> handTime;
uint64_t handToUnix = 0;

uint64_t ReadClock(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return uint64_t(time.tv_sec) * 1000 + uint64_t(time.tv_nsec) / 1'000'000;
}
} // namespace

// Tasks and timers wait in one map, ordered by due time, then by when they were added.
struct AsyncTask::MessageLoop::State
{
    struct Key
    {
        uint64_t due;
        uint64_t order;
        auto operator<=>(const Key&) const = default;
    };
    struct Entry
    {
        Task task;
        ComPtr<IKZTimerCallback> callback; // a timer, when set
        uint32_t id = 0;
        uint64_t period = 0; // 0: ticks once
    };
    using Timer = std::pair<IKZTimerCallback*, uint32_t>;
    static constexpr uint64_t never = std::numeric_limits<uint64_t>::max();

    std::map<Key, Entry> waiting;
    std::map<Timer, Key> timers;
    uint64_t lastOrder = 0;
    QTimer wake;
    uint64_t wakeTime = never; // the time for which `wake` is set
    std::vector<QEventLoop*> runs;
    bool hasEnded = false;

    void Add(uint64_t delay, Entry entry)
    {
        const uint64_t now = Clock::Now64();
        const uint64_t due = now + std::min(delay, never - now);
        const Key key{due, ++lastOrder};
        if (entry.callback)
            timers[{entry.callback, entry.id}] = key;
        waiting.emplace(key, std::move(entry));
        Wake();
    }

    void EraseTimer(std::map<Timer, Key>::iterator timer)
    {
        const auto entry = waiting.extract(timer->second); // lets go of the callback last
        timers.erase(timer);
    }

    // Runs the first task or timer that is due at the given time.
    bool RunNext(uint64_t until)
    {
        if (waiting.empty() || waiting.begin()->first.due > until)
            return false;
        auto next = waiting.extract(waiting.begin());
        Wake(); // for the rest, as the task may open a modal window
        if (handTime)
            handTime = std::max(*handTime, next.key().due);
        const Entry& entry = next.mapped();
        if (entry.callback)
            Tick(entry);
        else
            entry.task();
        return true;
    }

    void Tick(const Entry& entry)
    {
        const Timer timer{entry.callback, entry.id};
        timers.erase(timer);
        if (entry.period)
            Add(entry.period, entry);
        if (Call(entry.callback.Get(), &IKZTimerCallback::OnTimer, entry.id) == E_UNEXPECTED)
            if (const auto running = timers.find(timer); running != timers.end())
                EraseTimer(running);
    }

    // Asks for a turn when the first task or timer falls due. On the hand-driven clock, only what is due
    // already counts.
    void Wake()
    {
        const uint64_t due = waiting.empty() ? never : waiting.begin()->first.due;
        if (due >= wakeTime || !QCoreApplication::instance())
            return;
        const uint64_t now = Clock::Now64();
        if (handTime && due > now)
            return;
        wakeTime = due;
        const uint64_t wait = due > now ? std::min<uint64_t>(due - now, std::numeric_limits<int>::max()) : 0;
        wake.start(std::chrono::milliseconds(wait));
    }

    // Runs what was due when the turn began. Tasks that are posted meanwhile wait for the next turn, so that
    // window events get their share.
    void Turn()
    {
        wakeTime = never;
        const uint64_t now = Clock::Now64();
        const uint64_t last = lastOrder;
        while (!waiting.empty() && waiting.begin()->first.order <= last && RunNext(now))
        {
        }
        Wake();
    }
};

namespace AsyncTask
{
MessageLoop::MessageLoop() : m_state(std::make_unique<State>())
{
    m_state->wake.setSingleShot(true);
    m_state->wake.setTimerType(Qt::PreciseTimer);
    QObject::connect(&m_state->wake, &QTimer::timeout, [this] { m_state->Turn(); });
    theLoop = this;
}

MessageLoop::~MessageLoop()
{
    DropTasks();
    // Closed windows leave objects that the toolkit deletes in the next turn, and a web page must be deleted
    // before its engine.
    if (QCoreApplication::instance())
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    theLoop = nullptr;
}

void MessageLoop::PostDelayedTask(Task task, int64_t milliseconds)
{
    m_state->Add(uint64_t(std::max<int64_t>(milliseconds, 0)), {.task = std::move(task)});
}

void MessageLoop::Run()
{
    if (m_state->hasEnded)
        return;
    QEventLoop run;
    m_state->runs.push_back(&run);
    m_state->Wake();
    run.exec();
    std::erase(m_state->runs, &run);
}

void MessageLoop::Quit()
{
    if (!m_state->runs.empty())
        m_state->runs.back()->quit();
}

void MessageLoop::End()
{
    m_state->hasEnded = true;
    for (QEventLoop* run : m_state->runs)
        run->quit();
}
bool MessageLoop::HasEnded() const { return m_state->hasEnded; }

void MessageLoop::RunPending()
{
    if (QCoreApplication::instance())
    {
        QCoreApplication::sendPostedEvents();
        QCoreApplication::processEvents();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    const uint64_t now = Clock::Now64();
    while (m_state->RunNext(now))
    {
    }
    m_state->Wake();
}

void MessageLoop::RunUntil(const std::function<bool()>& done)
{
    while (!done() && !IsIdle())
    {
        if (handTime)
            m_state->RunNext(std::numeric_limits<uint64_t>::max());
        else
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
}

void MessageLoop::DropTasks()
{
    // The destructor of a dropped task may post a new one.
    while (!m_state->waiting.empty())
    {
        m_state->timers.clear();
        const auto dropped = std::exchange(m_state->waiting, {});
    }
}

bool MessageLoop::IsIdle() const { return m_state->waiting.empty(); }

// Lets timers and clock reach the state of the loop.
struct LoopAccess
{
    static MessageLoop::State* State() { return theLoop ? theLoop->m_state.get() : nullptr; }
};

size_t CountWaiting(uint64_t milliseconds)
{
    const uint64_t until = Clock::Now64() + milliseconds;
    const auto isDue = [=](const auto& entry) { return entry.first.due <= until; };
    return theLoop ? size_t(std::ranges::count_if(LoopAccess::State()->waiting, isDue)) : 0;
}
} // namespace AsyncTask

bool Util::Misc::IsInitAsyncMsgLoop() { return theLoop; }
AsyncTask::MessageLoop* Util::Misc::GetMainThreadLoop() { return theLoop; }

namespace KZTimer
{
static bool Set(uint64_t delay, IKZTimerCallback* callback, uint32_t id, uint64_t period)
{
    auto* loop = AsyncTask::LoopAccess::State();
    if (!loop || !callback)
        return false;
    if (const auto running = loop->timers.find({callback, id}); running != loop->timers.end())
        loop->EraseTimer(running);
    loop->Add(delay, {.callback = callback, .id = id, .period = period});
    return true;
}

bool SetTimeout(uint64_t milliseconds, IKZTimerCallback* callback, uint32_t id)
{
    return Set(milliseconds, callback, id, 0);
}

bool SetInterval(uint64_t milliseconds, IKZTimerCallback* callback, uint32_t id)
{
    const uint64_t period = std::max<uint64_t>(milliseconds, 1);
    return Set(period, callback, id, period);
}

void EraseTimerCallback(IKZTimerCallback* callback, uint32_t id)
{
    auto* loop = AsyncTask::LoopAccess::State();
    if (!loop)
        return;
    const ComPtr<IKZTimerCallback> held = callback;
    while (true)
    {
        const auto timer = loop->timers.lower_bound({callback, id});
        if (timer == loop->timers.end() || timer->first.first != callback ||
            (id && timer->first.second != id))
            return;
        loop->EraseTimer(timer);
    }
}
} // namespace KZTimer

namespace Clock
{
uint64_t Now64() { return handTime ? *handTime : ReadClock(CLOCK_BOOTTIME); }
uint32_t GetTickCount() { return uint32_t(Now64()); }
uint64_t UnixMilliseconds() { return handTime ? *handTime + handToUnix : ReadClock(CLOCK_REALTIME); }

Time LocalTime(uint64_t unixSeconds)
{
    const time_t seconds = time_t(unixSeconds);
    tm time{};
    localtime_r(&seconds, &time);
    return {{time.tm_year + 1900, time.tm_mon + 1, time.tm_mday}, time.tm_hour, time.tm_min, time.tm_sec};
}
Date LocalDate(uint64_t unixSeconds) { return LocalTime(unixSeconds).date; }
Date Today() { return LocalDate(UnixMilliseconds() / 1000); }

void DriveByHand()
{
    // Not 0, since some features wait until the system has run for a while.
    constexpr uint64_t start = 1'000'000;
    handTime = handTime.value_or(start);
    // Each call sets the date anew.
    handToUnix = ReadClock(CLOCK_REALTIME) - *handTime;
}

void Advance(uint64_t milliseconds)
{
    if (!handTime)
        DriveByHand();
    const uint64_t until = *handTime + milliseconds;
    if (auto* loop = AsyncTask::LoopAccess::State())
    {
        while (loop->RunNext(until))
        {
        }
        handTime = std::max(*handTime, until);
        loop->Wake();
    }
    handTime = std::max(*handTime, until);
}
} // namespace Clock
