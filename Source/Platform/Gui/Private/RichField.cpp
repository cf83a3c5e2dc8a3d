#include "Platform/Gui/Private/RichField.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/Private/Emoji.h"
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
constexpr int emojiType = objectType + 1;
constexpr int objectProperty = QTextFormat::UserProperty; // the object's address, or the emoji's text

bool BreaksLine(char16_t c)
{
    // The toolkit's documents use the last two between their frames, and break the line there.
    constexpr std::u16string_view breaks = u"\r\n\u2028\u2029\uFDD0\uFDD1";
    return breaks.find(c) != breaks.npos;
}

// Whether there is a word so long that it fills many lines. Chinese does not count, because the toolkit
// breaks its lines between any two characters.
bool HasEndlessWord(std::u16string_view text)
{
    constexpr size_t endless = 2000;
    constexpr char16_t firstChinese = 0x2E80;
    size_t length = 0;
    return std::ranges::any_of(
        text,
        [&](char16_t c) { return (length = c <= u' ' || c >= firstChinese ? 0 : length + 1) > endless; });
}

// How many UTF-16 units the key types.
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

QVRichField::QVRichField(IQVRichEdit* owner) : m_owner(owner)
{
    setFrameShape(QFrame::NoFrame);
    setAcceptRichText(false);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    viewport()->setAutoFillBackground(false);
    document()->setDocumentMargin(0);
    paragraph.setRightMargin(1); // for the caret behind the text, or before a line that runs to the left
    ApplyParagraph();
    // A field whose lines break never scrolls sideways, though the caret may stand behind an object that is
    // wider than the field.
    QScrollBar* const sideways = horizontalScrollBar();
    connect(sideways, &QScrollBar::valueChanged, this,
            [=, this]
            {
                if (breaksLines)
                    sideways->setValue(0);
            });
    // Where letters run both ways the caret has a small flag, and the toolkit leaves parts of it behind. So
    // whenever the caret blinks, the whole field is painted. The object that makes it blink is not in the
    // toolkit's interface.
    for (const QObject* const part : children())
        if (part->inherits("QWidgetTextControl"))
            connect(part, SIGNAL(updateRequest(QRectF)), viewport(), SLOT(update()));
    for (const int type : {objectType, emojiType})
        document()->documentLayout()->registerHandler(type, this);
}

void QVRichField::LetGo()
{
    m_owner = nullptr;
    m_afterPaint.Erase();
    callback = nullptr;
    ForgetObjects();
}

// --- Content

std::u16string QVRichField::Cleaned(std::u16string_view text) const
{
    std::u16string plain = Util::Text::ReplaceAll(text, u"\r\n", u"\r");
    std::erase(plain, IQVRichEdit::objectMark);
    if (takesDigitsOnly)
        std::erase_if(plain, [](char16_t c) { return c < u'0' || c > u'9'; });
    if (!breaksLines)
        std::ranges::replace_if(plain, BreaksLine, u' ');
    return plain;
}

std::u16string QVRichField::GetText() const
{
    std::u16string text;
    for (const IQVRichEdit::Piece& piece : Read({0, document()->characterCount() - 1}))
        piece.object ? text += IQVRichEdit::objectMark : text += piece.text;
    return text;
}

void QVRichField::SetText(std::u16string_view text)
{
    ForgetObjects();
    {
        const QSignalBlocker isOneChange(text.empty() ? nullptr : this);
        setPlainText({});
    }
    setWordWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    document()->setUndoRedoEnabled(false);
    AsOneStep([&] { Put({.text = Cleaned(text)}); });
    document()->setUndoRedoEnabled(true);
    moveCursor(QTextCursor::Start);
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
                     : std::max(0, limit - Length() + UnitsBefore(cursor.selectionEnd()) -
                                       UnitsBefore(cursor.selectionStart()));
}

int32_t QVRichField::UnitsBefore(int32_t position) const
{
    int32_t units = position;
    for (const EmojiPlace& emoji : FindEmoji())
        units += emoji.position < position ? emoji.furtherUnits : 0;
    return units;
}

int32_t QVRichField::PositionAfter(int32_t units) const
{
    int32_t position = units;
    for (const EmojiPlace& emoji : FindEmoji())
        if (emoji.position < position)
            position = std::max(emoji.position, position - emoji.furtherUnits);
    return position;
}

std::vector<IQVRichEdit::Piece> QVRichField::Read(IQVRichEdit::Range positions) const
{
    std::vector<IQVRichEdit::Piece> pieces;
    const QString text = document()->toRawText();
    const auto marks = FindMarks();
    for (int32_t position = positions.start; position < positions.end; ++position)
    {
        const char16_t c = text.at(position).unicode();
        const auto mark = marks.find(position);
        const QTextFormat format = mark == marks.end() ? QTextFormat() : mark->second;
        if (IQVRichObject* const object = ObjectOf(format))
        {
            pieces.push_back({.object = object});
            continue;
        }
        if (pieces.empty() || pieces.back().object)
            pieces.emplace_back();
        if (const std::u16string emoji = EmojiOf(format); !emoji.empty())
            pieces.back().text += emoji;
        else
            pieces.back().text += c == QChar::ParagraphSeparator || c == QChar::LineSeparator ? u'\r' : c;
    }
    return pieces;
}

