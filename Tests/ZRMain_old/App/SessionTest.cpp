#include "Tests/ZRMain_old/App/SessionTest.h"

#include "Platform/Core/HttpDownload.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/Heap.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod_old/Protocol/push.pb.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

namespace
{
constexpr uint32_t channelTimeOut = 10'000;
} // namespace

TEST_F(SessionTest, OpensTheRoomInTheHostsWindowAndClosesItAgain)
{
    EXPECT_EQ(Start(), S_OK);
    EXPECT_EQ(Start(), E_FAIL);
    EXPECT_FALSE(session->GetMainWnd());
    Clock::Advance(0);
    EXPECT_THAT(log.Take("HostShell"),
                ElementsAre("OnSessionResult 0, 0", "OnRoomInfo Room, 1, 888", "OnRoomEntered Room, 888"));
    EXPECT_EQ(Start(), E_FAIL);
    const auto window = session->GetMainWnd();
    ASSERT_TRUE(window);
    EXPECT_EQ(window->GetParent().Get(), hostWindow.Get());
    EXPECT_EQ(session->GetRoom()->GetId(), roomId);
    EXPECT_TRUE(session->GetPluginCenter());

    EXPECT_EQ(session->Stop(), S_OK);
    EXPECT_EQ(session->Stop(), E_FAIL);
    EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionStopped"));
    EXPECT_TRUE(window->IsDestroyed());
    EXPECT_FALSE(session->GetMainWnd());
    EXPECT_FALSE(session->GetPluginCenter());
    Clock::Advance(0);
    EXPECT_EQ(roomServer.FindRoom(roomId)->Count(), 0u);
    EXPECT_EQ(Start(), S_OK);
}

TEST_F(SessionTest, EndsWhenTheUserClosesTheRoom)
{
    Start();
    Clock::Advance(0);
    hostWindow->Show();
    hostWindow->Maximize();
    GuiDriver(hostWindow).Click(session->GetMainWnd()->FindByName(u"closebutton"));
    EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 0, 0", "OnSessionStopped"));
    EXPECT_FALSE(hostWindow->IsDestroyed());
    EXPECT_FALSE(hostWindow->IsMaximized());
    Clock::Advance(0);
    EXPECT_EQ(roomServer.FindRoom(roomId)->Count(), 0u);
    hostWindow->Destroy();
}

