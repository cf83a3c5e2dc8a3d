#include "Platform/Gui/Private/WebEngine/PageWatch.h"

#include <csignal>

using namespace std::chrono_literals;

namespace
{
constexpr int timeToReact = 20; // seconds
constexpr int timeToMakeWay = 8;
} // namespace

QVPageWatch::QVPageWatch(QWebEnginePage& page, std::function<void(bool)> countSeconds)
    : QObject(&page),
      m_page(page),
      m_countSeconds(std::move(countSeconds))
{
    m_patience.callOnTimeout(
        [this]
        {
            if (!StandsStill() && --m_secondsLeft == 0)
                EndProcess();
        });
    m_nextLook.setSingleShot(true);
    m_nextLook.callOnTimeout(
        [this]
        {
            if (m_isReplaced)
                ExpectLifeWithin(timeToMakeWay);
        });
}

void QVPageWatch::ExpectDocument()
{
    // A page in an endless loop would never make way for the next one.
    if (!std::exchange(m_isReplaced, true))
        ExpectLifeWithin(timeToMakeWay);
    AwaitServer();
}

void QVPageWatch::ExpectEngine()
{
    // Any answer shows that the engine has started. We ask for the page's text, and run no script: one that
    // runs before the document has begun can leave that without our functions.
    if (!s_hasStarted)
        m_page.toPlainText([](const QString&) { s_hasStarted = true; });
}

void QVPageWatch::BeginDocument()
{
    m_isReplaced = false;
    m_patience.stop();
    AwaitServer();
}

void QVPageWatch::AwaitServer()
{
    m_silentSeconds = 0;
    m_countSeconds(true);
}

void QVPageWatch::ExpectLife()
{
    if (!m_patience.isActive())
        ExpectLifeWithin(timeToReact);
}

void QVPageWatch::ExpectLifeWithin(int seconds)
{
    m_secondsLeft = seconds;
    m_patience.start(1s);
    m_page.runJavaScript(QStringLiteral("0"),
                         [this](const QVariant&)
                         {
                             m_patience.stop();
                             m_nextLook.start(1s);
                         });
}

void QVPageWatch::EndProcess()
{
    m_patience.stop();
    const auto process = pid_t(m_page.renderProcessPid());
    m_isEnded = process > 0 && kill(process, SIGKILL) == 0;
}

bool QVPageWatch::LoseProcess()
{
    m_patience.stop();
    return std::exchange(m_isEnded, false) && m_isReplaced;
}
