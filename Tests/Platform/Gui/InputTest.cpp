#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Private/Window.h"
#include "Platform/Gui/StandFor.h"
#include "Platform/Gui/Wait.h"
#include "Platform/Windows/System.h"
#include "Tests/Platform/Gui/GuiTest.h"

class InputTest : public GuiTest
{
protected:
    std::string heard;
};

TEST_F(InputTest, ThePointerEntersAndLeavesElementsWithTheirDescendants)
{
    Show(
        R"(<Frame name="Card" size="200,100" background="#333333"><Label name="Nick" size="100,20"/></Frame>)");
    for (const char16_t* name : {u"Card", u"Nick"})
    {
        const std::string text = Util::Convert::Utf8FromWS(name);
        listener.OnMessage(Find(name), QVMsg::MouseEnter,
                           [=, this](QVMessage&) { heard += "+" + text + " "; });
        listener.OnMessage(Find(name), QVMsg::MouseLeave,
                           [=, this](QVMessage&) { heard += "-" + text + " "; });
    }
    person->Move(POINT{50, 10});
    person->Move(POINT{150, 10});
    person->Move(POINT{50, 10});
    person->Move(POINT{350, 10});
    EXPECT_EQ(heard, "+Card +Nick -Nick +Nick -Nick -Card ");
}

TEST_F(InputTest, TabGoesThroughWhatTakesTheFocusAndKeysGoThere)
{
    Show(R"(<Button name="A" size="50,20"/><Button name="Off" disabled="1"/><Button hidden="1"/>
            <Frame><Button name="B" pos="60,0" size="50,20"/></Frame>)");
    for (const char16_t* name : {u"A", u"B"})
        listener.On(Find(name), QVEvent::Click, [=, this] { heard += char(*name); });
    person->Key(QVKey::Tab);
    person->Key(QVKey::Return);
    person->Key(QVKey::Tab);
    person->Key(QVKey::Space);
    person->Key(QVKey::Tab);
    EXPECT_TRUE(Find(u"A")->HasFocus());
    EXPECT_EQ(heard, "AB");

    listener.OnMessage(window, QVMsg::KeyDown,
                       [this](IQVElement* source, QVMessage& message)
                       {
                           heard += " " + std::to_string(message.key) + "<" +
                                    Util::Convert::Utf8FromWS(source->GetName());
                           message.handled = true;
                       });
    person->Key(QVKey::Return, QVMessage::Ctrl);
    EXPECT_EQ(heard, "AB 13<A") << "a window hears the keys of its content first";
}

TEST_F(InputTest, ATooltipWaitsForThePointerToRest)
{
    Show(
        R"(<Button name="Gift" size="50,50" tooltip="送礼物"/><Button name="Plain" pos="100,0" size="50,50"/>)");
    person->Move(Find(u"Gift"));
    Clock::Advance(400);
    person->Move(Find(u"Plain"));
    Clock::Advance(1000);
    EXPECT_EQ(person->GetTooltip(), u"") << "too short";
    person->Move(Find(u"Gift"));
    Clock::Advance(500);
    EXPECT_EQ(person->GetTooltip(), u"送礼物");
    EXPECT_GE(person->GetPopup()->GetScreenRect().top, Find(u"Gift")->GetScreenRect().bottom)
        << "it covers it";
    person->LeavePicture("Layer-tooltip");
    Find(u"Gift")->SetTooltip(u"送花");
    person->Move(POINT{10, 10});
    Clock::Advance(0);
    EXPECT_EQ(person->GetTooltip(), u"送花") << "it follows the element's text";
    person->Press();
    EXPECT_EQ(person->GetTooltip(), u"");
    person->Release();
}

TEST_F(InputTest, TheNearestElementWithACursorShowsIt)
{
    Show(
        R"(<Frame size="200,100" cursor="move" background="#333333"><Button name="Send" size="50,50"/><Label name="Nick" pos="60,0" size="50,20"/></Frame>)");
    person->Move(Find(u"Send"));
    EXPECT_EQ(person->GetCursor(), QVCursor::Hand);
    person->Move(Find(u"Nick"));
    EXPECT_EQ(person->GetCursor(), QVCursor::Move);
    listener.OnMessage(Find(u"Nick"), QVMsg::Cursor,
                       [](QVMessage& message)
                       {
                           message.cursor = QVCursor::Text;
                           message.handled = true;
                       });
    person->Move(Find(u"Nick"));
    EXPECT_EQ(person->GetCursor(), QVCursor::Text);
}

TEST_F(InputTest, ButtonsKeepTheirStates)
{
    Show(R"(<PushButton name="Gift" size="50,20"/>
            <CheckBox name="Male" group="sex" pos="0,30" size="50,20"/><CheckBox name="Female" group="sex" pos="0,60" size="50,20"/>
            <ComboButton name="Music" pos="0,90" size="100,20"/>)");
    const auto gift = Find<IQVPushButton>(u"Gift");
    listener.On(gift, QVEvent::PushedChange,
                [&](IKZData* data) { heard += data->GetNumber<int>("bPushed") ? "down " : "up "; });
    person->Click(u"Gift");
    person->Click(u"Gift");
    gift->SetPushed(true);
    EXPECT_EQ(heard, "down up ") << "code raises no event";

    heard.clear();
    for (const char16_t* name : {u"Male", u"Female"})
        listener.On(Find(name), QVEvent::CheckedChange, [=, this] { heard += char(*name); });
    person->Click(u"Male");
    person->Click(u"Female");
    person->Click(u"Female");
    EXPECT_EQ(heard, "MF");
    EXPECT_FALSE(Find<IQVCheckBox>(u"Male")->IsChecked());
    EXPECT_TRUE(Find<IQVCheckBox>(u"Female")->IsChecked());

    heard.clear();
    listener.On(Find(u"Music"), QVEvent::MainClick, [this] { heard += "main "; });
    listener.On(Find(u"Music"), QVEvent::DropDownClick, [this] { heard += "list "; });
    person->Click(u"Music");
    person->Move(POINT{95, 100});
    person->Press();
    person->Release();
    EXPECT_EQ(heard, "main list ");
}

TEST_F(InputTest, TheSecondHalfOfADoubleClickIsForWhatTheFirstMetAndForNoCarefulButton)
{
    Show(
        R"(<Button name="Plain" size="50,20" careful="1"/><Button name="Stage" pos="60,0" size="50,20" careful="1"/>
            <Button name="Next" pos="120,0" size="50,20"/><Button name="First" pos="120,0" size="50,20"/>
            <Button name="Any" pos="180,0" size="50,20"/>)");
    for (const char16_t* name : {u"Plain", u"Stage", u"Next", u"First", u"Any"})
        listener.On(Find(name), QVEvent::Click,
                    [=, this]
                    {
                        heard += char(*name);
                        for (const char16_t* changing : {u"Stage", u"Any"})
                            Find<IQVButton>(changing)->SetText(Util::Convert::WSFromUtf8(heard));
                        Find(u"First")->SetHidden(*name == 'F');
                    });
    for (const char16_t* name : {u"Plain", u"Stage", u"Any", u"First"})
        person->DoubleClick(Find(name));
    EXPECT_EQ(heard, "PSAAF");
    person->Click(Find(u"Next"));
    EXPECT_EQ(heard, "PSAAFN");

    heard.clear();
    person->pause = 0; // the test itself moves the clock
    for (const char16_t* name : {u"First", u"Plain"})
    {
        Clock::Advance(1000);
        for (int click = 0; click < 9; ++click, Clock::Advance(250))
            person->Click(Find(name));
    }
    EXPECT_EQ(heard, "FNFPPP") << "who goes on for a second means what is there";
}

TEST_F(InputTest, APressIsForWhatWasThereWhenTheHandSetOut)
{
    uint64_t who = 0;
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"it is about somebody else", [&] { StandFor(Find(u"Row"), ++who); }},
        {"it has come on", [this] { Find(u"Row")->SetEnabled(false), Find(u"Row")->SetEnabled(true); }},
        {"it was waiting", [this] { (void)WaitWith({Find(u"Up").Get()}); }},
        {"it has come into sight", [this] { Find(u"Row")->SetHidden(true), Find(u"Row")->SetHidden(false); }},
        {"its window has come", [this] { window->SetHidden(true), window->SetHidden(false); }}};
    for (const auto& [what, change] : changes)
    {
        SCOPED_TRACE(what);
        Show(R"(<Frame name="Row" size="200,100"><Button name="Up" size="50,20"/></Frame>)");
        int clicks = 0;
        listener.On(Find(u"Up"), QVEvent::Click, [&] { ++clicks; });
        person->pause = 0; // the test itself moves the clock
        const auto clickAfter = [&](uint64_t milliseconds)
        {
            Clock::Advance(milliseconds);
            person->Click(u"Up");
            return clicks;
        };
        EXPECT_EQ(clickAfter(1000), 1);
        Clock::Advance(1000);
        change();
        EXPECT_EQ(clickAfter(reactionTime - 1), 1);
        EXPECT_EQ(clickAfter(1000), 2);
        change();
        EXPECT_EQ(clickAfter(reactionTime + 1), 2) << "quick presses belong to what the first one met";
        Clock::Advance(1000);
        change();
        EXPECT_EQ(clickAfter(reactionTime), 3);

        Clock::Advance(1000);
        person->Press();
        change();
        Clock::Advance(1000);
        person->Release();
        EXPECT_EQ(clicks, 3) << "it has changed under the button";
    }
}

