#pragma once

#include <QWidget>

#include <optional>

class QVWindow;

// The toolkit's widget for a window. When an event of the widget destroys the window, the widget lives until
// that event has ended.
class QVSurface final : public QWidget
{
public:
    QVSurface(QVWindow& window, Qt::WindowFlags flags);

    QVWindow* Window() const { return m_window; }
    // The picture that is on the screen, to be painted on; null where it does not have 32 bits.
    QImage* Pixels() const;
    // No event reaches the window any more, and the widget is deleted when the loop turns.
    void LetGo();

    // Unlike setWindowFlags, this leaves a shown widget on the screen.
    void SetFlags(Qt::WindowFlags flags);
    // Shows the widget, which the desktop keeps above the owner. The owner may be null.
    void Appear(QVSurface* owner, bool isModal);
    // The desktop lets these edges follow the pointer, or the whole window, until the button goes up.
    void BeginDrag(Qt::Edges edges);

protected:
    bool event(QEvent* event) override;
    bool eventFilter(QObject* nativeWindow, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void moveEvent(QMoveEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override { mousePressEvent(event); }
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dragLeaveEvent(QDragLeaveEvent* event) override;
    void dropEvent(QDropEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    // Tab goes through the elements, and on from the last field of a page.
    bool focusNextPrevChild(bool next) override;

private:
    void OnBlockedInput(const QEvent& event);
    void Shape(const QImage& picture, const QRegion& painted);

    QVWindow* m_window;
    // The visible part of a window with round corners, where the desktop cannot blend it.
    std::optional<QRegion> m_shape;
    bool m_isDragged = false;
};
