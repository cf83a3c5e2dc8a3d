#include "Tests/Fixtures/Monkey.h"

#include "Platform/Core/Text.h"
#include "Platform/Gui/Private/Node.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/Reach.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>
#include <gtest/gtest.h>

#include <iostream>

namespace
{
constexpr size_t stepsOfAnOuting = 40;
constexpr size_t mostAttempts = 300; // a third of them wait a second
constexpr size_t diaryLines = 40;

// Milliseconds between two deeds: in the middle of an animation, after a reply, after a time-out.
constexpr int64_t pauses[] = {0, 0, 0, 0, 20, 20, 20, 20, 100, 100, 300, 300, 600, 600, 1500, 4000};

constexpr std::u16string_view texts[] = {
    u"你好",
    u"hello world",
    u"1",
    u"520",
    u"0",
    u"-1",
    u"99999999999",
    u"@",
    u" ",
    u"😀👩‍👩‍👧",
    u"\xD83D",
    u"%s%n%d",
    u"<b>&amp;\"'",
    u"../..\\x",
    u"http://a.example/?b=c",
    u"\x202Eعربي",
    u"很长很长很长很长很长很长很长很长很长很长很长很长很长很长很长很长的一句话"};

struct Key
{
    uint32_t code;
    uint32_t flags = 0;
};
constexpr Key keys[] = {{13},
                        {13},
                        {13},
                        {27},
                        {9},
                        {9},
                        {9, QVMessage::Shift},
                        {' '},
                        {8},
                        {46},
                        {33},
                        {34},
                        {35},
                        {36},
                        {37},
                        {38},
                        {39},
                        {40},
                        {36, QVMessage::Shift},
                        {37, QVMessage::Shift},
                        {13, QVMessage::Ctrl},
                        {'A', QVMessage::Ctrl},
                        {'C', QVMessage::Ctrl},
                        {'X', QVMessage::Ctrl},
                        {'V', QVMessage::Ctrl},
                        {'Z', QVMessage::Ctrl},
                        {'Y', QVMessage::Ctrl}};
} // namespace

void Monkey::Play(WholeProgram& program, size_t steps)
{
    m_attempts = 0;
    bool owesPause = true;
    program.TakeSteps(
        [&]
        {
            // A deed that opens a modal window returns only when that has closed, so the pause after the deed
            // is a step of its own.
            if (!(owesPause = !owesPause))
                program.Pass(Pick(pauses));
            else if (m_steps % stepsOfAnOuting == stepsOfAnOuting - 1)
                SeekRoom(program);
            else
                Step(program);
            return m_steps < steps && !testing::Test::HasFailure();
        });
}

void Monkey::Step(WholeProgram& program)
{
    ++m_steps;
    if (WorkDropDownList())
        return;
    if (QWidget::find(WId(program.window->GetHandle()))->isMinimized())
        return Note("restore"), program.window->Restore();
    ASSERT_FALSE(Reach::Windows().empty()) << "no window takes input, after\n" << Diary();
    Touch(Choose());
}

void Monkey::SeekRoom(WholeProgram& program)
{
    if (program.IsRoomFree())
        return m_attempts = 0, Step(program);
    if (m_attempts == 0)
        Note("seek the room");
    if (++m_attempts < mostAttempts)
        return program.TryToFreeRoom();
    GuiDriver(program.window).LeavePicture("Monkey-stuck");
    ADD_FAILURE() << "there is no way back to the room, after\n" << Diary();
}

// The toolkit's own window, which takes all input while it is open.
bool Monkey::WorkDropDownList()
{
    const QPointer<QWidget> list = QApplication::activePopupWidget();
    if (!list)
        return false;
    Note("choose in a list");
    std::vector<Qt::Key> strokes(Roll(6), Roll(4) ? Qt::Key_Down : Qt::Key_End);
    strokes.push_back(Roll(4) ? Qt::Key_Return : Qt::Key_Escape);
    for (const Qt::Key stroke : strokes)
        if (QKeyEvent event(QEvent::KeyPress, stroke, Qt::NoModifier); list)
            QApplication::sendEvent(list->focusWidget() ? list->focusWidget() : list.data(), &event);
    if (list)
        list->close();
    return true;
}