TEST_F(InputTest, WhoeverTypesDoesNotMeanABoxThatComesUpMeanwhile)
{
    for (const bool isFocused : {false, true})
    {
        SCOPED_TRACE(isFocused);
        Show(R"(<Button name="Pay" size="50,20"/>)", R"(size="400,300" default="Pay")");
        int paid = 0;
        listener.On(Find(u"Pay"), QVEvent::Click, [&] { ++paid; });
        person->pause = 0; // the test itself moves the clock
        const auto payAfter = [&](uint64_t milliseconds, int keys = 0)
        {
            Clock::Advance(milliseconds);
            for (; keys; --keys, Clock::Advance(200))
                person->Key(QVKey::Left);
            person->Key(QVKey::Return);
            return paid;
        };
        Clock::Advance(1000);
        person->Key(QVKey::Left);
        Clock::Advance(200);
        window->SetHidden(true);
        window->SetHidden(false);
        if (isFocused)
            Find(u"Pay")->SetFocus();
        EXPECT_EQ(payAfter(200, 9), 0);
        EXPECT_EQ(payAfter(GetDoubleClickTime() + 1), 1);

        Clock::Advance(1000);
        window->SetHidden(true);
        window->SetHidden(false);
        if (isFocused)
            Find(u"Pay")->SetFocus();
        EXPECT_EQ(payAfter(reactionTime - 1), 1) << "it has just come up";
        EXPECT_EQ(payAfter(1000, 9), 2) << "typed into the box itself";
    }
}

