#include "Tests/ZRMain_old/App/SessionTest.h"

#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"
#include "VUdod_old/Protocol/user.pb.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

class RoomEntryTest : public SessionTest
{
protected:
    void Enter()
    {
        Start();
        Clock::Advance(0);
    }
    // The reports since the last call, without those of the features in the window.
    std::vector<std::string> TakeReports()
    {
        auto reports = log.Take("HostReports");
        std::erase_if(reports, [](const std::string& report) { return report.starts_with("pv "); });
        return reports;
    }
};

TEST_F(RoomEntryTest, CountsStartsAndDaysOverAllRuns)
{
    constexpr uint32_t day = 24 * 60 * 60 * 1000;
    const auto store = Util::Core::GetService<IZRKeyValueDB>()->OpenDomain(u"BootData");
    const struct
    {
        uint32_t sinceLastDay;
        uint32_t dayCycle;
    } starts[] = {{0, 5}, {day - 1, 5}, {day, 6}, {uint32_t(-1), 6}}; // the last: the system was restarted
    store->SetInt("cycle", 10);
    uint32_t cycle = 10;
    for (const auto& [sinceLastDay, dayCycle] : starts)
    {
        store->SetInt("dayCycle", 5);
        store->SetInt("lastBootTime", int32_t(Clock::GetTickCount() - sinceLastDay));
        startValues->Set("fromId", cycle);
        Enter();
        const auto request = server.Asked<mavu::love::EnterRoomReq>(Command::EnterRoom);
        EXPECT_EQ(request.cycle(), ++cycle);
        EXPECT_EQ(request.day_cycle(), dayCycle) << sinceLastDay;
        EXPECT_EQ(store->GetInt("cycle"), int32_t(cycle));
        session->Stop();
        Clock::Advance(0);
    }

    startValues = Make<IKZData>();
    startValues->Set("channelId", 7);
    startValues->Set("fromId", cycle - 1);
    Enter();
    EXPECT_EQ(server.Asked<mavu::love::EnterRoomReq>(Command::EnterRoom).cycle(), cycle)
        << "the same start again";
}

TEST_F(RoomEntryTest, ReportsEachEntryOnce)
{
    startValues->Set("sourceVersion", u"1.2");
    server.Delay(Command::EnterRoom, 70);
    Start();
    Clock::Advance(70);
    EXPECT_THAT(TakeReports(),
                ElementsAre("roomentry 888 0 0 0", "beforeenter 888 0 0 0", "enterroom_time 888 70 0 0"));
    Clock::Advance(9'999);
    EXPECT_THAT(TakeReports(), IsEmpty());
    Clock::Advance(1);
    EXPECT_THAT(TakeReports(), ElementsAre("start"));
    Clock::Advance(2'000);
    const std::string window = "str1=windowWidth:1280,windowHeight:720";
    EXPECT_THAT(TakeReports(),
                ElementsAre("enterroom int1=1 int2=0 roomId=10888 " + window + " str4=1.2 timeconsume=70"));

    session->Stop();
    Clock::Advance(199);
    EXPECT_THAT(TakeReports(), IsEmpty());
    Clock::Advance(1);
    EXPECT_THAT(TakeReports(), ElementsAre("quitroom int1=2 roomId=10888 " + window + " timeconsume=12270"));
}

TEST_F(RoomEntryTest, ReportsAtOnceWhenTheRoomIsLeftSooner)
{
    Enter();
    TakeReports();
    Util::Core::FireExtensions(&IProcessExitEvt::OnExit);
    EXPECT_THAT(TakeReports(),
                ElementsAre("start", StartsWith("enterroom "), StartsWith("quitroom int1=1 ")));
    Clock::Advance(20'000);
    EXPECT_THAT(TakeReports(), IsEmpty());
}

TEST_F(RoomEntryTest, ReportsTheExitWhenTheProcessEndsRightAfterIt)
{
    Enter();
    session->Stop();
    Clock::Advance(0);
    TakeReports();
    Util::Core::FireExtensions(&IProcessExitEvt::OnExit);
    EXPECT_THAT(TakeReports(), ElementsAre(StartsWith("quitroom int1=1 ")));
}

// --- The profile of a new user

namespace
{
class NewUserTest : public RoomEntryTest
{
protected:
    NewUserTest() { roomServer.AddUser(self, "", mavu::love::GENDER_MALE).isNew = true; }
};
} // namespace

TEST_F(NewUserTest, GetsAProfileBeforeTheRoomOpens)
{
    startValues->Set("s_nick", u"Ann");
    startValues->Set("s_hometown_city", u"Wuhan");
    startValues->Set("n_gender", 3);
    startValues->Set("n_birthday_year", 1990);
    server.Delay(Command::EditUserInfo, 50);
    Enter();
    EXPECT_FALSE(session->GetMainWnd());
    const auto request = server.Asked<mavu::love::EditUserInfoReq>(Command::EditUserInfo);
    EXPECT_EQ(request.user_info().name(), "Ann");
    EXPECT_EQ(request.user_info().gender(), mavu::love::GENDER_FEMALE);
    EXPECT_EQ(request.user_info().birthday_year(), 1990u);
    Clock::Advance(50);
    EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 0, 0"));
}

TEST_F(NewUserTest, EntersAtOnceWhenTheHostHasNothingToFillIn)
{
    Enter();
    EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 0, 0"));
    EXPECT_EQ(server.Count(Command::EditUserInfo), 0u);
}

TEST_F(NewUserTest, LeavesTheRoomWhenTheProfileIsNotAccepted)
{
    startValues->Set("s_nick", u"Ann");
    roomServer.Refuse(Command::EditUserInfo, 33011);
    Enter();
    EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 11, 70001"));
    EXPECT_THAT(TakeBoxes(), ElementsAre("进房失败，请稍后再试!错误码:70001"));
    EXPECT_EQ(roomServer.FindRoom(roomId)->Count(), 0u);
}

TEST_F(NewUserTest, AnAnswerThatComesAfterTheRoomWasLeftOpensNothing)
{
    startValues->Set("s_nick", u"Ann");
    server.Delay(Command::EditUserInfo, 50);
    Enter();
    session->Stop();
    Clock::Advance(100);
    EXPECT_THAT(TakeShellCalls(), ElementsAre("OnSessionResult 11, 70004", "OnSessionStopped"));
}

TEST_F(NewUserTest, ARoomThatWasGivenUpIsNeitherToldOfNorAskedForAnything)
{
    startValues->Set("s_nick", u"Ann");
    Start(showNo);
    session->Stop();
    log.Clear();
    Start(520);
    Clock::Advance(100);
    EXPECT_THAT(log.Take("HostShell"),
                testing::UnorderedElementsAre("OnSessionResult 0, 0", "OnRoomInfo Other, 1, 520",
                                              "OnRoomEntered Other, 520"));
    EXPECT_LE(server.Count(Command::EditUserInfo), 1u);
}
