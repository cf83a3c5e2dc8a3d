#pragma once

#include "Platform/Gui/Listener.h"

#include <Qt>

class QVWindow;

// What a desktop's frame does for other windows, ours do themselves: the title bar moves the window and has
// its buttons, the edges size it.
class QVTitleBar
{
public:
    explicit QVTitleBar(QVWindow& window) : m_window(window) {}

    // From now on the buttons work. What can be maximised can be sized as well.
    void ServeButtons();
    bool IsSizable() const { return m_isSizable; }
    // The maximise button is chosen while the window is maximised.
    void ShowState();
    // Serves the pointer on the bar and at the edges. False for all other messages.
    bool Act(QVMessage& message);

    int32_t height = 0; // in units

private:
    bool Contains(POINT screen) const;
    Qt::Edges EdgesAt(POINT screen) const;
    void ToggleMaximized();

    QVWindow& m_window;
    QVListener m_buttons;
    bool m_isSizable = false;
};
