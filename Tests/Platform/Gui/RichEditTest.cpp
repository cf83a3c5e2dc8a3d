#include "Platform/Gui/IQVRichEdit.h"

#include "Platform/Graphics/Canvas.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Windows/Clipboard.h"
#include "Tests/Fixtures/AllEmoji.h"
#include "Tests/Platform/Gui/GuiTest.h"

namespace
{
constexpr uint32_t ctrl = QVMessage::Ctrl;
constexpr uint32_t backspace = 8;
constexpr uint32_t red = 0xFFFF0000;

struct Square final : IQVRichObject
{
    explicit Square(int32_t size = 20) { SetExtent({size, size}); }
    void Draw(const CanvasPtr& canvas, const RECT& rect) override { FillCanvas(canvas, rect, red); }
    QVCursor GetCursor() const override { return QVCursor::Hand; }
};
} // namespace

class RichEditTest : public GuiTest
{
protected:
    void SetUp() override
    {
        Show(R"(<RichEdit name="edit" size="200,100"/>)");
        edit = Find<IQVRichEdit>(u"edit");
        edit->SetFocus();
    }

    ComPtr<IQVRichEdit> edit;
};

TEST_F(RichEditTest, AnObjectIsDrawnAndMetWhereItIsSaidToBe)
{
    edit->SetLineSpacing(30);
    edit->SetIndent(10);
    for (const bool belowBaseline : {false, true})
    {
        const auto square = Make<Square>();
        edit->ReplaceSel(u"\rab");
        ASSERT_TRUE(edit->InsertObject(square, belowBaseline));
        edit->ReplaceSel(u"cd");
        edit->SetSel(edit->GetLength() - 4, edit->GetLength() - 4);
        person->Compose(u"nihao");
        loop.RunPending();
        const RECT place = edit->GetObjectRect(*square);
        EXPECT_EQ(person->GetPixel({place.left, place.top}), red);
        EXPECT_EQ(person->GetPixel({place.right - 1, place.bottom - 1}), red);
        person->Commit(u"");

        const RECT settled = edit->GetObjectRect(*square);
        int32_t index = 0;
        EXPECT_EQ(edit->ObjectFromPos({settled.right - 2, settled.top + 9}, &index).Get(), square.Get());
        EXPECT_EQ(index, edit->GetLength() - 3);
        EXPECT_EQ(edit->CharFromPos(edit->PosFromChar(index)), index);
        person->Move(POINT{settled.left + 2, settled.top + 9});
        EXPECT_EQ(person->GetCursor(), QVCursor::Hand);
        square->SetHidden(true);
        loop.RunPending();
        EXPECT_NE(person->GetPixel({settled.left + 2, settled.top + 9}), red);
        edit->Clear();
        EXPECT_FALSE(square->GetContainer());
    }
}

TEST_F(RichEditTest, AnObjectIsWhereItIsSaidToBeWhicheverWayTheTextRuns)
{
    for (const auto& [before, behind] : {std::pair(u"ab", u"cd"),
                                         {u"אב", u"גד"},
                                         {u"אב", u""},
                                         {u"你אב", u"גד"},
                                         {u"אב", u"你"},
                                         {u"你", u"אב"}})
    {
        const auto square = Make<Square>();
        edit->SetText(before);
        edit->SetSel(-1, -1);
        edit->InsertObject(square, true);
        edit->ReplaceSel(behind);
        edit->SetSel(0, 0);
        loop.RunPending();
        const RECT place = edit->GetObjectRect(*square);
        EXPECT_EQ(person->GetPixel({place.left, place.top}), red);
        EXPECT_EQ(person->GetPixel({place.right - 1, place.bottom - 1}), red);
        for (const int32_t x : {place.left + 1, place.right - 2})
            EXPECT_EQ(edit->ObjectFromPos({x, place.top + 9}, nullptr).Get(), square.Get());
    }
}

TEST_F(RichEditTest, UndoBringsAnObjectBack)
{
    const auto square = Make<Square>();
    person->Type(u"a\u00A0");
    edit->InsertObject(square, true);
    person->Type(u"b");
    EXPECT_EQ(edit->GetText(), u"a\u00A0\uFFFCb");
    person->Key('A', ctrl);
    person->Key(backspace);
    person->Key('Z', ctrl);
    const auto content = edit->GetContent({1, -1});
    ASSERT_EQ(content.size(), 3u);
    EXPECT_EQ(content[1].object.Get(), square.Get());
    person->Key('Y', ctrl);
    EXPECT_EQ(edit->GetText(), u"");
}

TEST_F(RichEditTest, TheLimitHoldsForEveryWayInAndCutsNoCluster)
{
    const std::u16string offered = u"x👨‍👩‍👧y";
    SetClipboardText(offered);
    edit->SetLimit(8);
    const std::function<void()> ways[] = {[&] { EXPECT_FALSE(edit->ReplaceSel(offered)); },
                                          [&] { person->Commit(offered); }, [&] { person->Key('V', ctrl); }};
    for (const auto& way : ways)
    {
        edit->SetText(u"abc");
        edit->SetSel(1, 2);
        way();
        EXPECT_EQ(edit->GetText(), u"axc");
    }
    edit->SetLimit(3);
    EXPECT_FALSE(edit->InsertObject(Make<Square>(), true));
}

