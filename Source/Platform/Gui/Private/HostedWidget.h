#pragma once

#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Gui/IQVElement.h"
#include "Platform/Gui/Private/Native.h"

#include <QPointer>
#include <QWidget>

class QInputMethodQueryEvent;
class QPainter;
struct QVFont;

// Wide text as the widgets take it.
inline QString ToQt(std::u16string_view text) { return QStringView(text).toString(); }

// A widget that lives in an element, inside the padding of its looks; see IQVHosted.
class QVHostedWidget final : public QObject
{
public:
    QVHostedWidget(IQVElement& element, QWidget* widget);
    ~QVHostedWidget() override;

    IQVElement& Element() const { return m_element; }
    QWidget& Widget() const { return *m_widget; }
    // For a widget that must not be deleted in the middle of something: it stays while this is locked.
    std::weak_ptr<QWidget> Lease() const { return m_widget; }
    // The receiver of the widget's signals: what it says when this has gone reaches nobody.
    QObject* Ear() const { return m_ear.get(); }
    // Takes size, font and colour from the element.
    void Adapt();
    void Draw(QPainter& painter, QPoint corner);
    // True when the widget had use for the event.
    bool Pass(const QVNativeEvent& event);
    // The pointer is elsewhere.
    void Leave();
    // The release of the button will not come.
    void ForgetPress() { m_pressed = nullptr; }
    QVCursor CursorAt(POINT screen) const;
    // Of the widget, in pixels of the element.
    QPoint Corner() const;

    // Else it leads to the next element of the window.
    bool takesTab = false;

private:
    bool eventFilter(QObject* object, QEvent* event) override;
    QWidget* At(QPointF position) const;
    QWidget* KeyTarget() const;
    bool PassMouse(const QMouseEvent& event, QPointF position);
    bool PassWheel(const QWheelEvent& event, QPointF position);
    bool PassKeys(QEvent& event);
    bool AnswerInputMethod(QInputMethodQueryEvent& event) const;

    IQVElement& m_element;
    const std::shared_ptr<QWidget> m_widget;
    std::unique_ptr<QObject> m_ear = std::make_unique<QObject>();
    QPointer<QWidget> m_pressed;
    const QVFont* m_font = nullptr;
    uint32_t m_colour = 0;
};
