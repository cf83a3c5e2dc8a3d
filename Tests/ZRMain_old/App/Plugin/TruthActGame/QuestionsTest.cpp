#include "Tests/ZRMain_old/App/Plugin/TruthActGame/TruthGameTest.h"

#include "Platform/Core/Rects.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVRichEdit.h"
#include "Platform/Gui/Keys.h"

#include <cmath>

using namespace mavu::love;

namespace
{
class TruthQuestionsTest : public TruthGameTest
{
protected:
    TruthQuestionsTest()
    {
        Enter();
        Sell(2003, self, 30);
    }
    ~TruthQuestionsTest() override { FS::SetResourceFolder(u""); }

    static auto CountQuestionWindows() { return std::ranges::count(ListWindows(), "AskingQuesWindow"); }
};

class TruthLookTest : public testing::WithParamInterface<int32_t>, public TruthGameTest
{
protected:
    TruthLookTest() : TruthGameTest({.percent = GetParam()}) {}

    // Whatever is visible lies inside the part, and texts can be read to their end. Long names end in "…".
    void ExpectLegible(const ComPtr<IQVElement>& part, const ComPtr<IQVWin>& top)
    {
        const std::function<void(const ComPtr<IQVElement>&)> check = [&](const ComPtr<IQVElement>& element)
        {
            const RECT place = element->GetRectInWindow();
            if (!IsSeen(element) || place.IsEmpty() || Query<IQVWin>(element))
                return;
            // A row that must be scrolled to.
            if (const auto list = Query<IQVListView>(element->GetParent());
                list && place.bottom > list->GetRectInWindow().bottom)
                return;
            const auto label = Query<IQVText>(element);
            const std::string text = label ? Util::Convert::Utf8FromWS(label->GetText()) : "";
            EXPECT_EQ(IntersectRect(place, part->GetRectInWindow()), place)
                << Util::Convert::Utf8FromWS(element->GetName());
            if (!text.empty() && text != longName && text != longerName && label->IsEnabled())
            {
                EXPECT_GT(ContrastOfLastCharacter(*label, top), 2) << text;
            }
            std::ranges::for_each(element->GetChildren(), check);
        };
        std::ranges::for_each(part->GetChildren(), check);
    }

    const std::string longName = "Wolfgang Maximilian Featherstonehaugh-Cholmondeley";
    const std::string longerName = "Wilhelmina Alexandrina Montgomery-Wolstenholme of Northumberland";

private:
    // How much the picture changes with another last character: from 1, if the character is cut off or
    // covered, to 21 for black on white.
    static double ContrastOfLastCharacter(IQVText& label, const ComPtr<IQVWin>& top)
    {
        using namespace Util::QV::DPI;
        const auto brightnesses = [&, place = label.GetRectInWindow()]
        {
            GuiDriver eye(top);
            std::vector<double> all;
            for (int32_t y = ScaleY(place.top); y < ScaleY(place.bottom); ++y)
                for (int32_t x = ScaleX(place.left); x < ScaleX(place.right); ++x)
                    all.push_back(BrightnessOf(eye.GetPixel({x, y})));
            return all;
        };
        const std::u16string text = label.GetText();
        const auto before = brightnesses();
        label.SetText(text.substr(0, text.size() - 1) + (text.back() < 0x80 ? u'#' : u'田'));
        const auto after = brightnesses();
        label.SetText(text);

        double contrast = 1;
        for (size_t i = 0; i < before.size(); ++i)
            contrast = std::max({contrast, before[i] / after[i], after[i] / before[i]});
        return contrast;
    }
    static double BrightnessOf(uint32_t colour)
    {
        const auto light = [=](int shift) { return std::pow((colour >> shift & 0xFF) / 255.0, 2.2); };
        return 0.05 + 0.2126 * light(16) + 0.7152 * light(8) + 0.0722 * light(0);
    }
};
} // namespace

TEST_F(TruthQuestionsTest, OneWindowServesAllSeatsAndAsksTheGuestInItsHeader)
{
    for (const uint64_t guest : {2001, 2002})
        Sell(guest, rival, 10);
    OpenQuestions(1);
    EXPECT_FALSE(IsSeen(InQuestions(u"InputQuesFrm")));
    serverRoom.StandUp(2001);
    Click(u"BtnAsk");
    EXPECT_EQ(CountQuestionWindows(), 1);
    EXPECT_FALSE(IsSeen(OnSeat(1, u"truthGameState")));
    Click(InQuestions(u"BtnClose"));

    Click(u"BtnAsk");
    OpenQuestions(2);
    Click(InQuestions(u"BtnCommitQues"));
    const auto question = server.Asked<SubmitQuestionReq>(Command::SubmitQuestion);
    EXPECT_EQ(question.uid(), 2003u);
    EXPECT_EQ(question.question(), "");
    EXPECT_EQ(game->GetUserState(2003), ZRTruthState::Asking) << "a click too early has cost the question";
    Click(InQuestions(u"InputEdit"));
    GuiDriver(Questions()).Type(u"Why?");
    Click(InQuestions(u"BtnCommitQues"));
    EXPECT_EQ(game->GetUserState(2003), ZRTruthState::Asked);
}

