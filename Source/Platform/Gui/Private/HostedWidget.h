#pragma once

#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Gui/IQVElement.h"
#include "Platform/Gui/Private/Native.h"

#include <QPointer>
#include <QWidget>

class QPainter;
class QVSurface;
struct QVFont;

// Wide text as the widgets take it.
inline QString ToQt(std::u16string_view text) { return QStringView(text).toString(); }

// A widget that lives in an element, inside the padding of its looks; see IQVHosted. To the toolkit it is a
// child of the window, at the element's place and with its focus: so lists open beside it, and input methods
// find its caret. Only its picture and the pointer come by way of the element.
class QVHostedWidget final : public QObject
{
public:
    QVHostedWidget(IQVElement& element, QWidget* widget);
    ~QVHostedWidget() override;

    // Brings the widgets of a window to where their elements are.
    static void PlaceAll(QVSurface& surface);
    // The word that an input method is still composing becomes text of its field.
    static void FinishComposing();

    QWidget& Widget() const { return *m_widget; }
    // For a widget that must not be deleted in the middle of something: it stays while this is locked.
    std::weak_ptr<QWidget> Lease() const { return m_widget; }
    // Connect the widget's signals to this object. It is deleted with this one, and later signals reach
    // nobody.
    QObject* SignalReceiver() const { return m_signalReceiver.get(); }
    // Takes size, font and colour from the element.
    void Adapt();
    void Draw(QPainter& painter, QPoint corner);
    // True when the widget had use for the event.
    bool Pass(const QVNativeEvent& event);
    // Call this when the pointer has left the element.
    void Leave();
    // Call this when the release of the button will not be reported.
    void ForgetPress() { m_pressed = nullptr; }
    QVCursor CursorAt(POINT screen) const;
    // The widget's corner, in pixels from the element's.
    QPoint Corner() const;

    // False for a web page, which has looks of its own.
    bool wearsLooks = true;

private:
    bool eventFilter(QObject* part, QEvent* event) override;
    // Null takes it out of the window.
    void Place(QVSurface* surface);
    void GiveUpFocus();
    QWidget* At(QPointF position) const;
    bool PassMouse(const QMouseEvent& event, QPointF position);
    bool PassWheel(const QWheelEvent& event, QPointF position);
    bool PassKey(QEvent& event);

    IQVElement& m_element;
    const std::shared_ptr<QWidget> m_widget;
    std::unique_ptr<QObject> m_signalReceiver = std::make_unique<QObject>();
    QPointer<QWidget> m_pressed;
    bool m_isDrawing = false;
    const QVFont* m_font = nullptr;
    uint32_t m_colour = 0;
};
