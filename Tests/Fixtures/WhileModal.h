#pragma once

#include "Platform/Gui/IQVWin.h"

#include <memory>

class QTimer;

// A modal window holds the test's own steps until it has gone, so what is done in it is said beforehand. What
// the deed leaves open is closed.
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
