#include "Platform/Gui/Private/Movie/Player.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/MovieServer.h"
#include "Platform/Core/Paths.h"
#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Gui/Beat.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Painter.h"

namespace
{
constexpr uint64_t longestFetch = 10'000;
} // namespace

// --- From a name to the end

void QVPlayer::Play(std::u16string_view movie)
{
    Stop();
    m_source = QVMovieSource(movie);
    if (m_source.IsAddress())
        Fetch(movie);
    else if (!m_source.IsNothing())
        Start(m_source.Open());
}

void QVPlayer::Fetch(std::u16string_view address)
{
    if (IsOnMovieServer(address) && m_download.Download(address))
        m_patience.SetTimeout(longestFetch);
    else
        Start(m_source.Fail("it is not on the movie server"));
}

void QVPlayer::OnFetched(uint32_t code)
{
    const auto file = QString::fromStdU16String(FS::ConvertToPureFile(m_download.GetDownloadedFilePath()));
    Start(code == CKZHttpDownload::complete
              ? m_source.Read(file)
              : m_source.Fail(QString("it could not be fetched, error code = %1").arg(code)));
    m_patience.Erase();
    m_download.CancelDownload();
}

void QVPlayer::Start(std::optional<QVMovie> movie)
{
    if (!movie || !movie->loops)
        m_end.SetTimeout(movie ? uint64_t(movie->duration) : 0);
    if (!movie)
        return;
    m_start = Clock::Now64();
    m_projector.emplace(std::move(*movie));
    m_element.Redraw();
}

void QVPlayer::OnEnd()
{
    Stop();
    // The element may be gone after that.
    const auto onEnd = m_onEnd;
    onEnd();
}

void QVPlayer::Stop()
{
    m_download.CancelDownload();
    m_patience.Erase();
    m_nextFrame.Erase();
    m_end.Erase();
    m_isTurning = false;
    if (m_projector)
        Redraw(m_projector->Screen());
    m_projector.reset();
}

// --- Frames

void QVPlayer::Draw(QVPainter& painter)
{
    if (!m_projector)
        return;
    const QRect& box = painter.Box();
    // A box may be far larger than its window.
    const QRect seen = (box & painter.Target().rect()).translated(-box.topLeft());
    if (m_projector->Aim(PlaceStage(box.size()), seen) || !m_isTurning)
        Turn();
    m_wasDrawn = true;
    m_projector->Draw(painter.Qt(), box.topLeft(), painter.Changed().translated(-box.topLeft()));
}

QRectF QVPlayer::PlaceStage(QSize box) const
{
    const QSizeF own = m_projector->StageSize();
    const QSizeF size = scales ? own.scaled(box, Qt::KeepAspectRatio) : own * ScreenDpi().cy / 96;
    const QSizeF spare = box - size;
    return {QPointF(spare.width() * align.x(), spare.height() * align.y()), size};
}

void QVPlayer::Turn()
{
    m_projector->Turn(Clock::Now64() - m_start);
    m_wasDrawn = false;
    m_isTurning = m_nextFrame.SetTimeout(
        QVBeat::TimeToNext(m_projector->Loops() ? QVBeat::endlessFrame : QVBeat::frame));
}

void QVPlayer::OnFrameDue()
{
    // The last frame was empty, or nobody sees the movie. If anybody does, `Draw` starts the turning again.
    if (!m_wasDrawn)
    {
        m_isTurning = false;
        return Redraw(m_projector->Screen());
    }
    const QRect before = m_projector->Covered();
    Turn();
    Redraw(before | m_projector->Covered());
}

void QVPlayer::Redraw(const QRect& pixels)
{
    if (!pixels.isEmpty())
        m_element.RedrawRect(Util::QV::DPI::UnitsAround(ToRECT(pixels)));
}
