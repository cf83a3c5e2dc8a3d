#include "Tests/Fixtures/WhileModal.h"

#include "Platform/Gui/Private/Window.h"

#include <QTimer>
#include <gtest/gtest.h>

#include <algorithm>

namespace
{
// Includes hidden windows, which Reach leaves out.
std::vector<QVWindow*> ModalWindows()
{
    std::vector<QVWindow*> found;
    std::ranges::copy_if(QVWindow::All(), std::back_inserter(found), &QVWindow::IsModal);
    return found;
}
} // namespace

WhileModal::WhileModal(std::function<void(IQVWin& window)> deed) : m_watch(std::make_unique<QTimer>())
{
    m_watch->callOnTimeout(
        [this, deed = std::move(deed), before = ModalWindows().size()]
        {
            const auto windows = ModalWindows();
            if (windows.size() <= before)
                return;
            m_watch->stop();
            const ComPtr<IQVWin> window = &windows.back()->element;
            deed(*window);
            window->Destroy();
        });
    m_watch->start(0);
}

WhileModal::~WhileModal() { EXPECT_FALSE(m_watch->isActive()) << "no modal window has opened"; }
