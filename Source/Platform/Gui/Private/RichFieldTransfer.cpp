#include "Platform/Gui/Private/RichField.h"

#include "Platform/Core/Clock.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Surface.h"
#include "Platform/Gui/Private/Window.h"
#include "Platform/Windows/Private/Mime.h"
#include "Platform/Windows/System.h"

#include <QApplication>
#include <QDrag>

// --- What leaves and enters

QMimeData* QVRichField::createMimeDataFromSelection() const
{
    ClipboardData data = callback ? callback->GetClipboardData() : ClipboardData();
    if (data.GetFormats().empty())
    {
        std::u16string text;
        for (const auto& piece : Read({textCursor().selectionStart(), textCursor().selectionEnd()}))
            text += piece.text;
        std::ranges::replace(text, u'\r', u'\n');
        data.SetData(CF_UNICODETEXT, text);
    }
    return ToMime(data).release();
}

bool QVRichField::canInsertFromMimeData(const QMimeData* source) const
{
    const ClipboardData data = FromMime(source);
    return !isReadOnly() && (data.Has(CF_UNICODETEXT) || (callback && callback->CanPaste(data)));
}

void QVRichField::insertFromMimeData(const QMimeData* source)
{
    if (isReadOnly())
        return;
    const ClipboardData data = FromMime(source);
    AsOneStep(
        [&]
        {
            if (const auto held = callback; held && SUCCEEDED(held->Paste(data)))
                return;
            // A text on the clipboard ends at its first zero.
            if (const std::u16string text = data.GetData<std::u16string>(CF_UNICODETEXT).c_str();
                !text.empty())
                Insert(text);
        });
}

// --- Dragging the selection

void QVRichField::mousePressEvent(QMouseEvent* event)
{
    m_drag = Drag::None;
    if (event->button() != Qt::LeftButton || event->modifiers() & Qt::ShiftModifier)
        return QTextEdit::mousePressEvent(event);
    QTextCursor cursor = textCursor();
    const int32_t pressed = CharacterAt(event->pos());
    if (pressed >= cursor.selectionStart() && pressed < cursor.selectionEnd() &&
        Clock::Now64() >= m_thirdClickUntil)
    {
        m_drag = Drag::Gripped;
        m_grip = event->pos();
        return;
    }
    // Without a selection the toolkit has nothing to drag.
    cursor.clearSelection();
    setTextCursor(cursor);
    QTextEdit::mousePressEvent(event);
}

void QVRichField::mouseDoubleClickEvent(QMouseEvent* event)
{
    m_thirdClickUntil = Clock::Now64() + GetDoubleClickTime();
    QTextEdit::mouseDoubleClickEvent(event);
}

void QVRichField::mouseMoveEvent(QMouseEvent* event)
{
    if (m_drag == Drag::None || !m_owner)
        return QTextEdit::mouseMoveEvent(event);
    if (!(event->buttons() & Qt::LeftButton))
    {
        m_drag = Drag::None;
        return ShowDropCaret({});
    }
    if (m_drag == Drag::Gripped &&
        (event->pos() - m_grip).manhattanLength() < QApplication::startDragDistance())
        return;
    m_drag = Drag::Inside;
    const QPoint screen = event->globalPosition().toPoint();
    if (m_owner->GetScreenRect().Contains({screen.x(), screen.y()}))
        ShowDropCaret(event->pos());
    else
        DragElsewhere();
}

void QVRichField::mouseReleaseEvent(QMouseEvent* event)
{
    const Drag drag = std::exchange(m_drag, Drag::None);
    if (drag == Drag::Gripped)
        setTextCursor(cursorForPosition(event->pos()));
    else if (drag == Drag::Inside)
        DropSelection(event->pos(), event->modifiers() & Qt::ControlModifier);
    else
        QTextEdit::mouseReleaseEvent(event);
}

// Returns after the drop; the loop turns meanwhile.
void QVRichField::DragElsewhere()
{
    const ComPtr<IQVRichEdit> held = m_owner;
    QVWindow* const window = QVNode::Of(*held).Window();
    if (!window)
        return;
    ShowDropCaret({});
    m_drag = Drag::Elsewhere;
    // The desktop does not tell us when the button is released.
    window->input.Abandon();
    held->Hosted()->ForgetPress();
    auto* const drag = new QDrag(window->Surface());
    drag->setMimeData(createMimeDataFromSelection());
    const Qt::DropAction done =
        isReadOnly() ? drag->exec(Qt::CopyAction)
                     : drag->exec(Qt::CopyAction | Qt::MoveAction | Qt::LinkAction, Qt::MoveAction);
    if (std::exchange(m_drag, Drag::None) == Drag::Elsewhere && done == Qt::MoveAction && !isReadOnly())
        Insert(u"");
}

// --- Dropping

bool QVRichField::OnDrag(QEvent& event, QPoint point)
{
    auto* const drop = dynamic_cast<QDropEvent*>(&event);
    const bool isOwn = m_drag == Drag::Elsewhere;
    if (!drop || isReadOnly() || !(isOwn || canInsertFromMimeData(drop->mimeData())))
        return ShowDropCaret({}), false;
    // Our limit may keep out a part of the text. So another program or edit must copy it, not move it and
    // delete the original.
    if ((!drop->source() || (!isOwn && limit > 0)) && drop->possibleActions() & Qt::CopyAction)
        drop->setDropAction(Qt::CopyAction);
    if (event.type() != QEvent::Drop)
        return ShowDropCaret(point), true;
    if (isOwn)
    {
        m_drag = Drag::None;
        DropSelection(point, drop->dropAction() != Qt::MoveAction);
    }
    else
        Drop(drop->mimeData(), point);
    return true;
}

void QVRichField::ShowDropCaret(std::optional<QPoint> point)
{
    const QRect caret = point && !isReadOnly() ? cursorRect(cursorForPosition(*point)) : QRect();
    if (std::exchange(m_dropCaret, caret) != caret)
        viewport()->update();
}

void QVRichField::Drop(const QMimeData* source, QPoint point)
{
    ShowDropCaret({});
    const QTextCursor target = cursorForPosition(point);
    const int32_t start = target.position();
    setTextCursor(target);
    insertFromMimeData(source);
    Select(start, textCursor().position());
    if (m_owner)
        m_owner->SetFocus();
}

// Objects are moved as they are, even if no clipboard format could carry them.
void QVRichField::DropSelection(QPoint point, bool copies)
{
    ShowDropCaret({});
    if (isReadOnly())
        return;
    if (copies)
        return Drop(std::unique_ptr<QMimeData>(createMimeDataFromSelection()).get(), point);
    QTextCursor source = textCursor();
    const IQVRichEdit::Range range{source.selectionStart(), source.selectionEnd()};
    const int32_t target = cursorForPosition(point).position();
    if (target >= range.start && target <= range.end)
        return;
    setTextCursor(cursorForPosition(point));
    AsOneStep(
        [&]
        {
            const auto pieces = Read(range);
            source.removeSelectedText();
            for (const auto& piece : pieces)
                Put(piece);
        });
    Select(target < range.start ? target : target - (range.end - range.start), textCursor().position());
}

void QVRichField::Select(int32_t start, int32_t end)
{
    const int32_t last = document()->characterCount() - 1;
    QTextCursor cursor = textCursor();
    cursor.setPosition(std::clamp(start, 0, last));
    cursor.setPosition(std::clamp(end, 0, last), QTextCursor::KeepAnchor);
    setTextCursor(cursor);
}