TEST_F(SessionTest, StartsAgainAfterEveryFailure)
{
    const auto refuse = [this](uint32_t code) { roomServer.Refuse(Command::EnterRoom, code); };
    const auto answer = [this](std::string_view bytes, uint32_t code = 0, std::u16string_view text = {})
    {
        server.Hold(Command::EnterRoom);
        Start();
        server.Reply(Command::EnterRoom, bytes, code, text);
    };
    const auto kick = [this]
    {
        mavu::love::AdminOperationPush push;
        push.set_op_type(mavu::love::OP_TYPE_KICK_OUT_ROOM);
        push.set_uid(self);
        push.set_value_3(0);
        push.set_room_id(roomId);
        server.Push(Push::AdminOperation, push);
    };
    const auto enter = [this]
    {
        Start();
        Clock::Advance(0);
    };

    struct Case
    {
        const char* name;
        std::function<void()> fail;
        std::vector<std::string> calls;
        std::vector<std::string> boxes;
    };
    const Case cases[] = {
        {"refused",
         [&] { answer("", 777); },
         {"OnSessionResult 11, 777"},
         {"进房失败，请稍后再试!错误码:777"}},
        {"removed earlier",
         [&] { answer("", 30014, u"banned"); },
         {"OnSessionResult 15, 30014"},
         {"进房失败，您已被踢出房间！"}},
        {"refused in the server's own words",
         [&] { answer("", 32001, u"Not today"); },
         {"OnSessionResult 16, 32001"},
         {"Not today"}},
        {"no answer",
         [&]
         {
             server.Hold(Command::EnterRoom);
             Start();
             Clock::Advance(channelTimeOut);
         },
         {"OnSessionResult 11, 70002"},
         {"进房失败，请稍后再试!错误码:70002"}},
        {"rubbish",
         [&] { answer("\xff\xff rubbish"); },
         {"OnSessionResult 11, 70001"},
         {"进房失败，请稍后再试!错误码:70001"}},
        {"no connection",
         [&]
         {
             server.Refuse();
             Start();
         },
         {"OnSessionResult 11, 70001"},
         {"进房失败，请稍后再试!错误码:70001"}},
        {"removed while entering",
         [&]
         {
             server.Hold(Command::EnterRoom);
             Start();
             kick();
         },
         {"OnSessionResult 11, 70000", "OnSelfKickedOut"},
         {"你已被请出房间"}},
        {"signed out while entering",
         [&]
         {
             Start();
             Util::Core::FireExtensions(&IZRLoginEvt::OnKickOff);
         },
         {"OnSessionResult 11, 70000"},
         {}},
        {"stopped while entering",
         [&]
         {
             Start();
             session->Stop();
         },
         {"OnSessionResult 11, 70004", "OnSessionStopped", "OnSessionResult 14, 70005"},
         {}},
        {"stopped while entering, then refused",
         [&]
         {
             refuse(777);
             Start();
             session->Stop();
         },
         {"OnSessionResult 11, 70004", "OnSessionStopped"},
         {}},
        {"no layout",
         [&]
         {
             FS::SetResourceFolder(folder.path);
             Start();
         },
         {"OnSessionResult 14, 70005"},
         {}},
        {"the host's window has gone",
         [&]
         {
             Start();
             hostWindow->Destroy();
         },
         {"OnSessionResult 14, 70005"},
         {}},
        {"removed",
         [&]
         {
             enter();
             kick();
             Clock::Advance(0);
             session->Stop();
         },
         {"OnSessionResult 0, 0", "OnSelfKickedOut", "OnSessionStopped"},
         {"你已被请出房间"}},
        {"removed while the room waits to be entered again",
         [&]
         {
             enter();
             server.Hold(Command::ExitRoom);
             session->Stop();
             Start();
             kick();
         },
         {"OnSessionResult 0, 0", "OnSessionStopped", "OnSessionResult 11, 70000", "OnSelfKickedOut"},
         {"你已被请出房间"}},
        {"the leaving is not answered",
         [&]
         {
             enter();
             server.Hold(Command::ExitRoom);
             session->Stop();
             Clock::Advance(channelTimeOut);
         },
         {"OnSessionResult 0, 0", "OnSessionStopped"},
         {}},
    };
    for (const auto& [name, fail, calls, boxes] : cases)
    {
        SCOPED_TRACE(name);
        fail();
        Clock::Advance(0);
        EXPECT_THAT(TakeShellCalls(), ElementsAreArray(calls));
        EXPECT_THAT(TakeBoxes(), ElementsAreArray(boxes));
        EXPECT_FALSE(session->GetMainWnd());

        refuse(0);
        server.Refuse(false);
        server.LetGo(Command::EnterRoom);
        server.LetGo(Command::ExitRoom);
        FS::SetResourceFolder(u"");
        if (hostWindow->IsDestroyed())
            hostWindow = Make<HostWindow>();
        Clock::Advance(0);
        EXPECT_EQ(Start(), S_OK);
        Clock::Advance(0);
        EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 0, 0"));
        EXPECT_TRUE(session->GetMainWnd());
        session->Stop();
        Clock::Advance(0);
        TakeShellCalls();
        EXPECT_EQ(roomServer.FindRoom(roomId)->Count(), 0u);
    }
}

TEST_F(SessionTest, TheProcessWaitsUntilTheRoomHasBeenLeft)
{
    const auto exit = [] { Util::Core::FireExtensions(&IProcessExitEvt::OnExit); };
    struct Case
    {
        const char* name;
        std::function<void()> prepare;
        int32_t locks;
    };
    const Case cases[] = {
        {"never started", [] {}, 0},
        {"entering", [this] { Start(); }, 1},
        {"entering, in vain",
         [this]
         {
             roomServer.Refuse(Command::EnterRoom, 777);
             Start();
         },
         1},
        {"in the room",
         [this]
         {
             Start();
             Clock::Advance(0);
         },
         1},
        {"stopping",
         [this]
         {
             Start();
             Clock::Advance(0);
             session->Stop();
         },
         1},
        {"stopped",
         [this]
         {
             Start();
             Clock::Advance(0);
             session->Stop();
             Clock::Advance(0);
         },
         0},
    };
    for (const auto& [name, prepare, locks] : cases)
    {
        SCOPED_TRACE(name);
        prepare();
        exit();
        exit();
        EXPECT_EQ(ExitLock(), locks);
        Clock::Advance(0);
        EXPECT_EQ(ExitLock(), 0);
        EXPECT_THAT(TakeBoxes(), IsEmpty());
        EXPECT_EQ(roomServer.FindRoom(roomId)->Count(), 0u);

        roomServer.Refuse(Command::EnterRoom, 0);
        EXPECT_THAT(TakeShellCalls(), testing::Not(testing::Contains("OnSessionResult 14, 70005")));
        Start();
        Clock::Advance(0);
        EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 0, 0"));
        session->Stop();
        Clock::Advance(0);
    }
}

