#include "Platform/Gui/IQVEdit.h"

#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/RichField.h"
#include "Platform/Gui/Private/Values.h"

#include <QMouseEvent>
#include <QScrollBar>

namespace
{
// The field of the rich edits, with a single line in the middle of its height.
class Line final : public QVRichField
{
public:
    Line() : QVRichField(nullptr)
    {
        breaksLines = false;
        limit = IQVEdit::DefaultLimit;
        setLineWrapMode(NoWrap);
        // The toolkit scrolls to the caret before it knows the new width of the line, so we do it again.
        connect(horizontalScrollBar(), &QScrollBar::rangeChanged, this, [this] { ensureCursorVisible(); });
    }

private:
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->matches(QKeySequence::InsertParagraphSeparator) ||
            event->matches(QKeySequence::InsertLineSeparator))
            return event->ignore();
        QVRichField::keyPressEvent(event);
    }
    // The pointer may be above or below the line: a click there puts the caret into the line, too.
    bool viewportEvent(QEvent* event) override
    {
        const auto* const mouse = dynamic_cast<QMouseEvent*>(event);
        if (!mouse)
            return QVRichField::viewportEvent(event);
        const QPointF place(mouse->position().x(), QFontMetrics(font()).height() / 2);
        QMouseEvent copy(mouse->type(), place, mouse->globalPosition(), mouse->button(), mouse->buttons(),
                         mouse->modifiers(), mouse->pointingDevice());
        const bool isDone = QVRichField::viewportEvent(&copy);
        event->setAccepted(copy.isAccepted());
        return isDone;
    }
    void resizeEvent(QResizeEvent* event) override
    {
        QVRichField::resizeEvent(event);
        Centre();
    }
    void changeEvent(QEvent* event) override
    {
        QVRichField::changeEvent(event);
        Centre();
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        QVRichField::focusOutEvent(event);
        if (event->reason() == Qt::ActiveWindowFocusReason || event->reason() == Qt::PopupFocusReason)
            return;
        QTextCursor cursor = textCursor();
        cursor.clearSelection();
        setTextCursor(cursor);
    }

    void Centre()
    {
        setViewportMargins(0, std::max(0, (height() - QFontMetrics(font()).height() + 1) / 2), 0, 0);
    }
};

Line& Of(const QVHostedWidget* hosted) { return static_cast<Line&>(hosted->Widget()); }
} // namespace

IQVEdit::IQVEdit()
{
    QVNode::Of(*this).SetKind(u"Edit");
    auto* line = new Line;
    Host(std::make_unique<QVHostedWidget>(*this, line));
    QObject::connect(line, &QTextEdit::textChanged, Hosted()->SignalReceiver(),
                     [this] { Fire(QVEvent::EditChange); });
}

void IQVEdit::SetText(std::u16string_view text)
{
    Line& line = Of(Hosted());
    if (line.GetText() != text) // else a handler that puts the text right would call itself
        line.SetText(text);
    line.moveCursor(QTextCursor::End);
}
std::u16string IQVEdit::GetText() const { return Of(Hosted()).GetText(); }
void IQVEdit::SelectAll() { Of(Hosted()).selectAll(); }
void IQVEdit::SetPromptText(std::u16string_view text) { Of(Hosted()).setPlaceholderText(ToQt(text)); }
void IQVEdit::SetLimit(int32_t units) { Of(Hosted()).limit = units; }

bool IQVEdit::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name == "text")
        return SetText(value), true;
    if (name == "prompt")
        return SetPromptText(value), true;
    if (name == "limit")
        return QVValues::Take(QVValues::Number(value), [this](int32_t units) { SetLimit(units); });
    if (name == "digits")
        return QVValues::Take(QVValues::Flag(value),
                              [this](bool only) { Of(Hosted()).takesDigitsOnly = only; });
    return IQVHosted::SetAttribute(name, value);
}

bool IQVEdit::Act(QVMessage& message)
{
    if (message.number == QVMsg::KeyDown)
    {
        const auto data = Make<IKZData>();
        data->Set("key", message.key);
        Fire(QVEvent::EditKey, data);
    }
    return IQVHosted::Act(message);
}

// The focus is reported by two events, and a listener may wait for either.
void IQVEdit::OnFocused()
{
    Fire(QVEvent::EditFocus);
    Fire(QVEvent::EditEntered);
}
