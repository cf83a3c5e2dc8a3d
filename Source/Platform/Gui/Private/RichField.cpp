#include "Platform/Gui/Private/RichField.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/HostedWidget.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QTextBlock>

namespace
{
constexpr int objectType = QTextFormat::UserObject;
constexpr int objectProperty = QTextFormat::UserProperty;

// Each break is one unit, and nothing passes for an object.
std::u16string Cleaned(std::u16string_view text)
{
    std::u16string plain = Util::Text::ReplaceAll(text, u"\r\n", u"\r");
    std::erase(plain, IQVRichEdit::objectMark);
    return plain;
}

// In UTF-16 units.
qsizetype TypedBy(const QKeyEvent& key)
{
    if (key.matches(QKeySequence::InsertParagraphSeparator) || key.matches(QKeySequence::InsertLineSeparator))
        return 1;
    // With any further modifier, the keypad's too, the toolkit types the key's character.
    const bool isShortcut = (key.modifiers() & ~Qt::ShiftModifier) == Qt::ControlModifier;
    const QString text = key.text();
    if (text.isEmpty() || isShortcut)
        return 0;
    return text.front().category() == QChar::Other_Control && text.front() != u'\t' ? 0 : text.size();
}
} // namespace

QVRichField::QVRichField(IQVRichEdit& owner) : m_owner(&owner)
{
    setFrameShape(QFrame::NoFrame);
    setAcceptRichText(false);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    viewport()->setAutoFillBackground(false);
    document()->setDocumentMargin(0);
    document()->documentLayout()->registerHandler(objectType, this);
}

void QVRichField::LetGo()
{
    m_owner = nullptr;
    m_afterPaint.Erase();
    callback = nullptr;
    ForgetObjects();
}

// --- Content

void QVRichField::SetText(std::u16string_view text)
{
    ForgetObjects();
    setPlainText(ToQt(Cleaned(text)));
    if (!paragraph.isEmpty())
        ApplyParagraph();
}

void QVRichField::ApplyParagraph()
{
    const QSignalBlocker isNoChangeOfText(this);
    document()->setUndoRedoEnabled(false);
    QTextCursor all(document());
    all.select(QTextCursor::Document);
    all.setBlockFormat(paragraph);
    document()->setUndoRedoEnabled(true);
}

int32_t QVRichField::Room() const
{
    const QTextCursor cursor = textCursor();
    return limit < 1 ? INT32_MAX
                     : std::max(0, limit - Length() + cursor.selectionEnd() - cursor.selectionStart());
}

std::vector<IQVRichEdit::Piece> QVRichField::Read(IQVRichEdit::Range range) const
{
    std::vector<IQVRichEdit::Piece> pieces;
    const QString text = document()->toRawText();
    for (int32_t position = range.start; position < range.end; ++position)
    {
        const char16_t c = text.at(position).unicode();
        if (IQVRichObject* const object = c == IQVRichEdit::objectMark ? ObjectAt(position) : nullptr)
        {
            pieces.push_back({.object = object});
            continue;
        }
        if (pieces.empty() || pieces.back().object)
            pieces.emplace_back();
        pieces.back().text += c == QChar::ParagraphSeparator || c == QChar::LineSeparator ? u'\r' : c;
    }
    return pieces;
}

bool QVRichField::Insert(std::u16string_view text)
{
    const std::u16string plain = Cleaned(text);
    const std::u16string_view fitting = Util::Text::CutAtCluster(plain, size_t(Room()));
    // The selection does not go for something that does not come.
    if (!fitting.empty() || text.empty())
        AsOneStep([&] { Put({.text = std::u16string(fitting)}); });
    return fitting.size() == plain.size();
}

bool QVRichField::Insert(IQVRichObject& object, bool belowBaseline)
{
    if (!m_owner || Room() < 1 || (object.m_field && object.m_field != this))
        return false;
    QTextCharFormat format;
    format.setObjectType(objectType);
    format.setProperty(objectProperty, qulonglong(&object));
    m_objects[&object] = {&object, format, belowBaseline, textCursor().selectionStart()};
    object.m_field = this;
    AsOneStep([&] { Put({.object = &object}); });
    return true;
}

