#include "Tests/Fixtures/AllEmoji.h"
#include "Tests/ZRMain_old/App/Plugin/Chat/RichControlsTest.h"

#include <random>
#include <ranges>

using testing::ElementsAre;

namespace
{
constexpr uint32_t red = 0xFFFF0000;
constexpr uint32_t blue = 0xFF0000FF;

ComPtr<IQVFrame> Box(SIZE size, uint32_t colour)
{
    const auto box = Make<IQVFrame>();
    box->Create(nullptr);
    box->SetSize(size.cx, size.cy);
    box->SetBackgroundColor(colour);
    return box;
}
} // namespace

class ChatViewTest : public RichControlsTest
{
protected:
    std::vector<CViewItemBase*> AddLines(int32_t count)
    {
        std::vector<CViewItemBase*> items;
        while (count--)
            items.push_back(AddLine(Format(u"line%d", m_lines++)));
        return items;
    }
    int32_t SeenTop(const CViewItemBase* item)
    {
        return view.GetItemOffset(item, 0).value() - view.GetScrollInfo().pos;
    }
    int32_t Position() { return view.GetScrollInfo().pos; }

    // What a click on each run of the item tells, with repeats left out.
    std::vector<std::string> ClicksOn(CViewItemBase* item, uint32_t button = QVMessage::LeftButton)
    {
        std::vector<std::string> told;
        const auto note = [&](const char* what)
        {
            return [&told, what](const TRICHLINK& link)
            { told.push_back(Util::Convert::Utf8FromWS(Format(u"%s %s %u", what, link.text, link.param1))); };
        };
        SinkPtr<IChatEventEx> ears;
        ears->OnNickClick = note("nick");
        ears->OnUrlClick = note("url");
        ears->OnTicketClick = note("ticket");
        ears->OnOtherLinkClick = note("other");
        ears->OnNickRClick = note("right nick");
        ears->OnUrlRClick = note("right url");
        ears->OnOtherLinkRClick = note("right other");
        ears->OnKeywordClick = [&](const TTEXTKEYWORD& keyword)
        { told.push_back("keyword " + std::to_string(keyword.value)); };
        view.AddEventHandler(ears);
        item->SelectAll();
        for (int32_t run = 0, count = item->GetSelCount(); run < count; ++run)
            Click(At(item, run), button);
        told.erase(std::unique(told.begin(), told.end()), told.end());
        return told;
    }

private:
    int32_t m_lines = 0;
};

// --- Lines

TEST_F(ChatViewTest, BreaksLinesBetweenClustersAndTamesWhatIsSent)
{
    view.SetItemPadding({});
    const auto heightOf = [&](std::u16string_view text)
    {
        const CViewItemBase* const item = AddLine(text);
        view.GetScrollInfo();
        return item->GetHeight();
    };
    const int32_t line = heightOf(u"口");
    EXPECT_EQ(heightOf(std::u16string(25, u'口')), line) << "12 pixels each";
    EXPECT_EQ(heightOf(std::u16string(26, u'口')), 2 * line);
    EXPECT_EQ(heightOf(u"\r"), 9);
    EXPECT_EQ(heightOf(u"a\r\rb"), 2 * line + 9);

    view.Clear();
    CViewItemBase* const item = AddLine(u"👨‍👩‍👧e\u0301\t\u202D\u202Ex\u0336\u2028я\u2029я");
    view.SelectAll();
    EXPECT_EQ(item->GetSelCount(), 11);
    EXPECT_EQ(Copied(), "👨‍👩‍👧e\u0301  \u3000x\u3000 я я");
}

TEST_F(ChatViewTest, APileOfAccentsStaysInItsLine)
{
    view.SetItemPadding({0, 30, 0, 30});
    const CViewItemBase* const item =
        AddLine(u"a" + std::u16string(15, u'\u0301') + std::u16string(15, u'\u0323'));
    view.GetScrollInfo();
    for (int32_t y = 0; y < item->GetHeight(); ++y)
        for (int32_t x = 0; x < 30 && (y < 30 || y >= item->GetHeight() - 30); ++x)
            ASSERT_EQ(PixelAt({x, y}), ground) << x << ", " << y;
}

