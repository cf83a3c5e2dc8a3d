#include "Platform/Core/Clock.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVMenu.h"
#include "Platform/Gui/IQVTipWin.h"
#include "Platform/Gui/Keys.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>

class WindowTest : public GuiTest
{
protected:
    template <class Kind>
    ComPtr<Kind> OpenOver(POINT screen = {50, 50})
    {
        auto other = Make<Kind>();
        other->Create(window);
        other->SetBackgroundColor(0xFFFFFFFF);
        other->SetSize(100, 100);
        other->MoveToScreen(screen.x, screen.y);
        other->Show();
        return other;
    }
    void Note(IQVElement* element, std::initializer_list<uint32_t> events)
    {
        for (const uint32_t event : events)
            listener.On(element, event, [=, this] { heard += std::to_string(event) + " "; });
    }

    std::string heard;
};

TEST_F(WindowTest, ClosesUnlessAListenerRefuses)
{
    Show(R"(<Button name="closebutton" size="20,20"/>)");
    Note(window, {QVEvent::Closed});
    bool refuse = true;
    listener.On(window, QVEvent::Closing,
                [&](IKZData* answer)
                {
                    heard += "256 ";
                    answer->Set("bCancelClose", refuse);
                });
    listener.OnDestroyed(window, [&] { heard += "gone "; });
    person->Click(u"closebutton");
    EXPECT_EQ(heard, "256 ");
    EXPECT_TRUE(window->IsShown());
    refuse = false;
    person->Click(u"closebutton");
    EXPECT_EQ(heard, "256 256 4098 gone ");
    EXPECT_FALSE(window->IsShown());
}

TEST_F(WindowTest, WhatTheScreenTellsAfterItsEndDoesNoHarm)
{
    Show("");
    QWidget* const surface = QWidget::find(WId(window->GetHandle()));
    person = nullptr;
    window->Destroy();
    window = nullptr;
    QEvent leave(QEvent::Leave);
    QCoreApplication::sendEvent(surface, &leave);
}

TEST_F(WindowTest, TakesItsOwnWindowsWithIt)
{
    Show("");
    const auto popup = OpenOver<IQVPopupWin>();
    listener.On(popup, QVEvent::Closing, [](IKZData* answer) { answer->Set("bCancelClose", 1); });
    EXPECT_FALSE(popup->Close());
    window->Close();
    EXPECT_TRUE(popup->IsDestroyed());
    EXPECT_FALSE(popup->IsShown());
}

TEST_F(WindowTest, GivesTheKeysBackToTheOneThatHadThem)
{
    Show("");
    const auto lottery = OpenOver<IQVStandardWin>();
    const auto card = OpenOver<IQVStandardWin>();
    lottery->Activate();
    loop.RunPending();
    const auto recharge = OpenOver<IQVStandardWin>();
    loop.RunPending();
    for (const auto& [closing, next] : {std::pair(recharge, lottery), {lottery, card}})
    {
        GuiDriver(closing).Key(QVKey::Escape);
        loop.RunPending();
        EXPECT_TRUE(closing->IsDestroyed());
        EXPECT_EQ(QApplication::activeWindow(), QWidget::find(WId(next->GetHandle())));
    }
}

TEST_F(WindowTest, AModalRunGoesOnTurningAndGivesTheResult)
{
    Show(R"(<Button name="Below" size="100,50"/>)");
    Note(Find(u"Below"), {QVEvent::Click});
    const auto box = OpenOver<IQVStandardWin>();
    const auto inner = OpenOver<IQVStandardWin>();
    std::string order;
    loop.PostTask(
        [&]
        {
            person->Click(u"Below"); // out of reach
            loop.PostTask(
                [&]
                {
                    order += "box closes, ";
                    box->Close(2); // before the one that was opened later
                    order += "inner closes, ";
                    inner->Close(1);
                });
            order += "inner gave " + std::to_string(inner->ShowModal(window)) + ", ";
        });
    order += "box gave " + std::to_string(box->ShowModal(window));
    EXPECT_EQ(order, "box closes, inner closes, inner gave 1, box gave 2");
    EXPECT_EQ(heard, "");
    person->Click(u"Below");
    EXPECT_EQ(heard, "4099 ");
}