void QVRichField::Put(const IQVRichEdit::Piece& piece)
{
    if (piece.object)
        textCursor().insertText(QChar(IQVRichEdit::objectMark), m_objects.at(piece.object).format);
    else
        textCursor().insertText(ToQt(piece.text), {});
}

// The document joins neighbouring insertions only while it counts as modified.
void QVRichField::AsOneStep(const std::function<void()>& change)
{
    if (m_isInStep)
        return change();
    const ComPtr<IQVRichEdit> held = m_owner;
    QTextCursor step = textCursor();
    document()->setModified(false);
    step.beginEditBlock();
    {
        const QScopedValueRollback inStep(m_isInStep, true);
        change();
    }
    step.endEditBlock();
    document()->setModified(false);
    ensureCursorVisible();
}

// --- Typing

void QVRichField::TellTyping(size_t units)
{
    if (m_owner && !isReadOnly())
        m_owner->Tell(IQVRichEdit::Typing, uint32_t(units));
}

void QVRichField::keyPressEvent(QKeyEvent* event)
{
    // The toolkit counts what is being composed when it moves the caret, past the end of the text, and then
    // crashes.
    const bool isModifier = event->key() >= Qt::Key_Shift && event->key() <= Qt::Key_ScrollLock;
    if (m_owner && m_owner->IsComposing() && !isModifier)
    {
        QGuiApplication::inputMethod()->reset();
        QInputMethodEvent nothing;
        QTextEdit::inputMethodEvent(&nothing);
    }
    const qsizetype typed = TypedBy(*event);
    if (typed)
        TellTyping(size_t(typed));
    if (typed > Room())
        return event->accept();
    // Not every desktop gives this key its usual meaning.
    if (event->keyCombination() == (Qt::CTRL | Qt::Key_Y) && !isReadOnly())
        return redo(), event->accept();
    // The toolkit would take an emoji apart piece by piece.
    if (QTextCursor cursor = textCursor(); event->keyCombination() == QKeyCombination(Qt::Key_Backspace) &&
                                           !cursor.hasSelection() && !isReadOnly())
    {
        cursor.movePosition(QTextCursor::PreviousCharacter, QTextCursor::KeepAnchor);
        if (cursor.selectedText().size() > 1)
            return cursor.removeSelectedText(), event->accept();
    }
    QTextEdit::keyPressEvent(event);
}

void QVRichField::inputMethodEvent(QInputMethodEvent* event)
{
    const std::u16string committed = Cleaned(event->commitString().toStdU16String());
    if (!committed.empty())
    {
        TellTyping(committed.size());
        const size_t room = size_t(Room()) + size_t(std::clamp(event->replacementLength(), 0, Length()));
        event->setCommitString(ToQt(Util::Text::CutAtCluster(committed, room)), event->replacementStart(),
                               event->replacementLength());
    }
    QTextEdit::inputMethodEvent(event);
}

// --- Objects

void QVRichField::ForgetObjects()
{
    for (const auto& [key, embedded] : std::exchange(m_objects, {}))
        embedded.object->m_field = nullptr;
}

IQVRichObject* QVRichField::ObjectOf(const QTextFormat& format) const
{
    const auto found =
        m_objects.find(reinterpret_cast<IQVRichObject*>(format.property(objectProperty).toULongLong()));
    return format.objectType() == objectType && found != m_objects.end() ? found->second.object.Get()
                                                                         : nullptr;
}

IQVRichObject* QVRichField::ObjectAt(int32_t position) const
{
    if (position < 0 || position >= Length() || document()->characterAt(position) != IQVRichEdit::objectMark)
        return nullptr;
    // A cursor has the format of what stands before it.
    QTextCursor after(document());
    after.setPosition(position + 1);
    return ObjectOf(after.charFormat());
}

int32_t QVRichField::PositionOf(const IQVRichObject& object) const
{
    const auto found = m_objects.find(&object);
    if (found == m_objects.end())
        return -1;
    int32_t& position = found->second.lastPosition;
    if (ObjectAt(position) == &object)
        return position;
    const QString text = document()->toRawText();
    position = -1;
    do
        position = int32_t(text.indexOf(QChar(IQVRichEdit::objectMark), position + 1));
    while (position >= 0 && ObjectAt(position) != &object);
    return position;
}

