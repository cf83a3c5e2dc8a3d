#include "Tests/ZRMain_old/App/Plugin/VipSeats/SeatsTest.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"
#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRCharmWealthRankingMgr.h"
#include "ZRMain_old/App/Plugin/VipSeats/DatingRank/ZRDatingRankCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/NetLoveDay/ZRNetLoveDayInfoCtrl.h"

using testing::ElementsAre;
using testing::IsEmpty;

class SeatLooksTest : public SeatsTest
{
};

TEST_F(SeatLooksTest, TheLatestLevelShowsAndGoesWithItsGuest)
{
    struct Rankings final : ZRCharmWealthRankingMgr_old
    {
        bool SetHatUser(uint64_t uid, uint32_t level, uint32_t gender) override
        {
            calls.push_back(std::to_string(uid) + " " + std::to_string(level) + " " + std::to_string(gender));
            return true;
        }
        std::vector<std::string> calls;
    };
    constexpr uint64_t transition = 1100;
    const auto rankings = Make<Rankings>();
    host.platform->AddService(IZRCharmWealthRankingMgr::iid, Query<IUnknown>(rankings));
    Seat(2001, "Adam", 1);
    Enter();
    const auto badge = Find(u"seat_1_0")->FindByName(u"DatingRank");
    const auto level = badge->FindByName<IQVLabel>(u"level");
    EXPECT_TRUE(badge->IsHidden());

    const auto seat = room->GetDatingList()->GetVipSeat(0);
    const auto control = Query<IZRDatingRankCtrl>(badge);
    control->SetLevel(305);
    EXPECT_TRUE(level->IsHidden()) << "a movie plays";
    const auto call = Make<IKZData>();
    call->Set("request", u"somethingElse");
    const auto player = badge->FindByName(u"advHat");
    player->Fire(QVEvent::MovieCall, call);
    EXPECT_TRUE(level->IsHidden()) << "it has not ended";
    control->SetLevel(0);
    Turn();
    EXPECT_TRUE(level->IsHidden()) << "without a level, nothing plays on";
    control->SetLevel(305);
    control->SetLevel(1108);
    Turn(transition);
    EXPECT_FALSE(badge->IsHidden());
    EXPECT_FALSE(level->IsHidden());
    EXPECT_EQ(level->GetText(), u"L11-8");
    LeavePicture("Seats-highest-level");

    rankings->calls.clear();
    serverRoom.SetLevel(2001, 412);
    Turn(transition);
    EXPECT_EQ(level->GetText(), u"L4-12");
    const auto hat = badge->FindByName(u"hat");
    const RECT place = hat->GetRectInWindow();
    const auto seen = [&] {
        return person.GetPixel({(place.left + place.right) / 2, (place.top + place.bottom) / 2});
    };
    player->SetHidden(true);
    const uint32_t withHat = seen();
    hat->SetHidden(true);
    EXPECT_NE(seen(), withHat) << "a hat without a picture";
    serverRoom.StandUp(2001);
    Turn();
    EXPECT_TRUE(badge->IsHidden());
    EXPECT_THAT(rankings->calls, ElementsAre("2001 412 1", "2001 0 0"));

    serverRoom.Sit(2001, 3);
    serverRoom.SetLevel(2001, 412);
    Turn();
    rankings->calls.clear();
    serverRoom.Sit(2001, 1);
    serverRoom.SetLevel(2001, 412);
    Turn();
    EXPECT_THAT(rankings->calls, ElementsAre("2001 412 1")) << "the hat goes along to another seat";
}

