#pragma once

#include <QRect>

class QWindow;

// What we ask of the desktop, and what we tell its window manager past the toolkit. Places are pixels.
namespace QVDesktop
{
// The screen at that point, else the first one, less its task bars.
QRect AreaAt(QPoint point);
// False where no compositor runs: there, what is see-through in a window is black.
bool BlendsWindows();

// Call this before the window is shown. The toolkit's own modality is not used, because other windows would
// then get neither clicks nor the desktop's "close", and we want to hear both.
void MarkModal(QWindow& window);
// Call this while the window is shown.
void UnmarkModal(QWindow& window);
// Call this when the button was released before the window manager had taken over a move or a sizing.
// Otherwise the window manager would wait for the release for ever.
void CancelDrag(QWindow& window);
} // namespace QVDesktop
