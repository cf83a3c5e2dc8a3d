#include "Platform/Core/Rects.h"
#include "Tests/ZRMain_old/App/Plugin/BigScreen/BigScreenTest.h"

using namespace mavu::love;

namespace
{
class BigScreenLookTest : public testing::WithParamInterface<int32_t>, public BigScreenTest
{
protected:
    BigScreenLookTest() : BigScreenTest({.percent = GetParam()}) {}

    // At the smallest, the first and a maximised size: no text leaves its screen or lies on another.
    void Look(const std::string& name, std::u16string_view area = u"DatingScreenContainer")
    {
        const std::pair<SIZE, const char*> sizes[] = {
            {{1180, 700}, "-small"}, {{1900, 1000}, "-maximised"}, {{1280, 720}, ""}};
        for (const auto& [size, suffix] : sizes)
        {
            SCOPED_TRACE(name + suffix);
            hostWindow->SetSize(size.cx, size.cy);
            // To paint all sizes takes seconds, so it is done only for those who want the pictures.
            if (!*suffix || std::getenv("ROOM_PICTURES"))
                LeavePicture("BigScreen-" + name + suffix);
            for (const std::u16string_view part : {area, std::u16string_view(u"StageBar")})
                ExpectOrder(At(part));
        }
    }

private:
    static void ExpectOrder(const ComPtr<IQVElement>& area)
    {
        std::vector<RECT> texts;
        for (const auto& element : AllIn(area))
            if (Query<IQVLabel>(element) && !Read(element).empty())
            {
                const RECT place = element->GetRectInWindow();
                EXPECT_EQ(IntersectRect(area->GetRectInWindow(), place), place) << Read(element);
                EXPECT_TRUE(std::ranges::all_of(texts, [&](auto& other)
                                                { return IntersectRect(place, other).IsEmpty(); }))
                    << Read(element);
                texts.push_back(place);
            }
    }
};
} // namespace

INSTANTIATE_TEST_SUITE_P(At, BigScreenLookTest, bothDensities);

TEST_P(BigScreenLookTest, EveryPageHasRoomForLongNames)
{
    Guest(1).profile.set_name("Anna-Katharina von Hohenfels");
    Guest(5).profile.set_name("Jean-Baptiste Featherstonehaugh");
    Guest(5).profile.clear_photos();
    Guest(5).profile.set_trend("");
    Guest(1).profile.set_user_tag("A lover of long walks, old films and very much longer sentences");
    for (const char* photo : {"a", "b", "c", "d"})
        Guest(1).profile.add_photos(photo);
    Enter();
    // Makes the screen as narrow as it is beside the chat.
    Find(u"RightPanel")->SetAttribute("collapse", u"0");
    Turn(profileTime);
    Look("unstarted");

    const auto gifts = Server::Shop::Articles();
    for (int32_t i = 0; i < 7; ++i)
        Give(5 + i % 4, 1 + i % 3, i == 4 ? 1314 : uint32_t(1 + i % 2 * 9), gifts[size_t(i) + 1].id);
    SetStage(STAGE_INTRO);
    LetSpeak({1});
    Turn(profileTime);
    Look("card");
    Look("gifts", u"GiftScreen");
    LetSpeak({5});
    Turn(profileTime);
    Look("card-without-photos");

    LetSpeak({1, 5});
    Turn(250);
    LeavePicture("BigScreen-dialog-growing");
    Turn(1200);
    Look("dialog");
    LetSpeak({5, 6});
    Turn(1650);
    LeavePicture("BigScreen-swords-drawn-back");
    Turn(150);
    Look("swords");

    SetStage(STAGE_SELECT);
    LetSpeak({});
    Look("choosing");
    SetStage(STAGE_RESULT);
    Look("nobody-matched");
    Match(5, 1);
    Turn(200);
    LeavePicture("BigScreen-couple-sliding");
    Turn(1550);
    Look("couple", u"AniContainer");
    for (const int32_t woman : {2, 3, 4})
        Match(woman + 4, woman);
    Turn(12'000);
    Look("couples");
    EXPECT_THAT(log.Take("QVLayout"), testing::IsEmpty());
}