TEST_F(RichEditTest, AnEmojiIsOneStepOfTheCaretAndOneBackspace)
{
    const std::vector<std::u16string> all = AllEmoji();
    for (size_t index = 0; index < all.size(); index += 20)
    {
        const std::u16string& emoji = all[index];
        const std::u16string text = u"a" + emoji + emoji;
        edit->SetText(text);
        edit->SetSel(0, -1);
        edit->Copy();
        ASSERT_EQ(GetClipboardText(), text);
        edit->SetSel(-1, -1);
        person->Key(QVKey::Left);
        person->Key(QVKey::Left);
        ASSERT_EQ(edit->GetSel(), (IQVRichEdit::Range{1, 1}));
        edit->SetSel(-1, -1);
        person->Key(backspace, QVMessage::Shift);
        ASSERT_EQ(edit->GetText(), u"a" + emoji);
        person->Key(backspace);
        ASSERT_EQ(edit->GetText(), u"a");
    }
    for (const auto part : {u"👨", u"\u200D", u"👧", u"🏽", u"3", u"\uFE0F", u"\u20E3", u"🇨", u"🇳"})
        person->Commit(part);
    for (int emoji = 0; emoji < 3; ++emoji)
        person->Key(backspace);
    EXPECT_EQ(edit->GetText(), u"a");
}

TEST_F(RichEditTest, TheCaretStandsAsHighBesideEmojiAsBesideLetters)
{
    const auto caretBehind = [this](std::u16string_view text)
    {
        edit->SetText(text);
        edit->SetSel(-1, -1);
        const RECT caret = person->GetCaret();
        return std::pair(caret.top, caret.bottom);
    };
    for (const int32_t spacing : {0, 30})
    {
        edit->SetLineSpacing(spacing);
        for (const auto text : {u"😀", u"你😀", u"😀你"})
            EXPECT_EQ(caretBehind(text), caretBehind(u"你"));
    }
}

TEST_F(RichEditTest, NothingMovesWhenALetterComesToAnObjectOrAnObjectToALetter)
{
    edit->SetLineSpacing(30);
    edit->SetText(u"你");
    edit->SetSel(-1, -1);
    const int32_t caret = person->GetCaret().bottom;
    for (const int32_t size : {10, 20, 24})
    {
        const auto square = Make<Square>(size);
        edit->SetText(u"");
        edit->InsertObject(square, true);
        const RECT alone = edit->GetObjectRect(*square);
        EXPECT_EQ(person->GetCaret().bottom, caret);
        edit->ReplaceSel(u"你");
        EXPECT_EQ(edit->GetObjectRect(*square), alone);
        EXPECT_EQ(person->GetCaret().bottom, caret);
    }
}

TEST_F(RichEditTest, TheCaretIsSeenBeforeALineThatRunsLeft)
{
    edit->SetText(u"שלום");
    person->Key(QVKey::Home);
    const RECT caret = person->GetCaret();
    EXPECT_GT(caret.left, 150);
    EXPECT_LE(caret.right, edit->GetRectInWindow().right);
}

TEST_F(RichEditTest, NeverScrollsSideways)
{
    const auto square = Make<Square>(), wide = Make<Square>();
    wide->SetExtent({500, 20});
    edit->InsertObject(square, false);
    edit->InsertObject(wide, false);
    loop.RunPending();
    const RECT place = edit->GetObjectRect(*square);
    EXPECT_EQ(person->GetPixel({place.left, place.top}), red);
}

TEST_F(RichEditTest, GoesOnRepaintingAfterItHadNoSize)
{
    edit->SetSize(0, 0);
    edit->SetSize(200, 100);
    const auto square = Make<Square>();
    const auto pixel = [&]
    {
        loop.RunPending();
        return person->GetPixel({25, 15});
    };
    EXPECT_NE(pixel(), red);
    edit->InsertObject(square, false);
    EXPECT_EQ(pixel(), red);
    square->SetExtent({5, 20});
    EXPECT_NE(pixel(), red);
}

TEST_F(RichEditTest, AKeyThatTheInputMethodLetsThroughEndsTheComposing)
{
    constexpr uint32_t pageDown = 34, end = 35, down = 40;
    for (const uint32_t key : {pageDown, end, down})
    {
        edit->SetText(u"a");
        person->Key(end);
        person->Compose(u"nihaonihaonihaonihaonihaonihaonihaonihaonihaonihaonihaonihao");
        person->Key(key);
        EXPECT_FALSE(edit->IsComposing());
        person->Commit(u"你好");
        EXPECT_EQ(edit->GetText(), u"a你好");
    }
}

TEST_F(RichEditTest, AnInputMethodMayCommitSeveralLines)
{
    edit->SetText(u"a");
    edit->SetSel(-1, -1);
    person->Compose(u"nihao");
    person->Commit(u"你\n👍🏽好");
    EXPECT_EQ(edit->GetText(), u"a你\r👍🏽好");
    edit->SetSel(0, 0);
    EXPECT_FALSE(edit->IsComposing()) << "the letters stayed in the first line";
    person->Key('Z', ctrl);
    EXPECT_EQ(edit->GetText(), u"a");
}
