#pragma once

#include <QTimer>
#include <QWebEnginePage>

#include <functional>

// Watches whether the document that was asked for comes, and whether the one that is there still moves. A
// server that is silent has failed; a process that hangs is ended. It is a child of the page, because the
// engine gives its last answers while the page is being destroyed.
class QVPageWatch final : public QObject
{
public:
    // Lives while the engine waits for an answer of ours. All pages stand still meanwhile, so their time does
    // not run.
    class Pause
    {
    public:
        Pause() { ++s_count; }
        ~Pause() { --s_count; }
        Pause(const Pause&) = delete;
        Pause& operator=(const Pause&) = delete;

    private:
        friend QVPageWatch;
        inline static int s_count = 0;
    };

    // `countSeconds` starts and stops a timer of our own clock, which has to call CountSecond every second.
    QVPageWatch(QWebEnginePage& page, std::function<void(bool)> countSeconds);

    // Call this before a document is asked for.
    void ExpectDocument();
    // Call this after a document was asked for. The first one has to wait for the engine, which takes seconds
    // to start on a busy computer.
    void ExpectEngine();
    void BeginDocument();
    // Call this when there is something to see, or nothing more to wait for.
    void EndSilence() { m_countSeconds(false); }
    // True when the server has been silent for too long.
    bool CountSecond() { return !StandsStill() && ++m_silentSeconds == longestSilence; }
    // Call this when the page has something to do. If it does not react in time, its process is ended.
    void ExpectLife();
    // Call this when the process has gone. True when it was ended to make way for the next document.
    bool LoseProcess();

    // True from the request for a document until that begins. What the old document still says does not
    // count.
    bool IsReplaced() const { return m_isReplaced; }

private:
    static constexpr int longestSilence = 20; // seconds

    static bool StandsStill() { return !s_hasStarted || Pause::s_count > 0; }
    void AwaitServer();
    void ExpectLifeWithin(int seconds);
    void EndProcess();

    inline static bool s_hasStarted = false; // the engine has started: it has answered once
    QWebEnginePage& m_page;
    bool m_isReplaced = true;
    bool m_isEnded = false; // we have ended the process
    const std::function<void(bool)> m_countSeconds;
    int m_silentSeconds = 0;
    // Runs out unless the page reacts. This is no timer of our own clock, because the page's process lives in
    // real time.
    QTimer m_patience;
    int m_secondsLeft = 0;
    QTimer m_nextLook; // when to check again that the old page makes way
};
