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
    // While there is one of these, the engine waits for an answer of ours, and no page moves.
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

    // The function turns a timer of our own clock on and off, which calls CountSecond.
    QVPageWatch(QWebEnginePage& page, std::function<void(bool)> countSeconds);

    // Call this before a document is asked for.
    void ExpectDocument();
    // Call this afterwards. The first document has to wait for the engine, which starts for seconds on a busy
    // computer.
    void ExpectEngine();
    void BeginDocument();
    // There is something to see, or nothing more to wait for.
    void EndSilence() { m_countSeconds(false); }
    // True when the server has been silent for too long.
    bool CountSecond() { return !StandsStill() && ++m_silentSeconds == longestSilence; }
    // Call this when the page has something to do.
    void ExpectLife();
    // Call this when the process has gone. True when it was ended to make way for the next document.
    bool LoseProcess();

    // The document that was asked for has not begun: what the old one still says is not meant for its
    // successor.
    bool IsReplaced() const { return m_isReplaced; }

private:
    static constexpr int longestSilence = 20; // seconds

    static bool StandsStill() { return !s_hasStarted || Pause::s_count > 0; }
    void AwaitServer();
    void ExpectLifeWithin(int seconds);
    void EndProcess();

    inline static bool s_hasStarted = false; // the engine, as its first answer shows
    QWebEnginePage& m_page;
    bool m_isReplaced = true;
    bool m_isEnded = false; // the process, by us
    const std::function<void(bool)> m_countSeconds;
    int m_silentSeconds = 0;
    // This timer runs out unless the page reacts. Its process lives in real time, and so this is no timer of
    // our own clock.
    QTimer m_patience;
    int m_secondsLeft = 0;
    QTimer m_nextLook; // at a page that is to make way for the next
};