TEST_F(ChatViewTest, EveryEmojiIsOnePicture)
{
    view.SetMaxItem(2);
    const auto widthsOf = [&](std::u16string_view text)
    {
        const CViewItemBase* const item = AddLine(text);
        view.GetScrollInfo();
        view.SelectAll();
        EXPECT_TRUE(Copied().ends_with(Util::Convert::Utf8FromWS(text)));
        std::map<int32_t, int32_t> widths;
        for (int32_t x = 0; x < 100; ++x)
            if (const CRichText::Hit hit = item->HitTest({x, 5}); hit.run >= 0)
                widths[hit.run] = hit.rect.Width();
        return widths;
    };
    const auto expected = widthsOf(u"a😀😀");
    for (const std::u16string& emoji : AllEmoji())
        EXPECT_EQ(widthsOf(u"a" + emoji + emoji), expected) << Util::Convert::Utf8FromWS(emoji);
}

TEST_F(ChatViewTest, AWordOfJoinedLettersGoesWholeIntoTheNextLine)
{
    const std::u16string word = u"ياخشىمۇسىز";
    const auto linesOf = [&](std::u16string_view text)
    {
        const CViewItemBase* const item = AddLine(text);
        view.GetScrollInfo();
        std::set<int32_t> first;
        for (int32_t y = 2; y < item->GetHeight() - 2; ++y)
            first.insert(item->HitTest({-1, y}).caret);
        return first;
    };
    EXPECT_THAT(linesOf(std::u16string(22, u'口') + word), ElementsAre(0, 22));
    EXPECT_EQ(linesOf(word + word + word + word + word + word + word).size(), 2u) << "but not for ever";
}

TEST_F(ChatViewTest, WhatSomebodySaysRunsAsItsScriptDoes)
{
    const auto leftOf = [&](const CViewItemBase* item, int32_t run) { return At(item, run).x; };
    CViewItemBase* const item = view.NewItem(0);
    view.AddLink({.text = u"שלום!:"});
    view.AddText(u"\r");
    item->SetSpeech(true);
    view.AddText(u"שלום!");
    view.AddSysFace(4);
    EXPECT_LT(leftOf(item, 3), leftOf(item, 0));
    EXPECT_LT(leftOf(item, 4), leftOf(item, 3)) << "the name's own sign is part of it";
    EXPECT_LT(leftOf(item, 0), leftOf(item, 5)) << "the colon follows the name";
    EXPECT_LT(leftOf(item, 11), leftOf(item, 10));
    EXPECT_LT(leftOf(item, 12), leftOf(item, 11)) << "the face comes last";
    Drag({At(item, 7), At(item, 9)});
    EXPECT_EQ(Copied(), "לו");

    CViewItemBase* const mentioning = view.NewItem(0);
    mentioning->SetSpeech(true);
    mentioning->AddText(u"שלום ");
    mentioning->AddAtText(7, u"Bob", 0xFFFFFF);
    mentioning->AddText(u" !");
    EXPECT_LT(leftOf(mentioning, 5), leftOf(mentioning, 6)) << "the sign stays before the name";
    EXPECT_LT(leftOf(mentioning, 10), leftOf(mentioning, 5));
    EXPECT_LT(leftOf(mentioning, 8), leftOf(mentioning, 0));
    const CViewItemBase* const ours = AddLine(u"שלום 送给你");
    EXPECT_LT(leftOf(ours, 0), leftOf(ours, 5)) << "what the room says does not";
}

TEST_F(ChatViewTest, AReusedItemKeepsNothingOfItsPast)
{
    struct Pooling : CChatViewEx
    {
        std::unique_ptr<CViewItemBase> CreateItem(int32_t type, uint32_t param) override
        {
            return spare ? std::move(spare) : CChatViewEx::CreateItem(type, param);
        }
        void DeleteItem(std::unique_ptr<CViewItemBase> item) override { spare = std::move(item); }
        void OnItemClick(const TCLICKDATA&) override { ADD_FAILURE(); }
        std::unique_ptr<CViewItemBase> spare;
    } pooling;
    pooling.Create(window);
    pooling.SetMaxItem(1);
    CViewItemBase* const item = pooling.NewItem(0);
    pooling.AddText(u"口");
    const int32_t height = pooling.GetScrollInfo().max;
    const uint32_t behind = PixelAt({100, 18});
    item->SetLineSpacing(20);
    item->SetLineParams(40, 40);
    item->SetClickData({1});
    item->SetBackground(red);
    item->SetBackgroundImage(CreateTexture(1, 1));

    ASSERT_EQ(pooling.NewItem(0), item);
    pooling.AddText(u"口");
    EXPECT_EQ(pooling.GetScrollInfo().max, height);
    EXPECT_EQ(item->GetWidth(), 12);
    Click({5, 18});
    EXPECT_EQ(PixelAt({100, 18}), behind);
}

// --- Scrolling