TEST_F(InputTest, WhoeverComposesIsTypingToo)
{
    Show(R"(<Edit name="Chat" size="200,28"/>)");
    person->Click(u"Chat");
    loop.RunPending(); // the window comes to the front
    Clock::Advance(1000);
    person->Compose(u"ni");
    Clock::Advance(100);
    const auto box = Util::QV::CreateElementByXtml<IQVWin>(WriteLayout(
        R"(<StandardWin name="Box" size="200,100" default="Pay"><Button name="Pay" size="50,20"/></StandardWin>)",
        u"Box"));
    int paid = 0;
    listener.On(box->FindByName(u"Pay"), QVEvent::Click, [&] { ++paid; });
    box->Show();
    GuiDriver atBox(box);
    atBox.pause = 0; // the test itself moves the clock
    for (const uint32_t key : {QVKey::Left, QVKey::Return})
    {
        Clock::Advance(200);
        atBox.Key(key);
    }
    EXPECT_EQ(paid, 0);
    box->Destroy();
}

TEST_F(InputTest, APressIsForWhatStoodAtItsPlace)
{
    struct Case
    {
        const char* what;
        std::string_view whatIsHit; // a moment after the move, and later
        std::function<void()> move;
    };
    const Case cases[] = {
        {"the row above has gone", ".S", [this] { Find(u"First")->SetHidden(true); }},
        {"the list has moved up a little", ".S", [this] { Find(u"List")->SetPos(0, -15); }},
        {"it has moved, and is still there", "FF", [this] { Find(u"List")->SetPos(5, 5); }},
        {"it stands still in a list that grows upwards", "FF",
         [this]
         {
             Find(u"List")->SetRect({0, -40, 100, 60});
             Find(u"Above")->SetHidden(false);
         }},
    };
    for (const auto& [what, whatIsHit, move] : cases)
    {
        SCOPED_TRACE(what);
        Show(R"(<Panel name="List" orient="V" size="100,100"><Frame name="Above" size="50,40" hidden="1"/>
                <Button name="First" size="50,20"/><Button name="Second" size="50,20"/></Panel>)");
        for (const char16_t* name : {u"First", u"Second"})
            listener.On(Find(name), QVEvent::Click, [=, this] { heard.back() = char(*name); });
        person->pause = 0; // the test itself moves the clock
        heard.clear();
        Clock::Advance(1000);
        move();
        for (const uint64_t wait : {reactionTime - 1, uint64_t(1000)})
        {
            Clock::Advance(wait);
            heard += '.';
            person->Move(POINT{25, 10});
            person->Press();
            person->Release();
        }
        EXPECT_EQ(heard, whatIsHit);
    }
}