TEST_F(TruthQuestionsTest, TheOpenWindowTurnsToWhomTheUserMayAskButNeverUnderAHandThatWrites)
{
    const auto shown = [this]
    {
        const auto box = InQuestions(u"InputQuesFrm");
        return TextIn(InQuestions(u"AnswerFrm"), u"AnswerName") + "|" +
               (IsSeen(box)
                    ? TextIn(box, u"price") + "|" +
                          Util::Convert::Utf8FromWS(box->FindByName<IQVRichEdit>(u"InputEdit")->GetText())
                    : "");
    };
    const auto name = [this](uint64_t uid) { return roomServer.FindUser(uid)->profile.name(); };
    Click(u"BtnAsk");
    GuiDriver(Questions()).Type(u"Why?");
    Sell(2001, self, 10);
    EXPECT_EQ(shown(), name(2003) + "|30|Why?");
    Click(u"AskGuest");
    EXPECT_EQ(shown(), name(2001) + "|10|");
    GuiDriver(Questions()).Type(u"Who?");
    Click(u"AskGuest");
    EXPECT_EQ(shown(), name(2001) + "|10|Who?") << "the same guest again";
    Click(InQuestions(u"BtnCommitQues"));
    EXPECT_EQ(shown(), name(2001) + "|");

    Sell(2002, self, 20);
    EXPECT_EQ(shown(), name(2002) + "|20|") << "nothing was being written";
    Click(InQuestions(u"InputEdit"));
    GuiDriver(Questions()).Type(u"When?");
    Click(InQuestions(u"BtnCommitQues"));
    const auto asked = server.Asked<SubmitQuestionReq>(Command::SubmitQuestion);
    EXPECT_EQ(name(asked.uid()) + " " + asked.question(), name(2002) + " When?");
    EXPECT_EQ(CountQuestionWindows(), 1);
}

TEST_F(TruthQuestionsTest, TheBoxToAskInStaysForAsLongAsTheRight)
{
    OpenQuestions(3);
    Sell(2001, rival, 10);
    EXPECT_TRUE(IsSeen(InQuestions(u"InputQuesFrm"))) << "another guest is on the screen";
    GuiDriver(Questions()).Type(u"Why?");
    Operate(2003, TRUTH_ACT_OP_QUESTION_FINISHED);
    EXPECT_FALSE(IsSeen(InQuestions(u"InputQuesFrm")));

    Sell(2003, self, 40);
    EXPECT_TRUE(IsSeen(InQuestions(u"InputQuesFrm")));
    EXPECT_EQ(Query<IQVRichEdit>(InQuestions(u"InputEdit"))->GetText(), u"") << "the old question would be asked again";
}

TEST_F(TruthQuestionsTest, TheAskButtonStaysAtTheSeatInReachAndGoesWithTheGuest)
{
    const auto offset = [](const ComPtr<IQVElement>& button, const ComPtr<IQVElement>& icon)
    {
        const RECT from = icon->GetScreenRect();
        const RECT to = button->GetScreenRect();
        return std::pair(to.left - from.left, to.top - from.top);
    };
    // The room knows of the game before its seats have their places.
    Leave();
    Enter();
    Turn(4000);
    const auto panel = center->GetRegion(ZRRegion::MiddlePanel);
    EXPECT_EQ(offset(panel->FindByName(u"BtnAsk"), OnSeat(3, u"truthGameState")), std::pair(23, 3));
    person.Move(OnSeat(3, u"head"));
    Turn(600);
    const auto brief = Find(u"UserBriefCtrl");
    ASSERT_TRUE(IsSeen(brief));
    EXPECT_EQ(std::ranges::count(panel->GetChildren(), u"BtnAsk", &IQVElement::GetName), 1);
    // The brief panel covers the seat's button, and has one of its own.
    ASSERT_TRUE(brief->FindByName(u"BtnAsk"));
    EXPECT_EQ(offset(brief->FindByName(u"BtnAsk"), brief->FindByName(u"truthGameState")), std::pair(23, 3));
    for (const SIZE size : {SIZE{1280, 720}, SIZE{1600, 900}, SIZE{1600, 700}, SIZE{1180, 700}})
    {
        hostWindow->SetSize(size.cx, size.cy);
        Turn();
        EXPECT_EQ(offset(panel->FindByName(u"BtnAsk"), OnSeat(3, u"truthGameState")), std::pair(23, 3))
            << size.cx << " x " << size.cy;
    }
    serverRoom.StandUp(2003);
    Turn();
    EXPECT_FALSE(Find(u"BtnAsk"));
    EXPECT_FALSE(IsSeen(Screen()));
}

