#pragma once

#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVElement.h"
#include "Platform/Gui/Private/Movie/MovieSource.h"
#include "Platform/Gui/Private/Movie/Projector.h"

// The inside of a movie element: it gets the movie, and keeps its time. The end comes by the clock; frames
// come only as long as they are drawn.
class QVPlayer
{
public:
    QVPlayer(IQVElement& element, std::function<void()> onEnd) : m_element(element), m_onEnd(std::move(onEnd))
    {
    }

    void Play(std::u16string_view movie);
    void Stop();
    void Draw(QVPainter& painter);

    QPointF align{0.5, 0.5}; // the share of the spare room that lies left of the stage, and above it
    bool scales = true;

private:
    void Fetch(std::u16string_view address);
    void OnFetched(uint32_t code);
    void Start(std::optional<QVMovie> movie);
    void OnEnd();

    QRectF PlaceStage(QSize box) const;
    void Turn();
    void OnFrameDue();
    void Redraw(const QRect& pixels);

    IQVElement& m_element;
    const std::function<void()> m_onEnd;
    QVMovieSource m_source;
    std::optional<QVProjector> m_projector;
    uint64_t m_start = 0;
    bool m_isTurning = false; // the next frame is asked for
    bool m_wasDrawn = false;  // this frame

    CKZHttpDownload m_download{[this](uint32_t code) { OnFetched(code); }};
    CKZTimerCallbackPtr m_patience{[this](uint32_t) { OnFetched(CKZHttpDownload::broken); }};
    CKZTimerCallbackPtr m_nextFrame{[this](uint32_t) { OnFrameDue(); }};
    CKZTimerCallbackPtr m_end{[this](uint32_t) { OnEnd(); }};
};