TEST_F(ChatViewTest, FollowsTheEndUntilTheUserScrollsAway)
{
    std::vector<IChatEventEx::ScrollPlace> places;
    events->OnScroll = [&](IChatEventEx::ScrollPlace place) { places.push_back(place); };
    view.SetMaxItem(40);
    AddLines(5);
    EXPECT_FALSE(view.GetScrollInfo().pos || view.GetScrollBar().IsVisible());
    const auto items = AddLines(40);
    EXPECT_EQ(SeenTop(items.back()) + items.back()->GetHeight(), 200);

    const int32_t end = Position();
    person->Wheel(view.GetElement(), 3);
    EXPECT_EQ(Position(), end - 48);
    const int32_t top = SeenTop(items[32]);
    AddLines(7);
    view.RemoveItem(3);
    EXPECT_EQ(SeenTop(items[32]), top) << "seven were trimmed, and one was removed above it";

    person->Wheel(view.GetElement(), -99);
    const CViewItemBase* const last = AddLines(3).back();
    EXPECT_EQ(SeenTop(last) + last->GetHeight(), 200);
    EXPECT_THAT(places, ElementsAre(IChatEventEx::Between, IChatEventEx::AtEnd));
}

TEST_F(ChatViewTest, FollowsAgainWhenItGrowsUntilItShowsTheEnd)
{
    AddLines(40);
    person->Wheel(view.GetElement(), 1);
    view.SetViewRect({});
    ASSERT_TRUE(view.IsScrollAtEnd()) << "so the user has nowhere to scroll back to";
    AddLines(3);
    EXPECT_TRUE(view.IsScrollAtEnd());

    view.SetScrollLock(true);
    view.GetScrollInfo();
    AddLines(3);
    EXPECT_FALSE(view.IsScrollAtEnd()) << "a lock that was set at the end holds";
}

TEST_F(ChatViewTest, WithTheNewestAtTheTopItFollowsThat)
{
    view.SetAppendAtBottom(false);
    view.SetMaxItem(30);
    const auto items = AddLines(40);
    EXPECT_EQ(SeenTop(items.back()), 0);
    person->Wheel(view.GetElement(), -2);
    AddLines(5);
    EXPECT_EQ(SeenTop(items.back()), -32);
    person->Wheel(view.GetElement(), 99);
    EXPECT_EQ(SeenTop(AddLines(1).back()), 0);
    view.SelectAll();
    EXPECT_TRUE(Copied().starts_with("line45\r\nline44") && Copied().ends_with("line16"));
}