QRect QVRichField::PlaceOf(const IQVRichObject& object) const { return PlaceOf(object, PositionOf(object)); }

QRect QVRichField::PlaceOf(const IQVRichObject& object, int32_t position) const
{
    const QTextBlock block = document()->findBlock(position);
    if (!block.isValid() || object.IsHidden())
        return {};
    const QPointF corner = document()->documentLayout()->blockBoundingRect(block).topLeft();
    // The lines also hold what is being composed.
    const QTextLayout& layout = *block.layout();
    int32_t index = position - block.position();
    index += layout.preeditAreaPosition() <= index ? int32_t(layout.preeditAreaText().size()) : 0;
    const QTextLine line = layout.lineForTextPosition(index);
    if (!line.isValid())
        return {};
    const auto [width, height] = object.GetExtent();
    const QPointF place(line.cursorToX(index), line.y() + line.ascent() + Overhang(object) - height);
    return {(corner + place).toPoint() - QPoint(0, verticalScrollBar()->value()), QSize(width, height)};
}

int32_t QVRichField::CharacterAt(QPoint point) const
{
    return document()->documentLayout()->hitTest(point + QPoint(0, verticalScrollBar()->value()),
                                                 Qt::ExactHit);
}

IQVRichObject* QVRichField::ObjectAt(QPoint point, int32_t* position) const
{
    const int32_t caret = cursorForPosition(point).position();
    for (const int32_t beside : {caret, caret - 1})
        if (IQVRichObject* const object = ObjectAt(beside);
            object && PlaceOf(*object, beside).contains(point))
        {
            if (position)
                *position = beside;
            return object;
        }
    return nullptr;
}

void QVRichField::Redraw(const IQVRichObject& object)
{
    const QRect place = (PlaceOf(object) & rect()).translated(m_owner->Hosted()->Corner());
    if (!place.isEmpty())
        m_owner->RedrawRect(Util::QV::DPI::UnitsAround(ToRECT(place)));
}

// An object may learn its size when it is first drawn; the lines cannot change under the painter.
void QVRichField::OnObjectResized()
{
    if (m_isPainting)
        m_afterPaint.SetTimeout(0);
    else
        LayOutAnew();
}

void QVRichField::LayOutAnew() { document()->markContentsDirty(0, document()->characterCount()); }

// The toolkit stands every object on the baseline, and is told only of what lies above it.
int32_t QVRichField::Overhang(const IQVRichObject& object) const
{
    return m_objects.at(&object).isBelowBaseline
               ? std::min(fontMetrics().descent(), object.GetExtent().cy - 1)
               : 0;
}

QSizeF QVRichField::intrinsicSize(QTextDocument*, int, const QTextFormat& format)
{
    const IQVRichObject* const object = ObjectOf(format);
    if (!object || object->IsHidden())
        return {0, 0};
    return QSizeF(object->GetExtent().cx, object->GetExtent().cy - Overhang(*object));
}

void QVRichField::drawObject(QPainter* painter, const QRectF& rect, QTextDocument*, int position,
                             const QTextFormat& format)
{
    const ComPtr<IQVRichObject> object = ObjectOf(format);
    if (!object || object->IsHidden())
        return;
    const QRect place(rect.topLeft().toPoint(), QSize(object->GetExtent().cx, object->GetExtent().cy));
    if (!place.intersects(this->rect().translated(0, verticalScrollBar()->value())))
        return;
    m_objects.at(object).lastPosition = position;
    const CanvasPtr canvas = CreateCanvas(place.width(), place.height());
    if (!canvas)
        return;
    object->Draw(canvas, {0, 0, place.width(), place.height()});
    painter->drawImage(place.topLeft(), canvas->pixels);
}

void QVRichField::paintEvent(QPaintEvent* event)
{
    const QScopedValueRollback painting(m_isPainting, true);
    QTextEdit::paintEvent(event);
    if (!m_dropCaret.isEmpty())
        QPainter(viewport()).fillRect(m_dropCaret, palette().text());
}