bool QVRichField::Insert(std::u16string_view text)
{
    const std::u16string plain = Cleaned(text);
    const std::u16string_view fitting = Util::Text::CutAtCluster(plain, size_t(Room()));
    // When nothing of the text fits, the selection stays.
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
    if (belowBaseline)
        format.setVerticalAlignment(QTextCharFormat::AlignBottom);
    m_objects[&object] = {&object, format};
    object.m_field = this;
    AsOneStep([&] { Put({.object = &object}); });
    return true;
}

void QVRichField::Put(const IQVRichEdit::Piece& piece)
{
    const QString mark(QChar(IQVRichEdit::objectMark));
    if (piece.object)
        return textCursor().insertText(mark, m_objects.at(piece.object).format);
    QTextCursor replaced = textCursor();
    const int32_t start = replaced.selectionStart(), end = replaced.selectionEnd();
    const int32_t parts = CountPartsBefore(start, piece.text);
    const std::u16string whole = TextIn({start - parts, start}) + piece.text;
    // A word that fills many lines would take too long: for each of them, the toolkit reads the word to its
    // end.
    if (HasEndlessWord(whole))
        setWordWrapMode(QTextOption::WrapAnywhere);
    replaced.setPosition(start - parts);
    replaced.setPosition(end, QTextCursor::KeepAnchor);
    replaced.removeSelectedText();
    for (const auto& [text, picture] : Emoji::Split(whole, FontPixels()))
    {
        QTextCharFormat format;
        if (!picture.isNull())
        {
            format.setObjectType(emojiType);
            format.setProperty(objectProperty, ToQt(text));
            format.setVerticalAlignment(QTextCharFormat::AlignBottom);
        }
        textCursor().insertText(picture.isNull() ? ToQt(text) : mark, format);
    }
}

// The toolkit joins neighbouring insertions to one step of undo, but only while the document counts as
// modified.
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

bool QVRichField::IsComposing() const { return !textCursor().block().layout()->preeditAreaText().isEmpty(); }

void QVRichField::TellTyping(size_t units)
{
    if (m_owner && !isReadOnly())
        m_owner->Tell(IQVRichEdit::Typing, uint32_t(units));
}

// To be called before the caret is moved: the toolkit also counts what is being composed, gets past the end
// of the text, and crashes.
void QVRichField::EndComposing()
{
    QInputMethodEvent nothing;
    QTextEdit::inputMethodEvent(&nothing);
}

void QVRichField::keyPressEvent(QKeyEvent* event)
{
    const bool isModifier = event->key() >= Qt::Key_Shift && event->key() <= Qt::Key_ScrollLock;
    if (IsComposing() && !isModifier)
    {
        QGuiApplication::inputMethod()->reset();
        EndComposing();
    }
    const qsizetype typed = TypedBy(*event);
    if (typed)
        TellTyping(size_t(typed));
    const std::u16string text = event->text().toStdU16String();
    const std::u16string plain = Cleaned(text);
    if (typed > Room() || (typed && plain.empty()))
        return event->accept();
    if (typed && !isReadOnly() &&
        (plain != text || Util::Text::EmojiLength(text) ||
         CountPartsBefore(textCursor().selectionStart(), text)))
        return void(Insert(text)), event->accept();
    // Not every desktop gives this key its usual meaning.
    if (event->keyCombination() == (Qt::CTRL | Qt::Key_Y) && !isReadOnly())
        return redo(), event->accept();
    QTextEdit::keyPressEvent(event);
}

void QVRichField::inputMethodEvent(QInputMethodEvent* event)
{
    if (isReadOnly())
        return EndComposing(), event->ignore(); // the toolkit would insert the word
    const std::u16string committed = event->commitString().toStdU16String();
    if (!committed.empty())
    {
        TellTyping(Cleaned(committed).size());
        {
            // A button that is on while there is text must not go off and on under a click.
            const QSignalBlocker quiet(this);
            EndComposing();
        }
        if (event->replacementLength() > 0)
        {
            const int32_t start = textCursor().position() + event->replacementStart();
            Select(start, start + event->replacementLength());
        }
        Insert(committed);
        event->setCommitString({});
    }
    QTextEdit::inputMethodEvent(event);
}

// The toolkit also offers a read-only field to input methods, which would open their candidates over it.
QVariant QVRichField::inputMethodQuery(Qt::InputMethodQuery query) const
{
    return query == Qt::ImEnabled ? isEnabled() && !isReadOnly() : QTextEdit::inputMethodQuery(query);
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
    const auto marks = FindMarks();
    const auto mark = marks.find(position);
    return mark == marks.end() ? nullptr : ObjectOf(mark->second);
}