TEST_F(InputTest, ADoubleClickIsForNothingThatCameUnderItAndMovesOn)
{
    Show(R"(<Button name="Passing" pos="0,40" size="50,20"/>)");
    const auto passing = Find(u"Passing");
    listener.On(passing, QVEvent::Click, [this] { heard += 'P'; });
    person->pause = 0; // the test itself moves the clock
    Clock::Advance(1000);
    for (const int32_t top : {7, 6, 5, 4, 3, 2, 1, 0})
    {
        passing->SetPos(0, top);
        if (top == 7 || top == 0)
        {
            person->Move(POINT{25, 10});
            person->Press();
            person->Release();
        }
        Clock::Advance(50);
    }
    EXPECT_EQ(heard, "");
}

TEST_F(InputTest, APressIsForWhatLayOnTop)
{
    const std::pair<const char16_t*, std::string_view> covers[] = {{u"Panel", "SSP.S"},
                                                                   {u"Picture", "SSSSS"}};
    for (const auto& [name, whatIsHit] : covers)
    {
        Show(R"(<Button name="Seat" size="100,100">
                    <Image name="Picture" size="100,100" background="#333333" hidden="1"/></Button>
                <Frame name="Panel" size="100,100" hidden="1"><Button name="Pay" size="100,100"/></Frame>)");
        for (const char16_t* button : {u"Seat", u"Pay"})
            listener.On(Find(button), QVEvent::Click, [=, this] { heard.back() = char(*button); });
        const auto cover = Find(name);
        person->pause = 0; // the test itself moves the clock
        heard.clear();
        const auto clickAfter = [&](uint64_t milliseconds, bool isHiddenMeanwhile)
        {
            Clock::Advance(milliseconds);
            heard += '.';
            person->Move(POINT{50, 50});
            person->Press();
            cover->SetHidden(isHiddenMeanwhile);
            person->Release();
        };
        clickAfter(1000, false);
        Clock::Advance(1000);
        cover->SetHidden(true);
        Clock::Advance(1000);
        cover->SetHidden(false);
        clickAfter(reactionTime - 1, false);
        clickAfter(1000, false);
        Clock::Advance(1000);
        cover->SetHidden(true);
        clickAfter(reactionTime - 1, true);
        clickAfter(1000, true);
        EXPECT_EQ(heard, whatIsHit);
    }
}