TEST_F(TruthQuestionsTest, TheLibraryFollowsItsWindowAndClosesSoonAfterAPressBesideIt)
{
    Click(u"BtnAsk");
    const auto button = InQuestions(u"selectQuesLib");
    Click(button);
    Questions()->SetPos(100, 100);
    Turn();
    EXPECT_EQ(Library()->GetScreenRect().left, 144);
    EXPECT_EQ(Library()->GetScreenRect().bottom, Questions()->GetScreenRect().bottom - 95);
    Click(Library()->FindByName(u"BtnNextPage"));
    Turn(1000);
    ASSERT_TRUE(Library());
    Click(InQuestions(u"InputEdit"));
    Turn(170);
    EXPECT_TRUE(Library());
    Turn(20);
    EXPECT_FALSE(Library());

    // The press that has closed one library does not close the next.
    for (const bool isOpen : {true, false, true})
    {
        Click(button);
        EXPECT_EQ(bool(Library()), isOpen);
    }
    Turn(1000);
    ASSERT_TRUE(Library());
    Library()->Destroy();
    Click(button);
    EXPECT_NE(TextIn(LibraryRow(0), u"question"), "");
    GuiDriver(Questions()).Key(QVKey::Escape);
    EXPECT_FALSE(Library());
    ASSERT_TRUE(Questions()) << "what was written would be lost";
    Click(button);
    Click(InQuestions(u"BtnClose"));
    EXPECT_FALSE(Library());
}

TEST_F(TruthQuestionsTest, AWindowThatCannotBeBuiltLeavesNothingBehind)
{
    const std::u16string resources = folder.path + u"/Resources";
    std::filesystem::copy(FS::GetResourceFolder(), resources, std::filesystem::copy_options::recursive);
    FS::SetResourceFolder(resources);
    const std::u16string file = resources + u"/Layouts/TruthGame.xml";
    const std::string whole = *FS::ReadFile(file);
    const auto windows = ListWindows();
    for (const std::string name : {"AskingQuesWindow", "BtnClose", "QuestionListCtrl"})
    {
        // Each layout has a length of its own, by which the program notices that the file has changed.
        FS::WriteFile(file, std::string(whole).insert(whole.find("name=\"" + name + '"') + 6, name + "Not"));
        Click(u"BtnAsk");
        EXPECT_EQ(ListWindows(), windows) << name;
    }
    FS::WriteFile(file, whole);
    Click(u"BtnAsk");
    EXPECT_EQ(CountQuestionWindows(), 1);
}

INSTANTIATE_TEST_SUITE_P(At, TruthLookTest, bothDensities);

TEST_P(TruthLookTest, HasRoomForLongNamesAndTheLongestQuestion)
{
    const std::u16string question = u"如果明天醒来你发现自己回到了十八岁那年的夏天，你最想去见的人是谁，见了"
                                    u"面你又最想对那个人说些什么呢？";
    ASSERT_EQ(question.size(), 50u);
    Rename(rival, longName);
    Rename(2003, longerName);
    const auto look = [&](const std::string& name)
    {
        LeavePicture("Truth-" + name);
        SCOPED_TRACE(name);
        ExpectLegible(Screen(), Query<IQVWin>(hostWindow));
        for (const auto& open : {Questions(), Library()})
            if (open)
                ExpectLegible(open, open);
    };
    EnterAsHost();
    Start(2006);
    look("no-bid");
    Bid(rival, 4'000'000'000);
    Turn(12'000);
    look("auction");
    Operate(2006, TRUTH_ACT_OP_DONE);
    // Such a sum earns a movie. Wait until it is over.
    Turn(15'000);
    look("asking");
    Ask(rival, 2006, Util::Convert::Utf8FromWS(question));
    look("asked");
    Operate(2006, TRUTH_ACT_OP_QUESTION_FINISHED);

    Sell(2003, self, 30);
    for (const uint64_t guest : {2008, 2005})
        Sell(guest, 4002, 120);
    Ask(4002, 2008, "What would you take along to a very lonely island?");
    Click(u"BtnAsk");
    look("window");
    GuiDriver(Questions()).Type(question);
    Click(InQuestions(u"selectQuesLib"));
    look("library");
    Questions()->Close();
    Operate(2006, TRUTH_ACT_OP_2);
    hostWindow->SetSize(1180, 700);
    person.Move(OnSeat(6, u"head"));
    Turn(600);
    look("smallest");
}