Monkey::Target Monkey::Choose()
{
    const auto windows = Reach::Windows();
    std::vector<Target> all;
    std::vector<std::string> fresh;
    for (const auto& window : windows)
        for (const auto& element : Reach::Elements(*window))
        {
            all.push_back({element, Reach::PathOf(*element)});
            if (std::exchange(m_lastSeen[all.back().path], m_steps) + 2 < m_steps)
                fresh.push_back(all.back().path);
        }
    if (!fresh.empty())
        m_fresh = std::move(fresh);

    // Takes the least touched of a few elements. Mostly they are drawn from those that have just appeared, so
    // that a menu is used once it is open.
    std::vector<Target> pool;
    if (Roll(3))
        std::ranges::copy_if(all, std::back_inserter(pool),
                             [this](const Target& each)
                             { return std::ranges::find(m_fresh, each.path) != m_fresh.end(); });
    if (pool.empty())
        m_fresh.clear(), pool = std::move(all);
    // Buttons do more than the pictures and texts between them.
    if (Roll(2))
        std::erase_if(pool, [](const Target& each)
                      { return QVNode::Of(*each.element).focus == QVNode::Focus::Never; });
    std::optional<Target> best;
    for (size_t draws = Roll(8) && !pool.empty() ? 1 + Roll(24) : 0; draws > 0; --draws)
    {
        Target drawn = Pick(pool);
        if (best && m_touches[best->path] <= m_touches[drawn.path])
            continue;
        if (const auto point = Reach::PointOf(*drawn.element))
            drawn.point = *point, best = std::move(drawn);
    }
    if (best)
        return *best;
    const auto window = Pick(windows);
    return {window, Reach::PathOf(*window), Anywhere(*window)};
}

void Monkey::Touch(const Target& target)
{
    const auto window = target.element->GetOwnerWin();
    ++m_touches[target.path];
    const auto note = [&](const char* deed)
    {
        Note(std::string(deed) + ' ' + target.path + ' ' + std::to_string(target.point.x) + ',' +
             std::to_string(target.point.y));
    };
    const size_t deed = Roll(20);
    GuiDriver hand(window);
    hand.Move(target.point);
    if (deed == 0)
        return note("point at");
    if (deed == 1)
        return note("wheel over"), hand.Wheel(target.element, int32_t(Roll(11)) - 7);
    window->Activate();
    if (deed == 2)
        return note("drag"), Drag(hand, *window, target.point);
    if (deed == 3)
        return note("double-click"), hand.DoubleClick(target.element);
    if (deed == 4)
        return PressKey(hand);

    const uint32_t button = deed <= 6 ? QVMessage::RightButton : QVMessage::LeftButton;
    note(button == QVMessage::RightButton ? "right-click" : "click");
    hand.Press(button);
    hand.Release(button);
    const bool isField = target.element->HasFocus() && hand.GetCursor() == QVCursor::Text;
    for (size_t times = isField ? 1 + Roll(4) : deed == 7; times > 0; --times)
        Roll(2) ? Type(hand) : PressKey(hand);
}

void Monkey::Drag(GuiDriver& hand, IQVWin& window, POINT from)
{
    const auto near = [this](int32_t place) { return place + int32_t(Roll(161)) - 80; };
    hand.Press();
    for (size_t moves = 1 + Roll(3); moves > 0; --moves)
        hand.Move(Roll(4) ? POINT{near(from.x), near(from.y)} : Anywhere(window));
    hand.Release();
}

void Monkey::Type(GuiDriver& hand)
{
    const size_t which = Roll(std::size(texts));
    const size_t manner = Roll(4);
    Note("type text " + std::to_string(which));
    if (manner == 0)
        hand.Type(texts[which]);
    else if (manner == 1)
        hand.Compose(texts[which]);
    else
        hand.Commit(texts[which]);
}

void Monkey::PressKey(GuiDriver& hand)
{
    const auto [code, flags] = Pick(keys);
    Note("key " + std::to_string(code) + '+' + std::to_string(flags));
    hand.Key(code, flags);
}

POINT Monkey::Anywhere(IQVWin& window)
{
    const RECT place = window.GetScreenRect();
    return {int32_t(Roll(size_t(place.Width()) + 1)), int32_t(Roll(size_t(place.Height()) + 1))};
}

void Monkey::Note(const std::string& deed)
{
    m_diary.push_back(std::to_string(m_steps) + ' ' + deed + '\n');
    if (isTalkative)
        std::cout << m_diary.back() << std::flush;
    if (m_diary.size() > diaryLines)
        m_diary.pop_front();
}

std::string Monkey::Diary() const
{
    std::string lines;
    for (const std::string& line : m_diary)
        lines += line;
    return lines;
}
