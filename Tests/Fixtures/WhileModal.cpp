#include "Tests/Fixtures/WhileModal.h"

#include "Tests/Fixtures/Reach.h"

#include <QTimer>
#include <gtest/gtest.h>

WhileModal::WhileModal(std::function<void(IQVWin& window)> deed) : m_watch(std::make_unique<QTimer>())
{
    m_watch->callOnTimeout(
        [this, deed = std::move(deed), before = Reach::Modals().size()]
        {
            const auto windows = Reach::Modals();
            if (windows.size() <= before)
                return;
            m_watch->stop();
            const ComPtr<IQVWin> window = windows.back();
            deed(*window);
            window->Destroy();
        });
    m_watch->start(0);
}

WhileModal::~WhileModal() { EXPECT_FALSE(m_watch->isActive()) << "no modal window has opened"; }