// A cursor would know the formats, too, but shapes its whole line at every step.
std::map<int32_t, QTextFormat> QVRichField::FindMarks() const
{
    std::map<int32_t, QTextFormat> found;
    for (QTextBlock block = document()->begin(); block.isValid(); block = block.next())
        for (const auto& [start, length, format] : block.textFormats())
            for (int i = 0; format.objectType() >= objectType && i < length; ++i)
                found.emplace_hint(found.end(), block.position() + start + i, format);
    return found;
}

int32_t QVRichField::PositionOf(const IQVRichObject& object) const
{
    const auto marks = FindMarks();
    const auto mark =
        std::ranges::find_if(marks, [&](const auto& each) { return ObjectOf(each.second) == &object; });
    return mark == marks.end() ? -1 : mark->first;
}

QRect QVRichField::PlaceOf(const IQVRichObject& object) const { return PlaceOf(object, PositionOf(object)); }

QRect QVRichField::PlaceOf(const IQVRichObject& object, int32_t position) const
{
    const QTextBlock block = document()->findBlock(position);
    if (!block.isValid() || object.IsHidden())
        return {};
    const QPointF corner = document()->documentLayout()->blockBoundingRect(block).topLeft();
    // The positions in the layout also count the text that is being composed.
    const QTextLayout& layout = *block.layout();
    int32_t index = position - block.position();
    index += layout.preeditAreaPosition() <= index ? int32_t(layout.preeditAreaText().size()) : 0;
    const QTextLine line = layout.lineForTextPosition(index);
    if (!line.isValid())
        return {};
    const auto [width, height] = object.GetExtent();
    const double bottom = line.y() + line.ascent() + (IsBelowBaseline(object) ? line.descent() : 0);
    // An object in a text that runs left begins at its right edge.
    const QPointF place(std::min(line.cursorToX(index), line.cursorToX(index + 1)), bottom - height);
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

// --- Emoji

std::u16string QVRichField::EmojiOf(const QTextFormat& format)
{
    return format.objectType() == emojiType ? format.stringProperty(objectProperty).toStdU16String() : u"";
}

std::vector<QVRichField::EmojiPlace> QVRichField::FindEmoji() const
{
    std::vector<EmojiPlace> found;
    for (const auto& [position, format] : FindMarks())
        if (const auto emoji = EmojiOf(format); emoji.size() > 1)
            found.push_back({position, int32_t(emoji.size()) - 1});
    return found;
}

std::u16string QVRichField::TextIn(IQVRichEdit::Range positions) const
{
    const auto pieces = Read(positions);
    return pieces.empty() ? std::u16string() : pieces.back().text;
}

int32_t QVRichField::CountPartsBefore(int32_t position, const std::u16string& text) const
{
    // The end of a keycap follows two characters: its key, and a sign that is not seen. Any other part
    // follows an emoji, which is one character of the document.
    for (const int32_t count : {1, 2})
        if (const std::u16string parts = TextIn({std::max(0, position - count), position});
            !parts.empty() && Util::Text::EmojiLength(parts + text) > parts.size())
            return count;
    return 0;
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

bool QVRichField::IsBelowBaseline(const IQVRichObject& object) const
{
    return m_objects.at(&object).format.verticalAlignment() == QTextCharFormat::AlignBottom;
}

QSizeF QVRichField::intrinsicSize(QTextDocument*, int, const QTextFormat& format)
{
    // An emoji counts as high as letters. Otherwise a line without letters would stand lower than others,
    // with a short caret.
    const double letters = QFontMetricsF(font()).height();
    if (const std::u16string emoji = EmojiOf(format); !emoji.empty())
        return QSizeF(Emoji::InText(emoji, FontPixels()).width(), letters);
    const IQVRichObject* const object = ObjectOf(format);
    if (!object || object->IsHidden())
        return {0, 0};
    const auto [width, height] = object->GetExtent();
    // The lines' spacing has room for what stands out above the letters.
    const bool fits = IsBelowBaseline(*object) && height <= std::max(letters, paragraph.lineHeight());
    return QSizeF(width, fits ? letters : height);
}

void QVRichField::drawObject(QPainter* painter, const QRectF& rect, QTextDocument*, int /*position*/,
                             const QTextFormat& format)
{
    if (const std::u16string emoji = EmojiOf(format); !emoji.empty())
    {
        const QImage picture = Emoji::InText(emoji, FontPixels());
        const int top = fontMetrics().ascent() - Emoji::Ascent(picture);
        return painter->drawImage(rect.topLeft().toPoint() + QPoint(0, top), picture);
    }
    const ComPtr<IQVRichObject> object = ObjectOf(format);
    if (!object || object->IsHidden())
        return;
    const auto [width, height] = object->GetExtent();
    const QRect place(QPointF(rect.left(), rect.bottom() - height).toPoint(), QSize(width, height));
    if (!place.intersects(this->rect().translated(0, verticalScrollBar()->value())))
        return;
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