TEST_F(InputTest, APressOnAWindowThatHasJustGoneIsNotForWhatLayBelow)
{
    Show(R"(<Button name="Pay" size="400,300"/>)");
    int paid = 0;
    listener.On(Find(u"Pay"), QVEvent::Click, [&] { ++paid; });
    const auto menu = Make<IQVPopupWin>();
    menu->SetOwner(window);
    menu->SetSize(100, 100);
    person->pause = 0; // the test itself moves the clock
    const auto clickAfterMenu = [&](POINT place, uint64_t milliseconds)
    {
        const RECT around = window->GetScreenRect();
        menu->Show();
        menu->MoveToScreen(around.left, around.top);
        Clock::Advance(1000);
        menu->SetHidden(true);
        Clock::Advance(milliseconds);
        person->Move(place);
        person->Press();
        person->Release();
        menu->SetHidden(false);
        return paid;
    };
    EXPECT_EQ(clickAfterMenu({50, 50}, reactionTime - 1), 0);
    EXPECT_EQ(clickAfterMenu({50, 50}, 1000), 1);
    EXPECT_EQ(clickAfterMenu({200, 50}, reactionTime - 1), 2) << "it lay beside the menu";
    person->Move(POINT{50, 50});
    person->Press();
    person->Release();
    EXPECT_EQ(paid, 3) << "the press beside it has closed the menu";
    menu->Destroy();
}

TEST_F(InputTest, NobodyNeedsTimeToSeeWhatTheyClosedOrTurnedOnThemselves)
{
    Show(
        R"(<Button name="Seat" size="400,300" disabled="1"/><Frame name="Panel" size="400,300" hidden="1"/>)");
    const auto menu = Make<IQVPopupWin>();
    menu->SetOwner(window);
    menu->SetSize(400, 300);
    menu->SetAutoHide(true);
    const auto panel = Find(u"Panel");
    listener.On(Find(u"Seat"), QVEvent::Click, [this] { heard += 'S'; });
    listener.OnMessage(panel, QVMsg::LeftClick,
                       [&](QVMessage&) { panel->SetHidden(true), Find(u"Seat")->SetEnabled(true); });
    GuiDriver inMenu(menu);
    const std::pair<ComPtr<IQVElement>, std::function<void()>> closings[] = {
        {panel, [&] { person->Press(), person->Release(); }}, {menu, [&] { inMenu.Key(QVKey::Escape); }}};
    for (const auto& [opened, close] : closings)
    {
        opened->SetHidden(false);
        const RECT around = window->GetScreenRect();
        menu->MoveToScreen(around.left, around.top);
        Clock::Advance(1000);
        person->pause = inMenu.pause = 0; // the test itself moves the clock
        person->Move(POINT{50, 50});
        close();
        EXPECT_TRUE(opened->IsHidden());
        Clock::Advance(reactionTime - 1);
        person->Move(POINT{200, 50});
        person->Press();
        person->Release();
    }
    EXPECT_EQ(heard, "SS");
    menu->Destroy();
}

