#include "Platform/Gui/IQVComboBox.h"
#include "Platform/Gui/IQVEdit.h"
#include "Platform/Gui/IQVRichEdit.h"
#include "Platform/Gui/IQVSlider.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <QApplication>

using namespace std::string_view_literals;

namespace
{
constexpr uint32_t ctrl = QVMessage::Ctrl;
constexpr uint32_t backspace = 8;
constexpr uint32_t tab = 9;
constexpr uint32_t enter = 13;
constexpr uint32_t end = 35;
constexpr uint32_t home = 36;
constexpr uint32_t down = 40;
} // namespace

// Two fields to type into, a drop-down list and a slider.
class FieldsTest : public GuiTest
{
protected:
    void SetUp() override
    {
        Show(R"(<Panel>
                    <Edit name="First" size="200,28"/>
                    <RichEdit name="Second" size="200,60"/>
                    <ComboBox name="List" size="200,28"/>
                    <Slider name="Slider" size="212,20" min="0" max="10"/>
                </Panel>)");
        edit = Find<IQVEdit>(u"First");
        rich = Find<IQVRichEdit>(u"Second");
    }

    // The events that an element raises from here on, as letters.
    void Note(std::u16string_view name, uint32_t event, char sign)
    {
        listener.On(Find(name), event, [=, this] { noted += sign; });
    }

    ComPtr<IQVEdit> edit;
    ComPtr<IQVRichEdit> rich;
    std::string noted;
};

TEST_F(FieldsTest, TypesComposesAndPastes)
{
    EXPECT_TRUE(person->GetCaret().IsEmpty()) << "there is nowhere to compose yet";
    person->Click(edit);
    person->Type(u"ab");
    person->Compose(u"ni");
    EXPECT_EQ(edit->GetText(), u"ab") << "nothing is decided yet";
    const RECT caret = person->GetCaret();
    EXPECT_TRUE(edit->GetRectInWindow().Contains({caret.left, caret.top}));
    EXPECT_GT(caret.left, 20);
    person->Commit(u"你好");
    EXPECT_EQ(edit->GetText(), u"ab你好");

    person->Key('A', ctrl);
    person->Key('X', ctrl);
    EXPECT_EQ(edit->GetText(), u"");
    person->Click(rich);
    person->Key('V', ctrl);
    person->Key(enter);
    person->Key('V', ctrl);
    EXPECT_EQ(rich->GetText(), u"ab你好\rab你好");
    person->LeavePicture("Layer-fields-typed");
    person->Key('Z', ctrl);
    EXPECT_EQ(rich->GetText(), u"ab你好\r");
}

TEST_F(FieldsTest, SelectsByDraggingThePointer)
{
    edit->SetText(u"一二三四");
    const RECT place = edit->GetRectInWindow();
    person->Move(POINT{place.left + 4, place.top + 14});
    person->Press();
    person->Move(POINT{place.left + 36, place.top + 14});
    person->Release();
    person->Move(POINT{place.right - 4, place.top + 14});
    person->LeavePicture("Layer-fields-selected");
    person->Type(u"x");
    EXPECT_EQ(edit->GetText(), u"x三四");
    // The whole height of the field is its line.
    for (const int32_t y : {place.top + 1, place.bottom - 2})
    {
        edit->SetText(u"一二三四");
        person->Move(POINT{place.left + 36, y});
        person->Press();
        person->Release();
        person->Type(u"x");
        EXPECT_EQ(edit->GetText(), u"一二x三四");
    }
}

TEST_F(FieldsTest, ALineScrollsWithItsCaret)
{
    edit->SetText(std::u16string(40, u'口'));
    person->Click(edit);
    for (const uint32_t key : {end, home})
    {
        person->Key(key);
        const RECT caret = person->GetCaret();
        EXPECT_TRUE(edit->GetRectInWindow().Contains({caret.left, caret.top}));
    }
}