TEST_F(SeatLooksTest, VisitorsFollowTheHost)
{
    Seat(hostUid, "Ann", 0);
    Enter();
    const auto button = Find<IQVButton>(u"SubscribeBtn");
    const auto count = button->FindByName<IQVLabel>(u"Count");
    for (const auto& [number, text] :
         {std::pair(9999, u"9999"), {10'000, u"1万"}, {10'999, u"1万"}, {12'345, u"1.2万"}})
    {
        host.follows->SetCount(hostUid, number);
        host.follows->RequestSubscriberCount(hostUid);
        Turn();
        EXPECT_EQ(count->GetText(), text);
    }
    EXPECT_EQ(button->GetText(), u"关注");
    {
        QVListener listener;
        listener.On(button, QVEvent::Click, [] { Turn(); });
        person.DoubleClick(button);
    }
    EXPECT_TRUE(host.follows->IsSubscribed(hostUid)) << "the second half does not take it back";
    EXPECT_EQ(button->GetText(), u"取消关注") << "under the pointer";
    person.Move(POINT{5, 5});
    EXPECT_EQ(button->GetText(), u"已关注");
    LeavePicture("Seats-host-followed");
    Turn(500); // a click at once would still belong to the double click
    person.Click(button);
    Turn();
    EXPECT_FALSE(host.follows->IsSubscribed(hostUid));

    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 0);
    Turn();
    EXPECT_TRUE(button->IsHidden());
    EXPECT_FALSE(Find(u"HostWording")->IsHidden());
}

TEST_F(SeatLooksTest, AWingIsPlayedFromTheOwnServerAlone)
{
    KZSetString(u"URL_Movies", u"platform", u"https://rooms.example");
    ExtensionPtr<IFullScreenAnimationEventExt> listener;
    std::vector<bool> wings;
    listener->OnShowHostWing = [&](bool show) { wings.push_back(show); };
    Seat(hostUid, "Ann", 0);
    Enter();
    const auto user = ZRUtil::Kernel::GetUser(hostUid);
    for (const char16_t* address :
         {u"https://rooms.example.evil/w.swf", u"https://evil/?https://rooms.example/", u"/etc/passwd",
          u"platformmisc:w.swf"})
    {
        user->SetHostWing({address}, 60);
        Turn();
        EXPECT_THAT(wings, IsEmpty());
    }
    user->SetHostWing({u"https://rooms.example/w.swf"}, 60);
    Turn();
    EXPECT_THAT(wings, ElementsAre(true));
    Turn(10'000);
    EXPECT_THAT(wings, ElementsAre(true, false)) << "a movie that does not come";
}

TEST_F(SeatLooksTest, TellsTheLoveDayRankThatCounts)
{
    Seat(hostUid, "Ann", 0);
    Seat(2001, "Adam", 1);
    Seat(2005, "Eve", 5);
    Enter();
    const auto control = Util::Core::CreateObject<IZRNetLoveDayInfoCtrl>(ZRNetLoveDayInfoCtrl::clsid);
    control->Create(window);
    const auto shown = [&](std::u16string_view name)
    {
        const auto label = control->FindByName<IQVLabel>(name);
        return label->IsHidden() ? std::u16string() : label->GetText();
    };
    const auto seats = room->GetDatingList();
    const struct
    {
        ComPtr<IZRSeat> seat;
        ZRNetLoveDayUserInfo info;
        std::u16string rank;
        std::u16string contributor;
    } cases[] = {
        {seats->GetVipSeat(0), {2001, 3, 7, u"Ida"}, u"今日男神第3名", u"爱慕者：Ida"},
        {seats->GetVipSeat(4), {2005, 0, 7, u""}, u"总榜女神第7名", u""},
        {seats->GetHostSeat(), {hostUid, 1, 0, u"Ida"}, u"今日之星第1名", u""},
        {seats->GetVipSeat(0), {2001, 0, 0, u"Ida"}, u"", u""},
    };
    for (const auto& [seat, info, rank, contributor] : cases)
    {
        control->SetSeat(seat);
        control->SetNetLoveDayUserInfo(info);
        EXPECT_EQ(shown(u"DayRank"), rank);
        EXPECT_EQ(shown(u"Contributor"), contributor);
        EXPECT_EQ(shown(u"NoRankText").empty(), !rank.empty());
    }
}
