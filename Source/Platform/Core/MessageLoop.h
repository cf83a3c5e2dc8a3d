#pragma once

#include "Platform/Com/Event.h"

#include <memory>

// The one loop of the process: posted tasks, timers, replies, window events. Everything runs on its thread,
// one thing at a time.
namespace AsyncTask
{
using Task = std::function<void()>;

class MessageLoop
{
public:
    // The loop must live before the first object of a module is made.
    MessageLoop();
    // Tasks that have not run are dropped; their owners are let go of.
    ~MessageLoop();
    MessageLoop(const MessageLoop&) = delete;
    MessageLoop& operator=(const MessageLoop&) = delete;

    // Runs the task after the current event, never inside the call. Tasks due together run in order of
    // posting.
    void PostTask(Task task) { PostDelayedTask(std::move(task), 0); }
    void PostDelayedTask(Task task, int64_t milliseconds);

    // Runs the loop until Quit. Runs nest, as modal windows do.
    void Run();
    void Quit();
    // The program ends: all runs return, however deep they lie, and later ones return at once.
    void End();
    bool HasEnded() const;
    // Runs what is due now, window events included.
    void RunPending();
    // Turns until the condition holds, or nothing is left that could make it true. Time that is driven by
    // hand goes on by itself meanwhile.
    void RunUntil(const std::function<bool()>& done);
    // Drops what waits, tasks and timers, and lets go of their owners.
    void DropTasks();

    // True when nothing waits: no task, no timer.
    bool IsIdle() const;

private:
    friend struct LoopAccess;
    struct State;
    std::unique_ptr<State> m_state;
};

// Posts calls of its owner's methods. A waiting call keeps the owner alive; revoked, it does nothing.
template <class Owner>
class ScopedRunnableMethodFactory
{
public:
    explicit ScopedRunnableMethodFactory(Owner* owner) : m_owner(owner) {}
    ~ScopedRunnableMethodFactory() { RevokeAll(); }
    ScopedRunnableMethodFactory(const ScopedRunnableMethodFactory&) = delete;
    ScopedRunnableMethodFactory& operator=(const ScopedRunnableMethodFactory&) = delete;

    // Without a loop the method runs at once.
    template <class Method, class... Arguments>
    void Post(int64_t milliseconds, Method method, Arguments... arguments);

    void RevokeAll()
    {
        *m_live = false;
        m_live = std::make_shared<bool>(true);
    }

private:
    Owner* m_owner;
    std::shared_ptr<bool> m_live = std::make_shared<bool>(true);
};
} // namespace AsyncTask

namespace Util::Misc
{
bool IsInitAsyncMsgLoop();
AsyncTask::MessageLoop* GetMainThreadLoop();
} // namespace Util::Misc

template <class Owner>
template <class Method, class... Arguments>
void AsyncTask::ScopedRunnableMethodFactory<Owner>::Post(int64_t milliseconds, Method method,
                                                         Arguments... arguments)
{
    MessageLoop* loop = Util::Misc::GetMainThreadLoop();
    if (!loop)
        return void(std::invoke(method, m_owner, arguments...));
    loop->PostDelayedTask(
        [owner = ComPtr<Owner>(m_owner), live = m_live, method, ... arguments = std::move(arguments)]
        {
            if (*live)
                std::invoke(method, owner.Get(), arguments...);
        },
        milliseconds);
}