TEST_F(WindowTest, TheEndOfTheLoopEndsAllModalRunsAndNoNewOneBegins)
{
    Show("");
    const auto outer = OpenOver<IQVStandardWin>();
    const auto inner = Make<IQVStandardWin>();
    const auto late = Make<IQVStandardWin>();
    loop.PostTask(
        [&]
        {
            loop.PostTask([&] { loop.End(); });
            EXPECT_EQ(inner->ShowModal(), 0);
            EXPECT_EQ(late->ShowModal(), 0);
        });
    EXPECT_EQ(outer->ShowModal(), 0);
    EXPECT_TRUE(outer->IsDestroyed() && inner->IsDestroyed() && late->IsDestroyed());
}

TEST_F(WindowTest, WhatAModalWindowOpensTakesInputAndNothingHiddenBlocks)
{
    Show(R"(<Button name="Below" size="100,50"/>)");
    Note(Find(u"Below"), {QVEvent::Click});
    const auto card = OpenOver<IQVPopupWin>();
    const auto page = Make<IQVStandardWin>();
    page->Create(nullptr);
    page->SetParent(card);
    const auto openMenu = [&]
    {
        const auto menu = Make<IQVMenu>();
        Note(menu->AddItem(u"0", u"举报"), {QVEvent::MenuItemClick});
        menu->Popup({60, 60}, card);
        menu->SetOwner(page);
        return menu;
    };
    loop.PostTask(
        [&]
        {
            GuiDriver(openMenu()).Click(u"0");
            const auto menu = openMenu();
            person->Click(u"Below");
            EXPECT_TRUE(menu->IsDestroyed()) << "a press on a blocked window is one beside it";
            EXPECT_EQ(heard, "102 ");

            card->Hide();
            person->Click(u"Below");
            EXPECT_EQ(heard, "102 4099 ");
            card->Show();
            card->SetAutoHide(true);
            person->Click(u"Below"); // ends the run: nobody could, once the card is out of sight
        });
    card->ShowModal();
    EXPECT_EQ(heard, "102 4099 ");
}

TEST_F(WindowTest, AKeyThatIsHeldPressesAButtonOnce)
{
    Show(R"(<Button name="Pay" size="100,50"/>)", R"(size="400,300" default="Pay")");
    Note(Find(u"Pay"), {QVEvent::Click});
    Clock::Advance(1000); // to see it
    const auto hold = [this](Qt::Key key)
    {
        for (const bool isRepeat : {false, true, true})
        {
            QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier, {}, isRepeat);
            QCoreApplication::sendEvent(QWidget::find(WId(window->GetHandle())), &press);
        }
        return std::exchange(heard, "");
    };
    EXPECT_EQ(hold(Qt::Key_Return), "4099 ") << "as the default button";
    Find(u"Pay")->SetFocus();
    EXPECT_EQ(hold(Qt::Key_Return), "4099 ");
    EXPECT_EQ(hold(Qt::Key_Space), "4099 ");
}

TEST_F(WindowTest, OpensOverItsOwnerUnlessItWasGivenAPlace)
{
    Show("");
    window->SetPos(40, 60);
    const auto box = Make<IQVStandardWin>();
    box->Create(window);
    box->SetSize(100, 100);
    box->Show();
    EXPECT_EQ(box->GetScreenRect(), (RECT{190, 160, 290, 260}));
    EXPECT_EQ(OpenOver<IQVStandardWin>({0, 0})->GetScreenRect(), (RECT{0, 0, 100, 100}));
}

TEST_F(WindowTest, TheDesktopListsItByItsCaptionOrThatOfItsOwner)
{
    Show("");
    window->SetCaption(u"Room");
    const auto box = OpenOver<IQVStandardWin>();
    const auto title = [&] { return QWidget::find(WId(box->GetHandle()))->windowTitle(); };
    EXPECT_EQ(title(), "Room");
    box->SetCaption(u"Box");
    EXPECT_EQ(title(), "Box");

    const auto popup = Make<IQVPopupWin>();
    popup->Create(nullptr);
    popup->SetAutoHide(true);
    popup->Show();
    EXPECT_EQ(QWidget::find(WId(popup->GetHandle()))->windowTitle(), "Room") << "its owner is found late";
}

