#include "Tests/ZRMain_old/App/Plugin/Profile/CardTest.h"

#include "Host/Services/HostShell.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVRichText.h"
#include "Server/Features/LiveApp/LiveAppFeature.h"
#include "Server/People.h"
#include "Tests/Fixtures/OpenWindows.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

class AdorePagesTest : public CardTest
{
protected:
    explicit AdorePagesTest(FeatureSetup setup = {}) : CardTest(std::move(setup))
    {
        for (uint32_t place = 0; place < 13; ++place)
        {
            Server::User& fan = roomServer.AddUser(5000 + place, "", GENDER_NONE);
            Server::Invent(fan, place % 2 ? GENDER_MALE : GENDER_FEMALE, dice);
            fan.profile.set_name("F" + std::to_string(place));
            adores.SetValue(fan, me, 20 - place);
            adores.SetValue(me, fan, 20 - place);
        }
    }

    std::string State()
    {
        return std::string(Shows(u"LoadingTip") ? "loading" : "") + (Shows(u"LoadFailTip") ? "failed" : "") +
               (Shows(u"NoneFrame") ? "empty" : "") + Texts(u"name");
    }
    void ClickRetry()
    {
        const auto tip = All(u"LoadFailTip").at(0);
        hand->Move(PixelOf(tip, {tip->GetSize().cx - 8, 8}));
        hand->Press();
        hand->Release();
        Turn();
    }
    // A page with one entry of so many, or with none if the name is empty.
    static GetUserAdoreListRsp Page(uint32_t total, const std::string& name)
    {
        GetUserAdoreListRsp page;
        page.set_total_count(total);
        if (!name.empty())
            page.add_user_adore_list()->set_name(name);
        return page;
    }

    std::mt19937 dice;
};

using AdorePagesLookTest = AtBothDensities<AdorePagesTest>;
INSTANTIATE_TEST_SUITE_P(At, AdorePagesLookTest, bothDensities);

TEST_F(AdorePagesTest, BothListsLeadToThePageOfWhoHasMovedToTheLiveApp)
{
    KZSetString(u"URL_Migration", u"platform", u"nowhere");
    for (const uint64_t uid : {5002, 5006})
        roomServer.Get<Server::LiveAppFeature>().Move(*roomServer.FindUser(uid));
    Enter();
    person.Click(Find(u"ProfileCtrl")->FindByName(u"head"));
    TakeCard();
    for (const auto tab : {u"AdoreMeTabButton", u"AdoreOtherTabButton"})
    {
        Click(tab);
        for (const std::string name : {"F2", "F6"})
        {
            Click(u"LiveOnFlickBtn");
            EXPECT_THAT(log.Take("ZRMigrateToFlick"),
                        testing::Contains(testing::HasSubstr("&anchorNick=" + name + "&")));
            const auto page = FindWindow(u"FlickAnchorWnd");
            ASSERT_TRUE(page);
            page->Close();
            Click(u"nextPageBtn");
        }
    }
}

