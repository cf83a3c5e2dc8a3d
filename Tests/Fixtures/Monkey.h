#pragma once

#include "Tests/Fixtures/WholeProgram.h"

#include <deque>

class GuiDriver;

// Clicks, drags and types in whatever window takes input, in the same way for the same seed. The monkey knows
// no feature: it prefers elements that have just appeared or that it has seldom touched. Every so often it
// goes back to the room, and fails the test when there is no way back.
class Monkey
{
public:
    explicit Monkey(uint32_t seed) : m_dice(seed) {}

    // Plays until it has taken so many steps in all, or has ended the program.
    void Play(WholeProgram& program, size_t steps);

    size_t CountSteps() const { return m_steps; }
    // How often each element was touched, by its path.
    const std::map<std::string, size_t>& Touched() const { return m_touches; }
    // The last deeds, a line each.
    std::string Diary() const;
    // Prints each deed before it is done, to find the one that crashes.
    bool isTalkative = false;

private:
    struct Target
    {
        ComPtr<IQVElement> element;
        std::string path;
        POINT point;
    };

    void Step(WholeProgram& program);
    void SeekRoom(WholeProgram& program);
    bool WorkDropDownList();
    Target Choose();
    void Touch(const Target& target);
    void Drag(GuiDriver& hand, IQVWin& window, POINT from);
    void Type(GuiDriver& hand);
    void PressKey(GuiDriver& hand);

    POINT Anywhere(IQVWin& window);
    size_t Roll(size_t count) { return m_dice() % count; }
    template <class List>
    auto Pick(const List& list)
    {
        return list[Roll(std::size(list))];
    }
    void Note(const std::string& deed);

    std::mt19937 m_dice;
    size_t m_steps = 0;
    size_t m_attempts = 0; // to get back to the room
    std::map<std::string, size_t> m_touches;
    std::map<std::string, size_t> m_lastSeen; // the step
    std::vector<std::string> m_fresh;         // what appeared last
    std::deque<std::string> m_diary;
};
