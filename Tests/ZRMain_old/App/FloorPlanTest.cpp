#include "Platform/Gui/Dpi.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatsPlugin.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListPlugin.h"

namespace
{
bool Meet(const RECT& a, const RECT& b)
{
    return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}
bool Holds(const RECT& outer, const RECT& inner)
{
    return outer.Contains({inner.left, inner.top}) && outer.Contains({inner.right - 1, inner.bottom - 1});
}

// The room with the host's buttons, hats and long names, and with a named box at every other place of the
// plan.
class FloorPlanTest : public FeatureTest
{
protected:
    FloorPlanTest()
        : FeatureTest({.plugins = {PluginRow<ZRVipSeatsPlugin>(ZRPluginKey::VipSeats),
                                   PluginRow<ZRProfilePlugin>(ZRPluginKey::Profile),
                                   PluginRow<ZRWaitingListPlugin>(ZRPluginKey::WaitingList)}})
    {
        FillRoom();
        roomServer.FindUser(hostUid + 2)->profile.set_name("Maximiliane Featherstonehaugh");
        for (int32_t seatNo = 1; seatNo <= 8; ++seatNo)
            serverRoom.SetLevel(hostUid + uint64_t(seatNo), uint32_t(seatNo) * 100 + 1);
        EnterAsHost();
        serverRoom.SetStage(mavu::love::STAGE_INTRO);
        Turn(5000);

        Put(u"HostWnd", u"HostTabsPlace");
        Put(u"BigScreen", u"StageBarPlace");
        Put(u"BigScreen", u"ContestPlace");
        Put(u"MainFrame", u"AudioBarPlace");
        Put(u"Gift", u"GiftControlsPlace");
        Put(u"MiddlePanel", u"EntrancePlace");
        Put(u"MiddlePanel", u"SecondEntrancePlace");
        Put(u"ChatCtrl", u"NoticeButtonPlace");
        Put(u"WealthList", u"wealth")->SetFillParent(true);
        for (const auto tab : {u"TB_Chat", u"TB_VisitorList"})
            Find(tab)->SetHidden(false);
        Put(u"PageContainer", u"page")->SetFillParent(true);
    }

    ComPtr<IQVLabel> Put(std::u16string_view region, std::u16string_view name)
    {
        const auto box = Make<IQVLabel>();
        box->SetStyle(name.ends_with(u"Place") ? name : u"Quiet");
        box->SetName(name);
        box->SetText(name);
        box->SetAttribute("border", u"gold");
        box->Create(region == u"HostWnd" ? hostWindow.Get() : Find(region).Get());
        return box;
    }
    RECT Place(std::u16string_view name) { return person.Find(name)->GetRectInWindow(); }

    // Heads, hats and names of the guests; a hat may lie on its own head.
    std::vector<std::vector<RECT>> Guests()
    {
        std::vector<std::vector<RECT>> guests;
        for (const auto row : {u"maleVipRow", u"femaleVipRow"})
            for (const auto& seat : Find(row)->GetChildren())
            {
                guests.emplace_back();
                for (const auto part : {u"head", u"hat", u"name"})
                    guests.back().push_back(seat->FindByName(part)->GetRectInWindow());
            }
        return guests;
    }
};
} // namespace