TEST_F(ChatViewTest, ScrollsByTheThumbAndByHoldingTheTrack)
{
    AddLines(200);
    const int32_t end = Position();
    CDuiScrollBar& bar = view.GetScrollBar();
    EXPECT_EQ(bar.GetPartRect(CDuiScrollBar::Thumb).Height(), 30);
    Drag({{295, 190}, {100, 106}});
    EXPECT_NEAR(Position(), end / 2, 1) << "half of its way of 168 pixels";
    EXPECT_EQ(view.GetSelectedCount(), 0);

    const int32_t middle = Position();
    person->Move(POINT{295, 40});
    person->Press();
    EXPECT_EQ(Position(), middle - 200);
    Clock::Advance(150);
    AddLines(1);
    Clock::Advance(150);
    EXPECT_EQ(Position(), middle - 600);
    Clock::Advance(10'000);
    EXPECT_TRUE(bar.GetPartRect(CDuiScrollBar::Thumb).Contains({295, 40}));
    loop.RunPending();
    EXPECT_TRUE(loop.IsIdle());
    person->Release();

    const int32_t held = Position();
    for (int turn = 0; turn < 30; ++turn)
        bar.OnMouseWheel(4);
    EXPECT_EQ(Position(), held - 16) << "small steps add up";
}

TEST_F(ChatViewTest, ArrowsAndButtonsStepAndAShortTrackDoesNothing)
{
    CDuiScrollBar& bar = view.GetScrollBar();
    bar.SetStyle(CDuiScrollBar::WithUpArrow | CDuiScrollBar::WithDownArrow | CDuiScrollBar::WithTopButton |
                 CDuiScrollBar::WithBottomButton);
    AddLines(200);
    const int32_t end = Position();
    const std::pair<int32_t, int32_t> steps[] = {{12, end - 16}, {4, 0}, {186, 16}, {195, end}};
    for (const auto& [y, position] : steps)
    {
        Click({295, y});
        EXPECT_EQ(Position(), position) << y;
    }

    bar.SetStyle(0);
    view.SetViewRect({0, 0, 0, 268});
    view.SetScrollPos(500);
    Drag({{295, 10}, {295, 25}});
    EXPECT_EQ(Position(), 500);
}

// --- Selection

TEST_F(ChatViewTest, SelectsAcrossItemsInBothDirections)
{
    const auto items = AddLines(5);
    const auto at = [&](size_t item, int32_t run) { return At(items[item], run); };
    Drag({at(1, 2), at(4, 0), at(3, 2)});
    EXPECT_EQ(Copied(), "ne1\r\nline2\r\nli");
    Drag({at(2, 2), at(4, 1), at(0, 3)});
    EXPECT_EQ(Copied(), "e0\r\nline1\r\nli");
    Drag({at(2, 1), at(0, 0), at(2, 4)});
    EXPECT_EQ(Copied(), "ine");
    DoubleClick(at(3, 1));
    EXPECT_EQ(Copied(), "line3");
    Click(at(3, 1));
    EXPECT_EQ(Copied(), "nothing");
    DoubleClick(at(3, 1));
    EXPECT_EQ(Copied(), "line3") << "though a single click came before it";
    person->Key('A', ctrl);
    EXPECT_EQ(view.GetSelectedCount(), 25);
    EXPECT_EQ(PixelAt({1, 3}), 0xFF0A246A);
}

TEST_F(ChatViewTest, TheSelectionSurvivesWhatIsTrimmedOrRemoved)
{
    view.SetMaxItem(6);
    const auto items = AddLines(6);
    person->Move(At(items[0], 2));
    person->Press();
    person->Move(At(items[3], 2));
    AddLines(1);
    person->Move(At(items[4], 2));
    person->Release();
    EXPECT_EQ(Copied(), "line1\r\nline2\r\nline3\r\nli");
    view.RemoveItem(1);
    EXPECT_EQ(Copied(), "line1\r\nline3\r\nli");
    view.RemoveItem(2);
    EXPECT_EQ(Copied(), "line1\r\nline3");

    EXPECT_EQ(view.RemoveItemsByType(0), 4);
    EXPECT_EQ(Copied(), "nothing");
    EXPECT_FALSE(view.AddText(u"no current item"));
    EXPECT_THAT(log.Take("Assert"), ElementsAre("请先调用NewItem。"));
}

TEST_F(ChatViewTest, DraggingAtAnEdgeScrolls)
{
    AddLines(40);
    const int32_t end = Position();
    Drag({{5, 100}, {5, 15}, {5, 14}, {5, -30}});
    EXPECT_EQ(Position(), end - 30);
    Drag({{5, 100}, {5, 190}});
    EXPECT_EQ(Position(), end - 20);
}

// --- Links

TEST_F(ChatViewTest, FindsAddressesTicketsAndKeywords)
{
    const struct
    {
        std::u16string_view text;
        std::vector<std::string> links;
    } cases[] = {
        {u"看http://a.b/c 和WWW.x.y啊", {"url http://a.b/c 0", "url WWW.x.y 0"}},
        {u"http:/a https:b ftp:/c http://", {}},
        {u"来房间号 12345吧房间号9房间号x12", {"ticket 房间号 12345 12345"}},
        {u"房间号12345678901 房间号4294967296", {}},
        {u"abxb www.q", {"keyword 1", "keyword 2", "url www.q 0"}},
    };
    view.AddKeyword({.text = u"ab", .value = 1});
    for (const auto& [text, links] : cases)
    {
        view.Clear();
        if (text.starts_with(u"ab"))
            view.AddKeyword({.text = u"b", .value = 2});
        CViewItemBase* const item = view.NewItem(0);
        view.AddText(text, true, true);
        EXPECT_EQ(ClicksOn(item), links);
        view.SelectAll();
        EXPECT_EQ(Copied(), Util::Convert::Utf8FromWS(text));
    }

    view.Clear();
    CViewItemBase* const item = view.NewItem(0);
    EXPECT_EQ(view.AddLink({.text = u"name"}), 1u);
    EXPECT_THAT(ClicksOn(item), ElementsAre("other name 0")) << "its id was a keyword's before";
    view.AddText(Format(u"%sab", std::u16string(9000, u'x')));
    view.SelectAll();
    EXPECT_EQ(view.GetSelectedCount(), 9006);

    KZSetString(u"strFlyTicketFlag", u"platform", u"");
    view.Clear();
    view.NewItem(0);
    view.AddText(u"12345", false, true);
    EXPECT_THAT(ClicksOn(view.GetCurrentItem()), ElementsAre());
}

TEST_F(ChatViewTest, LinksAnswerThePointerAndCanBeChanged)
{
    std::vector<std::u16string> gone;
    events->OnPictureLinkRemove = [&](const TRICHLINK& link) { gone.push_back(link.text); };
    view.SetLinkUnderline(false);
    CViewItemBase* const item = view.NewItem(0);
    item->SetClickData({.value1 = 1, .text = u"item"});
    const uint32_t nick = view.AddLink({TRICHLINK::Nick, u"  ", 7}, 0x0000FF);
    item->AddAtText(9, u"b", 0xFFFFFF);
    const uint32_t other = view.AddLink({.text = u"old", .param1 = 8, .data = u"tip"});

    const auto isUnderlined = [&] {
        return std::ranges::any_of(std::views::iota(0, 22),
                                   [&](int32_t y) {
                                       return PixelAt({1, y}) == red;
                                   });
    };
    EXPECT_FALSE(isUnderlined());
    person->Move(At(item, 0));
    EXPECT_TRUE(isUnderlined() && person->GetCursor() == QVCursor::Hand);
    person->Move(At(item, 2));
    EXPECT_TRUE(!isUnderlined() && person->GetCursor() == QVCursor::Text);
    Drag({At(item, 0), At(item, 5)});
    EXPECT_EQ(view.clicked, u"") << "a drag is no click";

    EXPECT_NE(view.UpdateItemLink(other, item, u"newer", noColour), 0u);
    EXPECT_THAT(ClicksOn(item), ElementsAre("nick    7", "other newer 8"));
    EXPECT_EQ(view.clicked, u"item");
    EXPECT_THAT(ClicksOn(item, QVMessage::RightButton),
                ElementsAre("right nick    7", "right other newer 8"));
    view.ClearItemLink(item, nick);
    EXPECT_THAT(ClicksOn(item), ElementsAre("other newer 8"));
    view.Clear();
    EXPECT_THAT(gone, ElementsAre(u"old", u"newer"));
}

TEST_F(ChatViewTest, WhoeverHearsOfAClickMayEndTheView)
{
    for (const uint32_t button : {QVMessage::LeftButton, QVMessage::RightButton})
    {
        auto doomed = std::make_unique<CChatViewEx>();
        doomed->Create(window);
        doomed->AddEventHandler(events);
        doomed->NewItem(0);
        doomed->AddLink({.text = u"link"});
        events->OnOtherLinkClick = [&](const TRICHLINK&) { doomed = nullptr; };
        events->OnOtherLinkRClick = [&](const TRICHLINK&) { doomed = nullptr; };
        Click({5, 18}, button);
        EXPECT_FALSE(doomed);
    }
}

// --- Pictures

TEST_F(ChatViewTest, PhotosAreFittedReplacedCopiedAndSaved)
{
    const std::u16string photo = WriteFile(u"photo.jpg", PlainPicture(red, 600));
    std::u16string opened;
    bool isOnPhoto = false;
    events->OnViewPictureDblClick = [&](RunKind, uint32_t, uint32_t, const std::u16string& path)
    { opened = path; };
    events->OnViewRButtonUp = [&](POINT, bool onPhoto) { isOnPhoto = onPhoto; };
    view.SetImageMaxSize({150, 400});
    const CViewItemBase* const item = view.NewItem(0);
    EXPECT_EQ(view.AddImage({WriteFile(u"broken.png", "\x89PNG rubbish")}), 0u);
    const uint32_t id = view.AddImage({photo});
    EXPECT_TRUE(PixelAt({149, 151}) == red && PixelAt({150, 151}) == ground);
    view.SetViewRect({0, 0, 240, 100});
    person->Move(At(item, 0));
    Clock::Advance(5000);
    EXPECT_THAT(view.tips, ElementsAre(u"缩放 10%"));

    EXPECT_FALSE(view.CopyImage());
    Click(At(item, 0), QVMessage::RightButton);
    ASSERT_TRUE(isOnPhoto && view.CopyImage() && view.SaveImage(folder.path + u"/saved"));
    EXPECT_EQ(FS::ReadFile(folder.path + u"/saved"), FS::ReadFile(photo));
    EXPECT_EQ(GetClipboardData().GetData<ClipboardData::Files>(CF_HDROP), ClipboardData::Files{photo});
    EXPECT_EQ(GetClipboardData().GetData<std::string>(ZRClipboardFormat::RichEditSource).size(), 22u);

    const std::u16string next = WriteFile(u"next.png", PlainPicture(blue, 20));
    EXPECT_NE(view.ReplaceImg(id, {next}), 0u);
    EXPECT_TRUE(PixelAt({10, 10}) == blue && PixelAt({30, 30}) == ground);
    DoubleClick(At(item, 0));
    EXPECT_EQ(opened, next);
}

TEST_F(ChatViewTest, EachWearerOfAnIconHasHisOwnTip)
{
    const std::u16string icon = WriteFile(u"icon.png", PlainPicture(red, 16));
    const CViewItemBase* const item = view.NewItem(0);
    view.AddImage({.path = icon, .caption = u"first \"one\""});
    view.AddImage({.path = icon, .caption = u"second"});
    view.AddSysFace(3);
    view.AddSysFace(999);
    for (const int32_t run : {0, 1, 2})
    {
        person->Move(At(item, run));
        Clock::Advance(5000);
    }
    EXPECT_THAT(view.tips, ElementsAre(u"first \"one\"", u"", u"second", u""));

    view.SelectAll();
    EXPECT_EQ(Copied(), "   [表情]");
    EXPECT_EQ(GetClipboardData().GetData<std::string>(ZRClipboardFormat::UnicodeRichEdit),
              R"(<PolluxRichEditFormat><Info version="1001"></Info>)"
              R"(<EditElement type="2" sysfaceindex="3" filepath="" shortcut=""></EditElement>)"
              R"(<EditElement type="0"><![CDATA[[表情]]]></EditElement></PolluxRichEditFormat>)" +
                  std::string(1, '\0'));
}

TEST_F(ChatViewTest, ATipGoesWhenNewLinesCarryItsIconAway)
{
    AddLines(40);
    const CViewItemBase* const item = view.NewItem(0);
    view.AddImage({.path = WriteFile(u"icon.png", PlainPicture(red, 16)), .caption = u"tip"});
    for (const bool isLocked : {false, true})
    {
        view.SetScrollLock(isLocked);
        view.tips.clear();
        person->Move(At(item, 0));
        Clock::Advance(1000);
        AddLines(1);
        EXPECT_EQ(view.tips.size(), isLocked ? 1u : 2u);
    }
}

TEST_F(ChatViewTest, OnlyAMovingPictureInSightHasATimerAndRepaintsNoMoreThanItself)
{
    std::vector<RECT> painted;
    listener.OnMessage(view.GetElement(), QVMsg::Paint,
                       [&](QVMessage& message) { painted.push_back(message.paint->dirty); });
    const auto turn = [&](uint64_t milliseconds)
    {
        painted.clear();
        Clock::Advance(milliseconds);
        PixelAt({});
    };
    const CViewItemBase* const item = AddLine(u"口");
    view.AddSysFace(0);
    turn(1000);
    EXPECT_TRUE(loop.IsIdle());
    view.AddSysFace(movingFace);
    turn(0);
    const RECT face = item->HitTest(At(item, 2)).rect;
    EXPECT_EQ(face.Width(), 24);
    for (int frame = 0; frame < 3; ++frame)
    {
        turn(99);
        EXPECT_THAT(painted, ElementsAre());
        turn(1);
        EXPECT_THAT(painted, ElementsAre(face));
    }
    AddLines(20);
    turn(0);
    turn(100);
    EXPECT_TRUE(painted.empty() && loop.IsIdle()) << "it has scrolled out of sight";
    view.ScrollToEnd(false);
    turn(0);
    EXPECT_FALSE(loop.IsIdle());
    view.SetVisible(false);
    turn(100);
    EXPECT_TRUE(loop.IsIdle());
}

TEST_F(ChatViewTest, GathersRepaintsWhenAskedTo)
{
    int paints = 0;
    listener.OnMessage(view.GetElement(), QVMsg::Paint, [&](QVMessage&) { ++paints; });
    const auto paintsAfter = [&](uint64_t milliseconds)
    {
        AddLines(1);
        Clock::Advance(milliseconds);
        PixelAt({});
        return std::exchange(paints, 0);
    };
    paintsAfter(0);
    view.SetTimerPaint(true);
    EXPECT_EQ(paintsAfter(40) + paintsAfter(40), 0);
    EXPECT_EQ(paintsAfter(20), 1);
    view.BeginUpdate();
    EXPECT_EQ(paintsAfter(500), 0);
    view.EndUpdate();
    PixelAt({});
    EXPECT_TRUE(paints == 1 && loop.IsIdle());

    view.SetBackground(false, 0x0000FF);
    view.SetBackground(true, 0x0000FF);
    view.SetBackground(false, 0x0000FF);
    EXPECT_EQ(PixelAt({200, 100}), red);
}

// --- Elements

TEST_F(ChatViewTest, AnElementMovesWithItsItemAndGoesWithIt)
{
    std::vector<uint32_t> removed;
    events->OnQVObjtRemove = [&](IQVFrame*, uint32_t, uint32_t value) { removed.push_back(value); };
    const auto below = Box({50, 30}, red), above = Box({50, 20}, blue);
    const CViewItemBase* const first = AddLine(u"a");
    EXPECT_EQ(view.AddQVObjt(below, 0, 11), 1u);
    EXPECT_EQ(view.AddQVObjt(above), 0u);
    const CViewItemBase* const second = AddLine(u"b");
    EXPECT_EQ(view.GetQVObjtValue(view.AddQVObjt(above, QVObjt::AboveText | QVObjt::TakesWidth, 22)), 22u);
    below->SetSize(50, 40);
    const int32_t border = SeenTop(second);
    EXPECT_TRUE(PixelAt({49, border - 40}) == red && PixelAt({299, border + 19}) == blue);
    EXPECT_LT(At(first, 0).y, border - 40);
    EXPECT_GT(At(second, 0).y, border + 20);

    int clicks = 0;
    listener.On(below, QVEvent::Click, [&] { ++clicks; });
    Click({10, border - 10});
    EXPECT_EQ(clicks, 1);

    view.SetMaxItem(22);
    AddLines(20);
    PixelAt({});
    EXPECT_TRUE(below->IsHidden() && above->IsHidden());
    view.SetScrollPos(border + 5);
    EXPECT_TRUE(PixelAt({5, 14}) == blue && PixelAt({5, 15}) != blue);
    AddLines(1);
    EXPECT_TRUE(below->IsDestroyed());
    above->Destroy();
    EXPECT_EQ(view.GetQVObjtValue(2), 0u);

    const std::function<void(IQVFrame*)> ends[] = {
        [&](IQVFrame* box) { view.RemoveQVObjt(box); }, [&](auto) { view.RemoveItemsByType(5); },
        [&](auto) { view.Clear(); }, [&](auto) { view.Destroy(); }};
    for (const auto& end : ends)
    {
        const auto box = Box({5, 5}, red);
        view.NewItem(5);
        view.AddQVObjt(box, 0, 33);
        end(box);
        EXPECT_TRUE(box->IsDestroyed());
    }
    EXPECT_THAT(removed, ElementsAre(11, 22, 33, 33, 33, 33));
}

// --- At both densities

using ScaledChatViewTest = ScaledRichControlsTest;
INSTANTIATE_TEST_SUITE_P(, ScaledChatViewTest, testing::Values(100, 150));

TEST_P(ScaledChatViewTest, AGifFillsItsRun)
{
    const CViewItemBase* const item = view.NewItem(0);
    view.AddImage({.path = WriteFile(u"two.gif", twoFrames), .kind = RunKind::Face});
    const RECT run = item->HitTest(At(item, 0)).rect;
    EXPECT_EQ(run.Width(), 24 * GetParam() / 100);
    EXPECT_EQ(PixelAt({run.left, run.bottom - 1}), red);
    Clock::Advance(100);
    EXPECT_EQ(PixelAt({run.right - 1, run.bottom - 1}), blue);
}

// Every piece is a link whose parameter is its one colour, so the picture tells what a click must meet.
TEST_P(ScaledChatViewTest, WhateverHappensTheRunThatIsHitIsTheOneThatIsPainted)
{
    constexpr uint32_t boxColour = 0xFF010101, isPicture = 1;
    std::mt19937 random{uint32_t(GetParam() + GTEST_FLAG_GET(random_seed))};
    const auto upTo = [&](int32_t count) { return int32_t(random() % uint32_t(count)); };
    const auto somewhere = [&] {
        return POINT{upTo(view.GetRect().right + 40) - 20, upTo(view.GetRect().bottom + 20) - 20};
    };
    std::vector<TRICHIMAGE> pictures;
    for (const auto& [colour, side] : {std::pair(red, 14), {blue, 45}, {0xFF00FF00, 330}})
        pictures.push_back({.path = WriteFile(Format(u"%d.png", side), PlainPicture(colour, side)),
                            .isLink = true,
                            .param1 = colour,
                            .param2 = isPicture});
    uint32_t lastLink = 0, lastPicture = 0;
    const auto addText = [&]
    {
        const COLORREF colour = 0x484848 | (random() & 0xF0F0F0);
        const std::u16string_view texts[] = {u"口",   u"o o",   u"一二三四五六七八九十", u"o\r\ro", u"口口\r",
                                             u"םם ם", u"ئەھۋال"};
        view.SetFont(u"", 8 + upTo(10), 0, colour);
        view.SetTextColor(colour, colour);
        lastLink = view.AddLink(
            {.text = std::u16string(texts[upTo(int32_t(std::size(texts)))]), .param1 = ToArgb(colour)},
            colour);
    };
    const auto addItem = [&]
    {
        view.SetItemAlign(CRichText::Align(upTo(3)), CRichText::VAlign(upTo(3)));
        CViewItemBase* const item = view.NewItem(upTo(4), !upTo(8));
        item->SetLineParams(upTo(20), upTo(20));
        item->SetLineSpacing(upTo(6));
        item->SetMargins({upTo(9), 2 + upTo(9), upTo(9), 2 + upTo(9)});
        for (int32_t pieces = upTo(8); pieces > 0; --pieces)
            upTo(5) ? addText() : void(lastPicture = view.AddImage(pictures[upTo(upTo(9) ? 2 : 3)]));
        if (!upTo(5))
            view.AddQVObjt(Box({40, 15}, boxColour), uint32_t(upTo(8)));
    };
    const std::function<void()> steps[] = {
        addItem,
        addItem,
        addItem,
        addItem,
        addItem,
        addText,
        [&] { view.RemoveItem(upTo(20)); },
        [&] { upTo(8)   ? void()
              : upTo(4) ? void(view.RemoveItemsByType(upTo(4)))
                        : view.Clear(); },
        [&] { view.SetMaxItem(upTo(30)); },
        [&] { view.SetAppendAtBottom(upTo(4)); },
        [&] { view.GetCurrentItem() ? view.GetCurrentItem()->RemoveLink(lastLink) : void(); },
        [&] { view.ReplaceImg(lastPicture, pictures[upTo(2)]); },
        [&] {
            view.SetViewRect({0, 0, upTo(8) ? upTo(150) : 290, 100 + upTo(100)});
        },
        [&] {
            view.SetMargins({upTo(12), upTo(12), upTo(12), upTo(12)});
        },
        [&] { view.SetTimerPaint(upTo(2)); },
        [&] { view.SetScrollPos(upTo(2000)); },
        [&] { person->Wheel(view.GetElement(), upTo(9) - 4); },
        [&] { person->Move(somewhere()); },
        [&] { person->Move(somewhere()); },
        [&] {
            person->Move(POINT{view.GetRect().right - 4, somewhere().y});
        },
        [&] { person->Release(), person->Press(); },
        [&] { person->Release(); },
        [&] { person->Key(upTo(2) ? 'A' : 'C', ctrl); },
        [&] { Clock::Advance(uint64_t(upTo(300))), PixelAt({}); },
    };
    std::optional<TRICHLINK> hit;
    events->OnOtherLinkRClick = [&](const TRICHLINK& link) { hit = link; };

    int hits = 0;
    for (int round = 0; round < 100; ++round)
    {
        for (int step = 0; step < 25; ++step)
            steps[upTo(std::size(steps))]();
        // The selection would hide the colours. A click ends it, unless that meets a box.
        person->Release();
        for (int32_t y = 0; y < view.GetRect().bottom && view.GetSelectedCount(); ++y)
            Click({0, y});
        for (int look = 0; look < 12; ++look)
        {
            const POINT point{upTo(view.GetRect().right), upTo(view.GetRect().bottom)};
            Clock::Advance(100);
            const uint32_t pixel = PixelAt(point);
            hit.reset();
            Click(point, QVMessage::RightButton);
            const bool isOnBar =
                view.GetScrollBar().IsVisible() && view.GetScrollBar().GetRect().Contains(point);
            // Letters are drawn apart, which rounds their colour. A picture is also hit above and below
            // itself, in its line.
            constexpr uint32_t roundedOff = 0x0F0F0F;
            const bool isRight = hit ? (pixel | roundedOff) == (hit->param1 | roundedOff) ||
                                           (pixel == ground && hit->param2 == isPicture)
                                     : pixel == ground || pixel == boxColour || isOnBar;
            ASSERT_TRUE(isRight) << round << " at " << point.x << ", " << point.y << ": " << std::hex << pixel
                                 << " and " << (hit ? hit->param1 : 0);
            hits += hit.has_value();
        }
    }
    EXPECT_GT(hits, 100);
}