TEST_P(AdorePagesLookTest, ALikedGuestIsOnTheListAndWhoIsFollowedLeadsIntoARoom)
{
    Server::Room& sideRoom = roomServer.AddRoom({.id = 10520, .showNo = 520, .name = "同城的晚上"});
    roomServer.Enter(*roomServer.FindUser(5000), sideRoom);
    roomServer.FindUser(5002)->profile.set_name("%s<b>" + std::string(1000, 'W'));
    roomServer.Get<Server::LiveAppFeature>().Move(*roomServer.FindUser(5002));
    host.follows->Subscribe(5002);
    Seat(2001, "Eve", 1);
    Enter();
    person.Move(Find(u"femaleVipRow")->FindByName(u"head"));
    Turn(1000);
    {
        const WhileModal bubble([](IQVWin&) {});
        person.Click(u"freeAdoreBtn");
        Turn();
    }
    person.Click(Find(u"ProfileCtrl")->FindByName(u"head"));
    TakeCard();
    EXPECT_TRUE(Shows(u"AdoreMeListView")) << "where the user was admired and had not liked yet";
    EXPECT_EQ(All(u"LiveOnFlickBtn").size(), 1u);
    LeavePicture("Adore-admirers");
    const auto hasRank = [&](size_t row) {
        return hand->GetPixel(PixelOf(All(u"rank").at(row), {7, 22})) >> 16 & 0x80;
    };
    EXPECT_TRUE(hasRank(2));
    EXPECT_FALSE(hasRank(3));
    Click(u"nextPageBtn");
    EXPECT_EQ(State(), "F5|F6|F7|F8|F9");
    EXPECT_FALSE(hasRank(0));
    {
        const WhileModal rules([&](IQVWin&) { EXPECT_TRUE(Shows(u"adoreInfoOverlay")); });
        Click(u"tipInfoBtn");
    }
    EXPECT_FALSE(Shows(u"adoreInfoOverlay"));

    Click(u"AdoreOtherTabButton");
    EXPECT_THAT(State(), testing::StartsWith("Eve|F0|F1|")) << "whom the user has just liked leads";
    Click(u"subscribe", 0);
    EXPECT_EQ(Texts(u"room"), "Room|未上线");
    Click(u"nextPageBtn");
    Click(u"nextPageBtn");
    EXPECT_EQ(State(), "F9|F10|F11|F12");
    EXPECT_FALSE(All(u"nextPageBtn").at(0)->IsEnabled());
    Click(u"prevPageBtn");
    Click(u"prevPageBtn");
    Click(u"subscribe", 1);
    EXPECT_EQ(Texts(u"subscribe"), "已关注|已关注|关注|已关注|关注");
    EXPECT_EQ(Texts(u"room"), "Room|同城的晚上|未上线");
    LeavePicture("Adore-adored");

    struct Shell : HostShell
    {
        using HostShell::HostShell;
        void OpenRoom(uint32_t id, int32_t, int32_t) override { rooms.push_back(id); }
        std::vector<uint32_t> rooms;
    };
    const auto shell = Make<Shell>(host.settings);
    host.platform->AddService(IZRShellService::iid, static_cast<IZRShellService*>(shell));
    Click(u"room", 2);
    Click(u"room", 1);
    EXPECT_THAT(shell->rooms, ElementsAre(10520));

    server.Hold(Command::GetRoomsByUsers);
    Click(u"room", 1);
    server.Reply(Command::GetRoomsByUsers, "\x0A\xFF rubbish");
    Click(u"room", 1);
    Turn(host.settings.channelTimeOut);
    EXPECT_THAT(TakeBoxes(), ElementsAre("进房间失败，稍后再试。", "进房间失败，网络异常，请稍后再试。"));
    Click(u"room", 1);
    Click(u"nextPageBtn");
    server.LetGo(Command::GetRoomsByUsers);
    Turn();
    EXPECT_EQ(shell->rooms.size(), 1u) << "the row shows somebody else by now";

    Click(u"head", 1);
    TakeCard();
    EXPECT_EQ(Texts(u"Nick"), "F5");
    EXPECT_EQ(server.Asked<AddUserAdoreReq>(Command::AddUserAdore).auth_key(),
              host.settings.Credentials().payOpenKey);
    EXPECT_FALSE(log.Contains(host.settings.Credentials().payOpenKey));
}

TEST_F(AdorePagesTest, NoAnswerLeavesAPageLoading)
{
    constexpr uint32_t list = Command::GetUserAdoreList;
    std::u16string_view tab;
    const struct
    {
        const char* what;
        std::function<void()> answer;
        const char* state;
    } cases[] = {
        {"error", [&] { server.Reply(list, "", 30001); }, "failed"},
        {"time-out", [&] { Turn(host.settings.channelTimeOut), server.Reply(list); }, "failed"},
        {"rubbish", [&] { server.Reply(list, "\x0A\xFF rubbish"); }, "failed"},
        {"nobody", [&] { server.Reply(list, Page(0, "")); }, "empty"},
        {"everybody", [&] { server.Reply(list, Page(UINT32_MAX, "one of many")); }, "one of many"},
        {"shrunk",
         [&]
         {
             server.Reply(list, Page(3, ""));
             Turn();
             EXPECT_EQ(server.Asked<GetUserAdoreListReq>(list).start(), 0u);
             server.Reply(list, Page(3, "first"));
         },
         "first"},
        {"reversed",
         [&]
         {
             server.Delay(list, 500);
             server.LetGo(list);
             server.Delay(list, 0);
             Click(u"ProfileTabButton");
             hand->Click(card->FindByName<IQVLabel>(tab));
             Turn(1000);
         },
         "F0|F1|F2|F3|F4"},
    };
    Enter();
    for (const auto each : {u"AdoreMeTabButton", u"AdoreOtherTabButton"})
        for (const auto& [what, answer, state] : cases)
        {
            SCOPED_TRACE(what);
            tab = each;
            OpenCard(self);
            Click(tab);
            server.Hold(list);
            Click(u"nextPageBtn");
            EXPECT_EQ(State(), "loading");
            EXPECT_EQ(All(u"nextPageBtn").at(0)->IsEnabled(), tab == u"AdoreOtherTabButton");
            answer();
            Turn();
            EXPECT_EQ(State(), state);
            server.LetGo(list);
            if (Shows(u"NoneFrame") || Shows(u"LoadFailTip"))
                LeavePicture(std::string("Adore-") + state);
            if (Shows(u"LoadFailTip"))
            {
                server.Refuse();
                ClickRetry();
                EXPECT_EQ(State(), "failed") << "not sent";
                server.Refuse(false);
                ClickRetry();
                EXPECT_EQ(State(), "F0|F1|F2|F3|F4");
            }
            Click(u"CloseBtn");
        }
    EXPECT_THAT(Cards(), IsEmpty());
}
