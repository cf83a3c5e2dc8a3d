#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/Timer.h"

#include <QEventLoop>
#include <QTimer>
#include <gtest/gtest.h>

namespace
{
class MessageLoopTest : public testing::Test
{
protected:
    MessageLoopTest() { Clock::DriveByHand(); }

    void Post(const char* name, int64_t delay)
    {
        loop.PostDelayedTask([=, this] { calls += name; }, delay);
    }

    AsyncTask::MessageLoop loop;
    std::string calls;
};

struct Owner final : ComClass<IUnknown>
{
    explicit Owner(std::string& calls) : calls(calls) {}
    ~Owner() override { calls += "gone "; }
    void Say(const std::string& what) { calls += what; }

    std::string& calls;
    AsyncTask::ScopedRunnableMethodFactory<Owner> tasks{this};
};
} // namespace

TEST_F(MessageLoopTest, RunsWhatFallsDueInOrderOfTimeThenOfSetting)
{
    Post("c", 20);
    Post("a", 10);
    Post("b", 10);
    Post("now", 0);
    EXPECT_EQ(calls, "");
    Clock::Advance(10);
    EXPECT_EQ(calls, "nowab");
    Clock::Advance(10);
    EXPECT_EQ(calls, "nowabc");
}

TEST_F(MessageLoopTest, TicksATimerByCallbackAndId)
{
    const uint64_t start = Clock::Now64();
    auto timers = std::make_unique<CKZTimerCallbackPtr>(
        [&](uint32_t id)
        { calls += std::to_string(id) + "@" + std::to_string(Clock::Now64() - start) + " "; });
    timers->SetTimeout(50, 1);
    timers->SetInterval(30, 2);
    timers->SetTimeout(80, 1); // again: it restarts, and is not a second timer
    Clock::Advance(100);
    EXPECT_EQ(calls, "2@30 2@60 1@80 2@90 ");

    timers->Erase(2);
    timers->SetTimeout(10, 3);
    timers.reset();
    Clock::Advance(100);
    EXPECT_EQ(calls, "2@30 2@60 1@80 2@90 ");
    EXPECT_TRUE(loop.IsIdle());
}

TEST_F(MessageLoopTest, LetsATimerEndOrRestartItselfInItsTick)
{
    int ticks = 0;
    CKZTimerCallbackPtr* self = nullptr;
    CKZTimerCallbackPtr timers(
        [&](uint32_t id)
        {
            ++ticks;
            if (id == 1 && ticks < 3)
                self->SetTimeout(10, 1);
            if (id == 2)
                self->Erase(2);
        });
    self = &timers;
    timers.SetTimeout(10, 1);
    Clock::Advance(100);
    EXPECT_EQ(ticks, 3);
    timers.SetInterval(10, 2);
    Clock::Advance(100);
    EXPECT_EQ(ticks, 4);
}

TEST_F(MessageLoopTest, KeepsTheOwnerOfAWaitingCallUnlessItIsRevoked)
{
    auto owner = Make<Owner>(calls);
    owner->tasks.Post(10, &Owner::Say, std::string("hello "));
    owner = nullptr;
    EXPECT_EQ(calls, "");
    Clock::Advance(10);
    EXPECT_EQ(calls, "hello gone ");

    owner = Make<Owner>(calls);
    owner->tasks.Post(10, &Owner::Say, std::string("never "));
    owner->tasks.RevokeAll();
    Clock::Advance(10);
    EXPECT_EQ(calls, "hello gone ");
}

TEST_F(MessageLoopTest, GoesOnWhileATaskShowsAModalWindow)
{
    QEventLoop window;
    QTimer::singleShot(10'000, &window, &QEventLoop::quit);
    loop.PostTask(
        [&]
        {
            window.exec();
            calls += "closed";
        });
    loop.PostTask(
        [&]
        {
            calls += "choice ";
            window.quit();
        });
    loop.RunPending();
    EXPECT_EQ(calls, "choice closed");
}

TEST(WithoutALoop, APostedCallRunsAtOnce)
{
    std::string calls;
    auto owner = Make<Owner>(calls);
    owner->tasks.Post(2000, &Owner::Say, std::string("at once "));
    EXPECT_EQ(calls, "at once ");
}
