#include "Platform/Core/Files.h"
#include "Platform/Core/StringTable.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/ZRMain_old/App/Plugin/ActivityLayer/ActivityTest.h"
#include "ZRMain_old/App/Plugin/SignInActivity/ZRSignInActivityPlugin.h"

using namespace testing;
using SignInTest = ActivityTest;

TEST_F(SignInTest, TheTipPointsToTheEntryOnceInALifeAndTakesNoClicksBesideItsBubble)
{
    FillRoom();
    EnterWithSignIn();
    hostWindow->SetRect({100, 50, 1400, 800});
    const auto tip = Find(u"TipsWindow");
    ASSERT_TRUE(IsSeen(tip));
    const RECT place = tip->GetScreenRect();
    EXPECT_EQ((POINT{(place.left + place.right) / 2, place.top}), (POINT{100, 50}));
    const RECT pointer = Find(u"Pointer")->GetRectInWindow();
    EXPECT_TRUE(Find(u"SignButton")->GetRectInWindow().Contains({pointer.left + 7, pointer.bottom + 8}))
        << "the entry has moved: SignInActivity.xml must follow it";
    EXPECT_LE(Find(u"Bubble")->GetRectInWindow().right, Find(u"ProfileFrm")->GetRectInWindow().right + 14)
        << "it reaches out of the left column";
    EXPECT_GT(Find(u"Bubble")->GetRectInWindow().left, Find(u"currency")->GetRectInWindow().right)
        << "it covers the balance";
    LeavePicture("SignIn-tip");

    person.Click(u"SignButton");
    EXPECT_THAT(Windows(), SizeIs(1));
    person.Click(tip->FindByName(u"BtnClose"));
    EXPECT_TRUE(tip->IsDestroyed());

    Leave();
    EXPECT_THAT(Windows(), IsEmpty());
    EnterWithSignIn();
    EXPECT_TRUE(IsSeen(Find(u"SignTxt")));
    EXPECT_FALSE(Find(u"TipsWindow"));
}

TEST_F(SignInTest, KeepsAwayFromAutomaticTestsAndWaitsForTheGuide)
{
    Switch("AutoTest=1");
    EnterWithSignIn();
    EXPECT_FALSE(IsSeen(Find(u"SignButton")) || Find(u"TipsWindow"));
    Leave();

    Switch("AutoTest=0");
    Enter();
    const auto guide = center->GetRegion(ZRRegion::NewbieGuide);
    guide->SetHidden(false);
    signIn.Join(center);
    hostWindow->SetSize(1300, 740);
    EXPECT_FALSE(IsSeen(Find(u"SignButton")) || Find(u"TipsWindow"));
    guide->SetHidden(true);
    EXPECT_TRUE(IsSeen(Find(u"SignButton")) && Find(u"TipsWindow"));
    Leave();
    EXPECT_FALSE(Find(u"TipsWindow"));
}

TEST_F(SignInTest, ThePageResizesAndClosesItsWindowAndCanDoNothingElse)
{
    KZSetString(u"URL_SignInActivity", u"platform", Util::Convert::WSFromUtf8(Page()));
    EnterWithSignIn();
    person.Click(u"SignButton");
    const auto opened = Windows().at(0);
    EXPECT_EQ(opened->GetCaption(), u"每日签到");
    PageDriver page(opened);
    EXPECT_EQ(page.Run("window.mark = 1; typeof ShowWindows"), "undefined");
    requests.clear();
    person.Click(u"SignTxt");
    EXPECT_EQ(AwaitRequest("/test/0"), signedIn);
    EXPECT_EQ(page.Run("typeof mark"), "undefined");
    EXPECT_THAT(Windows(), ElementsAre(opened));

    const SIZE most = hostWindow->GetSize();
    const std::pair<const char*, SIZE> cases[] = {
        {"'x', '400', '300px'", {400, 300}}, {"'x', '0', '200'", {400, 300}},
        {"'x', 'abc', '200'", {400, 300}},   {"'x', '-5', '200'", {400, 300}},
        {"'500', '200'", {400, 300}},        {"'x', 500, 200", {400, 300}},
        {"'', '30000', '50'", {most.cx, 50}},   {"'', '50', '4294967297'", {50, most.cy}}};
    for (const auto& [arguments, size] : cases)
    {
        page.Run(std::string("ResizeWindow(") + arguments + ")");
        EXPECT_EQ(opened->GetSize(), size) << arguments;
        EXPECT_EQ(opened->GetRect().bottom, hostWindow->GetRect().bottom);
    }

    page.Run("CloseWindow(); CloseWindow(1)");
    Turn();
    page.Run("CloseWindow(''); CloseWindow('')");
    Turn(9);
    EXPECT_FALSE(opened->IsDestroyed());
    Turn(1);
    EXPECT_TRUE(opened->IsDestroyed());
    person.Click(u"SignButton");
    GuiDriver(Windows().at(0)).Click(u"BtnClose");
    EXPECT_THAT(Windows(), IsEmpty());
}

TEST_F(SignInTest, ThePageNeverComesFromTheCache)
{
    HttpReceiver site;
    KZSetString(u"URL_SignInActivity", u"platform", site.Url("/days"));
    EnterWithSignIn();
    for (const std::string day : {"Monday", "Tuesday"})
    {
        site.Answer("/days", {.headers = "Content-Type: text/html\r\nCache-Control: max-age=3600\r\n",
                              .body = "<p>" + day});
        person.Click(u"SignButton");
        EXPECT_EQ(PageDriver(Windows().at(0)).GetText("p"), day);
        Windows().at(0)->Close();
    }
}

TEST_F(SignInTest, AWindowThatLacksAPartIsNotKeptAndTheNextTryIsFree)
{
    Enter();
    const std::u16string file = folder.path + u"/Broken.xml";
    FS::WriteFile(file, R"(<layouts>
        <StandardWin name="NoButton"><Frame name="PageFrame"/></StandardWin>
        <StandardWin name="NoPage"><Button name="BtnClose"/></StandardWin></layouts>)");
    const auto control = Make<SignInActivityCtrl>();
    for (const char16_t* node : {u"|Missing", u"|NoButton", u"|NoPage"})
        EXPECT_EQ(control->Create(hostWindow, file + node), E_FAIL);
    EXPECT_THAT(person.GetOwned(), IsEmpty());
    EXPECT_THAT(log.Take("SignInActivity"), SizeIs(2));

    const std::u16string good = u"platformxtml:SignInActivity\\SignInActivity.xml|ActivityWindow";
    EXPECT_EQ(control->Create(hostWindow, good), S_OK);
    EXPECT_EQ(control->Create(hostWindow, good), E_FAIL);
}