TEST_F(SessionTest, ASessionThatIsLetGoOfLeavesNoLockAndNoWindow)
{
    Start();
    Clock::Advance(0);
    const auto window = session->GetMainWnd();
    Util::Core::FireExtensions(&IProcessExitEvt::OnExit);
    EXPECT_EQ(ExitLock(), 1);
    session = nullptr;
    EXPECT_EQ(ExitLock(), 0);
    EXPECT_TRUE(window->IsDestroyed());
}

TEST_F(SessionTest, GoesFromRoomToRoomWithoutWaiting)
{
    for (const uint32_t number : {showNo, 520u, 520u, showNo})
    {
        startValues = Make<IKZData>();
        startValues->Set("channelId", number);
        EXPECT_EQ(Start(number), S_OK);
        Clock::Advance(0);
        EXPECT_EQ(session->GetRoom()->GetShowNo(), number);
        EXPECT_EQ(session->GetRoom()->GetRoomState(), ZRRoomState::In);
        EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 0, 0"));
        EXPECT_EQ(server.Asked<mavu::love::EnterRoomReq>(Command::EnterRoom).channel_id(), number);
        session->Stop();
        TakeShellCalls();
    }
}

TEST_F(SessionTest, AStopHoldsAlthoughTheRoomWasToBeEnteredAgain)
{
    Start();
    Clock::Advance(0);
    session->Stop();
    Start();
    TakeShellCalls();
    EventSink<IZRRoomEvt> events;
    events->OnStateChange = [this](IZRRoom*, ZRRoomState state, uint32_t)
    {
        if (state == ZRRoomState::Out)
            session->Stop();
    };
    events.SetEvtSrc(session->GetRoom());
    Clock::Advance(0);
    EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 11, 70004", "OnSessionStopped"));
    EXPECT_EQ(server.Count(Command::EnterRoom), 1u);
}

TEST_F(SessionTest, TakesOverTheEntryOfASessionThatWasLetGoOf)
{
    for (const bool wasStopped : {false, true})
    {
        server.Hold(Command::EnterRoom);
        Start();
        if (wasStopped)
            session->Stop();
        session = CreateSession();
        Start();
        TakeShellCalls();
        server.LetGo(Command::EnterRoom);
        Clock::Advance(0);
        EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 0, 0")) << wasStopped;
        EXPECT_TRUE(session->GetMainWnd());
        EXPECT_EQ(session->GetRoom()->GetRoomState(), ZRRoomState::In);
        session->Stop();
        Clock::Advance(0);
    }
}

TEST_F(SessionTest, NeedsNoStartValues)
{
    startValues = nullptr;
    roomServer.AddUser(self, "", mavu::love::GENDER_MALE).isNew = true;
    Start();
    Clock::Advance(20'000);
    EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 0, 0"));
}

TEST_F(SessionTest, WhatIsLeftOfAnEarlierSessionIsSilent)
{
    for (int i = 0; i < 3; ++i)
    {
        session = CreateSession();
        Start();
        Clock::Advance(0);
        EXPECT_EQ(log.Take("HostShell").size(), 3u);
        session->Stop();
        Clock::Advance(0);
        log.Clear();
    }
}

TEST_F(SessionTest, OpensAndClosesARoomAThousandTimesWithoutGrowing)
{
    const auto openAndClose = [this](int times)
    {
        for (int i = 0; i < times; ++i)
        {
            Start();
            Clock::Advance(5000);
            // Rooms that come faster than the network's thread follows would fill its queues.
            EXPECT_TRUE(TurnUntil(loop, [] { return !CKZHttpDownload::IsAnyRunning(); }));
            session->Stop();
            Clock::Advance(500);
            log.Clear();
            loop.RunPending();
        }
        return HeapInUse();
    };
    openAndClose(50);
    const size_t before = openAndClose(50);
    const size_t after = openAndClose(1000);
    EXPECT_LT(after, before + 100'000);
}