TEST_F(FloorPlanTest, HasRoomForEverythingAtEverySize)
{
    const struct
    {
        SIZE window, bigScreen;
    } sizes[] = {{{1280, 720}, {728, 332}}, {{1180, 700}, {628, 312}}, {{1900, 1000}, {1348, 612}}};
    EXPECT_EQ(window->GetSize(), sizes[0].window);
    for (const auto& size : sizes)
    {
        SCOPED_TRACE(size.window.cx);
        hostWindow->SetSize(size.window.cx, size.window.cy);
        LeavePicture("Room-floor-plan-" + std::to_string(size.window.cx));
        EXPECT_EQ(Find(u"BigScreen")->GetSize(), size.bigScreen);
        EXPECT_EQ(Find(u"VipSeats")->GetSize().cy, 264);
        EXPECT_EQ(Find(u"WealthList")->GetSize(), (SIZE{232, 200}));
        EXPECT_EQ(Find(u"page")->GetSize(), (SIZE{288, size.window.cy - 100}));
        EXPECT_EQ(Place(u"AudioBarPlace"), Place(u"AVCtrl"));
        EXPECT_EQ(Find(u"EntrancePlace")->GetPos().y, center->GetEntranceOffset(ZRPluginKey::Lottery));

        std::vector<std::vector<RECT>> things = Guests();
        for (const auto& guest : things)
            for (const RECT& part : guest)
                EXPECT_TRUE(Holds(Place(u"VipSeats"), part));
        const std::pair<const char16_t*, const char16_t*> places[] = {{u"TitleBar", u"RoomID"},
                                                                      {u"TitleBar", u"Feedback"},
                                                                      {u"TitleBar", u"HostTabsPlace"},
                                                                      {u"BigScreen", u"StageBarPlace"},
                                                                      {u"BigScreen", u"ContestPlace"},
                                                                      {u"VipSeats", u"hostInOut"},
                                                                      {u"VipSeats", u"datingStage"},
                                                                      {u"VipSeats", u"HostSeat"},
                                                                      {u"VipSeats", u"AudioBarPlace"},
                                                                      {u"Gift", u"GiftControlsPlace"},
                                                                      {u"Gift", u"EntrancePlace"},
                                                                      {u"Gift", u"SecondEntrancePlace"},
                                                                      {u"RightPanel", u"TB_VisitorList"},
                                                                      {u"RightPanel", u"NoticeButtonPlace"},
                                                                      {u"RightPanel", u"page"}};
        for (const auto& [region, name] : places)
        {
            EXPECT_TRUE(Holds(Place(region), Place(name))) << Util::Convert::Utf8FromWS(name);
            things.push_back({Place(name)});
        }
        for (size_t one = 0; one < things.size(); ++one)
            for (size_t other = 0; other < one; ++other)
                for (const RECT& part : things[one])
                    EXPECT_TRUE(
                        std::ranges::none_of(things[other], [&](auto& each) { return Meet(part, each); }))
                        << one << " meets " << other;
    }
}

TEST_F(FloorPlanTest, WingsLieAroundTheirHeads)
{
    const std::pair<const char16_t*, SIZE> seats[] = {
        {u"HostSeat", {200, 120}}, {u"seat_2_0", {129, 104}}, {u"seat_1_2", {129, 104}}};
    for (const auto& [seat, size] : seats)
    {
        const RECT wing = Find(seat)->FindByName(u"WingFrame")->GetRectInWindow();
        const RECT head = Find(seat)->FindByName(u"head")->GetRectInWindow();
        EXPECT_EQ((SIZE{wing.Width(), wing.Height()}), size);
        EXPECT_NEAR(head.left - wing.left, wing.right - head.right, 1);
        EXPECT_EQ(head.top - wing.top, wing.bottom - head.bottom);
        EXPECT_TRUE(Holds(Place(u"VipSeats"), wing));
    }
}

TEST_F(FloorPlanTest, TheNoticeAndBannersPushThePageDownAndTheNoticeButtonTakesClicks)
{
    const RECT before = Place(u"page");
    Put(u"ChatCtrl", u"notice")->SetSize(288, 110);
    Put(u"EmbedStack", u"banner")->SetSize(288, 60);
    EXPECT_EQ(Place(u"notice").top, before.top);
    EXPECT_EQ(Place(u"page"), (RECT{before.left, before.top + 170, before.right, before.bottom}));

    int clicks = 0;
    QVListener listener;
    listener.On(Find(u"NoticeButtonPlace"), QVEvent::LeftClick, [&] { ++clicks; });
    person.Click(u"NoticeButtonPlace");
    EXPECT_EQ(clicks, 1);
}

TEST_F(FloorPlanTest, TheSeatsTakeTheRoomOfRegionsThatAreEmpty)
{
    for (const auto region : {u"BigScreen", u"Gift"})
        Find(region)->RemoveAllChildren();
    EXPECT_EQ(Find(u"VipSeats")->GetSize().cy, 664);
    EXPECT_EQ(Place(u"AVCtrl").top, Place(u"HostSeat").bottom + 12);
}

using FullRoomTest = ScaledFeatureTest;
INSTANTIATE_TEST_SUITE_P(At, FullRoomTest, bothDensities);

TEST_P(FullRoomTest, ShowsEverybodysOwnFaceAndLogsNoFaultOfALayout)
{
    FillRoom();
    Enter();
    const auto faces = [this]
    {
        std::set<uint32_t> colours;
        for (const auto row : {u"maleVipRow", u"femaleVipRow"})
            for (const auto& seat : Find(row)->GetChildren())
            {
                const RECT head = Util::QV::DPI::ScaleRECT(seat->FindByName(u"head")->GetRectInWindow());
                colours.insert(person.GetPixel({(head.left + head.right) / 2, head.bottom - 4}));
            }
        return colours.size();
    };
    LeavePicture("Room");
    EXPECT_GT(faces(), 4u) << "the stand-ins have two colours";
    EXPECT_NEAR(person.GetPictureSize().cx, 1280 * GetParam() / 100, 1);
    EXPECT_THAT(log.Take("QVLayout"), testing::IsEmpty());
}