TEST_F(WindowTest, APopupHearsOfPressesBesideItAndLeavesUnlessAListenerRefuses)
{
    Show("");
    const auto popup = OpenOver<IQVPopupWin>();
    listener.OnMessage(popup, QVMsg::LeftDown,
                       [this](IQVElement* source, QVMessage&)
                       { heard += source->GetOwnerWin() == source ? "beside " : "? "; });
    bool refuse = false;
    listener.On(popup, QVEvent::PopupHiding, [&](IKZData* answer) { answer->Set("bCancelHide", refuse); });
    Note(popup, {QVEvent::PopupHidden});
    person->Click(window);
    EXPECT_EQ(heard, "beside ");
    EXPECT_TRUE(popup->IsShown()) << "it stays by itself";

    popup->SetAutoHide(true);
    refuse = true;
    person->Click(window);
    EXPECT_TRUE(popup->IsShown());
    refuse = false;
    person->Click(window);
    EXPECT_FALSE(popup->IsShown());
    EXPECT_EQ(heard, "beside beside beside 481 ");

    popup->Show();
    GuiDriver(popup).Key(QVKey::Escape);
    EXPECT_FALSE(popup->IsShown());
}

TEST_F(WindowTest, APopupIsLeftOnlyWhenTheInputStaysAway)
{
    Show("");
    const auto popup = OpenOver<IQVPopupWin>();
    popup->SetAutoHide(true);
    loop.RunPending();
    for (const ComPtr<IQVWin>& last : {ComPtr<IQVWin>(popup), window})
    {
        for (const ComPtr<IQVWin>& next : {window, last})
        {
            next->Activate();
            loop.RunPending();
        }
        EXPECT_TRUE(popup->IsShown());
        Clock::Advance(1000);
        EXPECT_EQ(popup->IsShown(), last == popup);
    }
}

// The desktop may show the pop-up late: then the second half still meets the window below.
TEST_F(WindowTest, ADoubleClickDoesNotCloseThePopupThatItOpens)
{
    Show(R"(<Button name="Open" size="50,50"/>)");
    const auto popup = OpenOver<IQVPopupWin>({300, 200});
    popup->Hide();
    popup->SetAutoHide(true);
    listener.On(Find(u"Open"), QVEvent::Click, [&] { popup->Show(); });
    Note(popup, {QVEvent::PopupHidden});
    person->DoubleClick(Find(u"Open"));
    EXPECT_EQ(heard, "");
    EXPECT_TRUE(popup->IsShown());
    person->Click(Find(u"Open"));
    EXPECT_EQ(heard, "481 ");
}

TEST_F(WindowTest, AMenuTellsWhatWasChosenAndGoes)
{
    Show("");
    for (const bool byKey : {false, true})
    {
        auto menu = Make<IQVMenu>();
        const auto card = menu->AddItem(u"3", u"查看资料");
        const auto kick = menu->AddItem(u"0", u"踢出房间");
        EXPECT_EQ(card->GetSize(), kick->GetSize());
        heard.clear();
        listener.On(kick, QVEvent::MenuItemClick,
                    [this](IQVElement* source, IKZData*)
                    { heard += Util::Convert::Utf8FromWS(source->GetName()) + " "; });
        listener.On(menu, QVEvent::Click,
                    [this](IKZData* data)
                    { heard += Util::Convert::Utf8FromWS(data->GetText("name")) + " "; });
        listener.OnDestroyed(menu, [this] { heard += "gone"; });
        menu->Popup({30, 30}, window);
        person->LeavePicture("Layer-menu");
        GuiDriver hand(std::exchange(menu, nullptr));
        hand.Move(POINT{2, 2});
        hand.Press();
        hand.Release();
        EXPECT_EQ(heard, "") << "a click on the edge chooses nothing";
        if (byKey)
        {
            hand.Key(QVKey::Up); // to the last one
            hand.Key(QVKey::Return);
        }
        else
            hand.Click(kick);
        EXPECT_EQ(heard, "0 0 gone");
    }

    Show(R"(<Frame name="Row" size="50,20"/>)");
    const auto menu = Make<IQVMenu>();
    menu->Popup({30, 30}, Find(u"Row"));
    Find(u"Row")->Destroy();
    EXPECT_TRUE(menu->IsDestroyed()) << "there is nobody left whom it is about";
}