TEST_F(FieldsTest, GoesThroughTheFieldsByTab)
{
    person->Key(tab);
    EXPECT_TRUE(edit->HasFocus());
    edit->SetText(u"ab");
    edit->SelectAll();
    loop.RunPending(); // the window comes to the front
    person->Key(tab);
    EXPECT_TRUE(rich->HasFocus());
    person->Type(u"x");
    EXPECT_EQ(rich->GetText(), u"x");
    person->Key(tab, QVMessage::Shift);
    EXPECT_TRUE(edit->HasFocus());
    person->Type(u"c");
    EXPECT_EQ(edit->GetText(), u"abc") << "what was selected is no longer";
}

TEST_F(FieldsTest, TellsOfTheFocusThatTheUserGave)
{
    Note(u"First", QVEvent::EditFocus, 'f');
    Note(u"First", QVEvent::EditEntered, 'e');
    edit->SetFocus();
    EXPECT_EQ(noted, "");
    person->Click(rich);
    person->Click(edit);
    EXPECT_EQ(noted, "fe");
}

TEST_F(FieldsTest, TellsOfKeysAndChanges)
{
    Note(u"First", QVEvent::EditChange, 'c');
    listener.On(edit, QVEvent::EditKey,
                [this](IKZData* data) { noted += data->GetNumber<uint32_t>("key") == enter ? 'E' : 'k'; });
    person->Click(edit);
    person->Type(u"a");
    person->Key(enter);
    edit->SetText(u"b");
    EXPECT_EQ(noted, "kcEc");
}

TEST_F(FieldsTest, KeepsToTheLimit)
{
    edit->SetLimit(3);
    person->Click(edit);
    person->Type(u"abcd");
    EXPECT_EQ(edit->GetText(), u"abc");
    edit->SetText(u"stored");
    person->Type(u"x");
    EXPECT_EQ(edit->GetText(), u"stored") << "whole, and no longer";
    edit->SetText(u"ab");
    for (const auto emoji : {u"\U0001F600", u"👨‍👩‍👧", u"❤️"})
        person->Commit(emoji);
    EXPECT_EQ(edit->GetText(), u"ab") << "and no half emoji";
    edit->SetLimit(8);
    person->Commit(u"💪🇨🇳x");
    EXPECT_EQ(edit->GetText(), u"ab💪🇨🇳");
    person->Key(backspace, QVMessage::Shift);
    EXPECT_EQ(edit->GetText(), u"ab💪");
    person->Key('Z', QVMessage::Ctrl);
    EXPECT_EQ(edit->GetText(), u"ab💪🇨🇳");

    rich->SetLimit(4);
    person->Click(rich);
    person->Type(u"ab");
    person->Commit(u"你好吗");
    EXPECT_EQ(rich->GetText(), u"ab你好");
    rich->SetSel(1, 1);
    person->Type(u"x");
    EXPECT_EQ(rich->GetText(), u"ab你好") << "what was there before stays";
    // The limit never lets in half a character.
    rich->SetText(u"abc");
    rich->SetSel(-1, -1);
    person->Commit(u"\U0001F600");
    EXPECT_EQ(rich->GetText(), u"abc");
    rich->SetText(u"longer than typed");
    EXPECT_EQ(rich->GetLength(), 17);
}

TEST_F(FieldsTest, AFieldForDigitsTakesNothingElse)
{
    edit->SetAttribute("digits", u"1");
    edit->SetLimit(3);
    edit->SetFocus();
    person->Type(u"a1");
    for (const auto text : {u"é", u"你好", u"x234"})
        person->Commit(text);
    EXPECT_EQ(edit->GetText(), u"123");
}

TEST_F(FieldsTest, ALineStaysOne)
{
    edit->SetFocus();
    for (const char16_t c : u"\r\n\u2028\u2029\uFDD0\uFDD1"sv)
    {
        const std::u16string text{u'a', c, u'b'};
        edit->SetText(text);
        EXPECT_EQ(edit->GetText(), u"a b");
        edit->SetText(u"");
        person->Commit(text);
        person->Type({&c, 1});
        EXPECT_EQ(edit->GetText().substr(0, 3), u"a b");
        EXPECT_EQ(edit->GetText().find_first_not_of(u"ab "), std::u16string::npos);
    }
}