TEST_F(InputTest, AQuickChoiceFromWhatUsersHaveOpenedThemselvesCounts)
{
    Show(R"(<Button name="Open" size="50,20"/><Button name="Seat" pos="100,0" size="100,100"/>
            <Frame name="List" pos="200,50" size="100,100" hidden="1"><Button name="Gift" size="100,100"/></Frame>)");
    const auto menu = Make<IQVPopupWin>();
    menu->SetOwner(window);
    menu->SetSize(400, 300);
    const auto item = Make<IQVButton>();
    item->SetSize(100, 100);
    item->Create(menu);
    const auto list = Find(u"List");
    const auto open = [&] { list->SetHidden(false), list->SetPos(100, 0), menu->Show(); };
    listener.On(Find(u"Open"), QVEvent::Click, open);
    for (const auto& [button, sign] : {std::pair(Find(u"Seat"), 'S'), {Find(u"Gift"), 'G'}, {item, 'I'}})
        listener.On(button, QVEvent::Click, [=, this] { heard += sign; });
    GuiDriver inMenu(menu);
    person->pause = inMenu.pause = 0; // the test itself moves the clock
    for (const auto& [isByUser, isMenu] : {std::pair(true, true), {true, false}, {false, true}})
    {
        list->SetHidden(true);
        menu->SetHidden(true);
        menu->SetAutoHide(isMenu); // a box stays
        list->SetPos(200, 50);
        Clock::Advance(1000);
        isByUser ? person->Click(u"Open") : open();
        Clock::Advance(reactionTime / 2);
        heard += '.';
        inMenu.Click(item);
        person->Click(u"Gift");
    }
    EXPECT_EQ(heard, ".IG.G.S");
    menu->Destroy();
}

TEST_F(InputTest, NobodyDragsWithAButtonWhoseReleaseTheDesktopHasKept)
{
    Show(R"(<Frame name="Lines" size="200,200" background="#333333"/>)");
    uint32_t flags = 0;
    listener.OnMessage(Find(u"Lines"), QVMsg::MouseMove, [&](QVMessage& message) { flags = message.flags; });
    person->Move(POINT{20, 20});
    person->Press();
    person->Move(POINT{30, 30});
    EXPECT_EQ(flags, QVMessage::LeftButton);
    QVWindow::Of(*window).input.Abandon();
    person->Move(POINT{40, 40});
    EXPECT_EQ(flags, 0u);
}

TEST_F(InputTest, WhatIsOutOfReachHasNoFocusAndTakesNoKeys)
{
    const std::function<void()> ways[] = {
        [this] { Find(u"Pay")->SetHidden(true); },    [this] { Find(u"Pay")->SetEnabled(false); },
        [this] { Find(u"Panel")->SetHidden(true); },  [this] { Find(u"Panel")->SetEnabled(false); },
        [this] { Find(u"Cover")->SetHidden(false); },
    };
    for (const auto& takeAway : ways)
    {
        Show(R"(<Frame name="Panel"><Button name="Pay" size="50,20"/></Frame>
                <Frame name="Cover" size="100,100" background="#333333" hidden="1"/>
                <Button name="Other" pos="200,0" size="50,20"/>)",
             R"(size="400,300" default="Pay")");
        int paid = 0;
        listener.On(Find(u"Pay"), QVEvent::Click, [&] { ++paid; });
        person->Key(QVKey::Return);
        person->Key(QVKey::Tab);
        person->Key(QVKey::Space);
        EXPECT_EQ(paid, 2) << "as the default button, and with the focus";

        takeAway();
        person->Key(QVKey::Space);
        EXPECT_FALSE(Find(u"Pay")->HasFocus());
        Find(u"Pay")->SetFocus();
        person->Key(QVKey::Return);
        EXPECT_EQ(paid, 2);
        for (int tab = 0; tab < 2; ++tab)
        {
            person->Key(QVKey::Tab);
            EXPECT_TRUE(Find(u"Other")->HasFocus());
        }
    }
}

TEST_F(InputTest, WhatIsScrolledOutOfSightIsStillATabStop)
{
    Show(
        R"(<ScrollView size="100,50"><Frame size="100,200"><Button name="Far" pos="0,150" size="50,20"/></Frame></ScrollView>
            <Frame pos="0,50" size="100,200" background="#333333"/>)");
    person->Key(QVKey::Tab);
    EXPECT_TRUE(Find(u"Far")->HasFocus());
}