TEST_F(WindowTest, ATipGoesByItself)
{
    Show(R"(<Button name="Nick" pos="10,10" size="100,30"/>)");
    const auto tip = Make<IQVTipWin>();
    tip->ShowAt(Find(u"Nick"), u"昵称不能为空");
    EXPECT_EQ(tip->GetScreenRect().top, Find(u"Nick")->GetScreenRect().bottom);
    person->LeavePicture("Layer-tip");
    Clock::Advance(IQVTipWin::DefaultTime - 1);
    EXPECT_TRUE(tip->IsShown());
    Clock::Advance(1);
    EXPECT_TRUE(tip->IsDestroyed());

    const auto ofPage = Make<IQVTipWin>();
    ofPage->ShowAt(Find(u"Nick"), std::u16string(1000, u'字'));
    EXPECT_EQ(ofPage->GetSize().cy, 200) << "it would cover the name of the page's server";
    ofPage->Destroy();

    const auto bubble = Make<IQVBubbleWin>();
    bubble->SetSize(170, 30);
    bubble->ShowAt({20, 20}, window);
    person->Click(window);
    EXPECT_TRUE(bubble->IsDestroyed());
}

TEST_F(WindowTest, TellsWhereItWasMoved)
{
    Show("");
    listener.OnMessage(window, QVMsg::Moved, [this](QVMessage&) { heard += "moved "; });
    window->SetPos(40, 60);
    EXPECT_EQ(window->GetScreenRect(), (RECT{40, 60, 440, 360}));
    window->SetPos(40, 60);
    EXPECT_EQ(heard, "moved ");

    const auto box = OpenOver<IQVStandardWin>();
    box->Centre();
    EXPECT_EQ(box->GetScreenRect(), (RECT{190, 160, 290, 260}));
}

TEST_F(WindowTest, LiesInAFrameOfAnotherWindowAsAPartOfIt)
{
    Show(R"(<Frame name="Place" pos="10,20" size="200,100"/>)");
    const auto inner = Make<IQVStandardWin>();
    inner->Create(nullptr);
    inner->SetParent(Find(u"Place"));
    inner->SetFillParent(true);
    inner->SetBackgroundColor(0xFF123456);
    const auto button = Make<IQVButton>();
    button->Create(inner);
    button->SetSize(50, 30);
    button->SetName(u"closebutton");
    Note(inner, {QVEvent::Closed});
    inner->Show();
    EXPECT_EQ(inner->GetHandle(), window->GetHandle());
    EXPECT_EQ(button->GetOwnerWin().Get(), window.Get());
    EXPECT_EQ(button->GetScreenRect().left, window->GetScreenRect().left + 10);
    EXPECT_EQ(person->GetPixel({100, 80}), 0xFF123456);
    inner->SetBackgroundColor(0xFF654321);
    EXPECT_EQ(person->GetPixel({100, 80}), 0xFF654321);
    button->SetFocus();
    person->Key(QVKey::Escape);
    EXPECT_EQ(heard, "") << "a window closes, but not a part of one";

    const auto popup = Make<IQVPopupWin>();
    popup->Create(nullptr);
    popup->SetOwner(inner);
    popup->Show();
    person->Click(button);
    EXPECT_EQ(heard, "4098 ");
    EXPECT_TRUE(inner->IsDestroyed());
    EXPECT_TRUE(popup->IsDestroyed());
    EXPECT_TRUE(window->IsShown());
    EXPECT_NE(person->GetPixel({100, 80}), 0xFF654321);
}

TEST_F(WindowTest, CanBeSizedAtItsEdgesWhenItCanBeMaximized)
{
    const struct
    {
        POINT point;
        QVCursor cursor;
    } cases[] = {{{1, 150}, QVCursor::SizeHorizontal},
                 {{200, 299}, QVCursor::SizeVertical},
                 {{1, 1}, QVCursor::SizeFalling},
                 {{399, 1}, QVCursor::SizeRising},
                 {{200, 150}, QVCursor::Default}};
    for (const bool isSizable : {true, false})
    {
        Show(isSizable ? R"(<Button name="maximizebutton" pos="100,10" size="20,20"/>)" : "");
        for (const auto& [point, cursor] : cases)
        {
            person->Move(point);
            EXPECT_EQ(person->GetCursor(), isSizable ? cursor : QVCursor::Default)
                << point.x << "," << point.y;
        }
    }
}

TEST_F(WindowTest, HasNoTimerWhileNothingMoves)
{
    Show(R"(<Button name="Gift" size="50,50" tooltip="送礼物"/><Label pos="60,0" text="静"/>)");
    loop.RunPending();
    EXPECT_TRUE(loop.IsIdle());
    person->Move(Find(u"Gift"));
    EXPECT_FALSE(loop.IsIdle());
    person->Move(POINT{300, 200});
    EXPECT_TRUE(loop.IsIdle());
}