TEST_F(FieldsTest, SelectsByPositions)
{
    rich->SetText(u"ab\r\ncd");
    EXPECT_EQ(rich->GetLength(), 5);
    rich->SetSel(2, 4);
    rich->ReplaceSel(u"-");
    EXPECT_EQ(rich->GetText(), u"ab-d");
    EXPECT_EQ(rich->GetSel(), (IQVRichEdit::Range{3, 3}));
    rich->SetSel(0, -1);
    EXPECT_EQ(rich->GetSel(), (IQVRichEdit::Range{0, 4}));
}

TEST_F(FieldsTest, TellsEveryChangeOfARichText)
{
    listener.On(
        rich, QVEvent::RichEditNotify,
        [this](IKZData* data)
        {
            const auto what = data->GetNumber<uint32_t>("dwNotify");
            noted += what == IQVRichEdit::TextChanged ? 't' : what == IQVRichEdit::Focused ? 'f' : 's';
        });
    person->Click(rich);
    EXPECT_EQ(std::exchange(noted, ""), "f");
    person->Type(u"a");
    EXPECT_NE(std::exchange(noted, "").find('t'), noted.npos);
    rich->Clear();
    EXPECT_NE(noted.find('t'), noted.npos);
}

TEST_F(FieldsTest, ChoosesFromTheDropDownList)
{
    const auto list = Find<IQVComboBox>(u"List");
    Note(u"List", QVEvent::SelectionChange, 's');
    for (const char16_t* month : {u"1月", u"2月", u"3月"})
        list->AddItem(month, u"data");
    EXPECT_EQ(list->GetSelected(), -1);
    EXPECT_EQ(list->GetText(), u"");
    EXPECT_EQ(noted, "");

    list->Select(1);
    EXPECT_EQ(noted, "s") << "also when code chooses";
    list->SetText(u"3月");
    EXPECT_EQ(list->GetSelected(), 2);
    person->Wheel(list, 1);
    EXPECT_EQ(list->GetSelected(), 2) << "the wheel belongs to the page";
    list->Select(0);
    list->SetFocus();
    person->Key(down);
    EXPECT_EQ(list->GetText(), u"2月");
    person->LeavePicture("Layer-fields-chosen");
    EXPECT_EQ(list->GetItemData(1), u"data");
    list->Clear();
    EXPECT_EQ(list->GetSelected(), -1);
}

TEST_F(FieldsTest, AnOpenListStaysWhenAFieldComesElsewhere)
{
    const auto list = Find<IQVComboBox>(u"List");
    list->AddItem(u"1月", u"");
    person->Click(list);
    ASSERT_TRUE(QApplication::activePopupWidget());
    const auto field =
        Util::QV::CreateElementByXtml(WriteLayout(R"(<Edit name="New" size="200,28"/>)", u"New"), window);
    EXPECT_TRUE(field);
    EXPECT_TRUE(QApplication::activePopupWidget());
    person->Key(enter);
}

TEST_F(FieldsTest, SlidesByHandAndSilentlyByCode)
{
    const auto slider = Find<IQVSlider>(u"Slider");
    Note(u"Slider", QVEvent::SliderMove, 'm');
    slider->SetValue(3);
    slider->SetValue(99);
    EXPECT_EQ(slider->GetValue(), 10);
    EXPECT_EQ(noted, "");

    const RECT place = slider->GetRectInWindow();
    person->Move(POINT{place.left + 6, place.top + 10});
    person->Press();
    EXPECT_EQ(slider->GetValue(), 0);
    person->Move(POINT{place.left + 6 + 140, place.top + 90});
    EXPECT_EQ(slider->GetValue(), 7);
    person->Release();
    person->Move(POINT{place.left + 6, place.top + 10});
    EXPECT_EQ(slider->GetValue(), 7);
    person->LeavePicture("Layer-slider");
    person->Key(end);
    EXPECT_EQ(slider->GetValue(), 10);
    EXPECT_EQ(noted, "mmm");
}
