#pragma once

#include "Platform/Gui/IQVWin.h"

#include <memory>

class QTimer;

// The call that opens a modal window returns when the window has closed. So a test says beforehand what is to
// be done inside. If the deed leaves the window open, it is closed.
//
//     const WhileModal inside([&](IQVWin& rules) { GuiDriver(&rules).Click(u"confirmBtn"); });
//     person.Click(u"tipInfoBtn");
class WhileModal
{
public:
    explicit WhileModal(std::function<void(IQVWin& window)> deed);
    // A failure of the test when no window has come.
    ~WhileModal();

private:
    const std::unique_ptr<QTimer> m_watch;
};
