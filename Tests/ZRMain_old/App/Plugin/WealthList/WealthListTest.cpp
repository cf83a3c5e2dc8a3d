#include "Tests/ZRMain_old/App/Plugin/VisitorList/AudienceTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"

using namespace mavu::love;

namespace
{
constexpr char16_t list[] = u"ListScroll";

class WealthListTest : public AudienceTest
{
protected:
    static std::string Describe(IQVElement& row)
    {
        return TextIn(row, u"indexnum") + " " + TextIn(row, u"username") + " " + TextIn(row, u"wealth");
    }
    // Whether the label is written in a red, and not in a grey.
    bool IsRed(IQVElement* label)
    {
        const RECT place = label->GetRectInWindow();
        for (int32_t x = place.left; x < place.right; ++x)
        {
            const uint32_t pixel = person.GetPixel({x, (place.top + place.bottom) / 2});
            if (uint8_t(pixel >> 16) > uint8_t(pixel >> 8) + 30 && uint8_t(pixel >> 16) > uint8_t(pixel) + 30)
                return true;
        }
        return false;
    }
};
} // namespace

TEST_F(WealthListTest, ShowsTheServersRankingAsItWasAtTheEntry)
{
    Bring(1, "0123456789");
    Bring(2, "0123456789A");
    Bring(3, "012345678😀");
    roomServer.AddUser(4, "Elsewhere", GENDER_FEMALE);
    audience.SetWealthRanking(serverRoom, {{2, 5}, {1, UINT32_MAX}, {4, 5}, {3, 0}});
    Enter();
    Turn(1000);
    const Texts ranking = {"1 0123456789… 5", "2 0123456789 4294967295", "3 Elsewhere 5", "4 012345678… 0"};
    EXPECT_EQ(Read(list, Describe), ranking);
    EXPECT_EQ(TipOf(Row(list, 3)->FindByName(u"username")), "012345678😀");
    person.Move(POINT{1, 1});
    EXPECT_TRUE(IsRed(Row(list, 2)->FindByName(u"wealth")));
    EXPECT_FALSE(IsRed(Row(list, 3)->FindByName(u"wealth")));

    audience.SetWealthRanking(serverRoom, {{3, 77}});
    Turn(60'000);
    EXPECT_EQ(Read(list, Describe), ranking);
    EXPECT_EQ(server.Count(Command::GetWealthRank), 1u);

    // After a gap in the line, a new week may have begun.
    audience.SetWealthRanking(serverRoom, {});
    server.Refuse();
    Turn(6000);
    server.Refuse(false);
    Turn(6000);
    EXPECT_THAT(Read(list, Describe), testing::IsEmpty());
    EXPECT_TRUE(IsSeen(Find(u"WealthListCtrl")->FindByName(u"EmptyTip")));
}

TEST_F(WealthListTest, ALongOneFetchesOnlyThoseInSight)
{
    std::vector<Server::AudienceFeature::Wealth> ranking;
    for (uint64_t uid = 10'001; uid <= 20'000; ++uid)
        ranking.push_back({uid, 7});
    roomServer.AddUser(10'001, "First", GENDER_MALE);
    roomServer.AddUser(20'000, "Last", GENDER_MALE);
    audience.SetWealthRanking(serverRoom, ranking);
    Enter();
    Turn(1000);
    EXPECT_EQ(Describe(*Row(list, 0)), "1 First 7");

    server.Hold(Command::GetUserInfo);
    person.Wheel(Find(list), -100'000);
    const auto view = Find<IQVListView>(list);
    for (int32_t index = 9'996; index < 10'000; ++index)
    {
        EXPECT_EQ(Describe(*view->GetItemFrame(index)), std::to_string(index + 1) + "  7");
        EXPECT_FALSE(IsRed(view->GetItemFrame(index)->FindByName(u"wealth")));
    }
    server.LetGo(Command::GetUserInfo);
    Turn(1000);
    EXPECT_EQ(Describe(*view->GetItemFrame(9'999)), "10000 Last 7");
    LeavePicture("WealthList-end");

    const auto users = Util::Core::GetService<IZRUserMgr>();
    const auto known =
        std::ranges::count_if(ranking, [&](auto& entry) { return users->GetUser(entry.uid, false); });
    EXPECT_LE(known, 2 * (view->GetSize().cy / view->GetRowHeight() + 2));
}
