#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVRichEdit.h"

#include <QAbstractTextDocumentLayout>
#include <QTextEdit>

#include <map>

// The widget inside every text input: the toolkit's text field, with our limit, objects and clipboard
// formats. It may outlive its owner until the event that it is handling has ended. Points are its own pixels.
// In its document an emoji is one character, as an object is; limits and lengths count the units of its text.
class QVRichField : public QTextEdit, public QTextObjectInterface
{
    Q_OBJECT
    Q_INTERFACES(QTextObjectInterface)

public:
    // A field without an owner reports no typing, and holds no objects.
    explicit QVRichField(IQVRichEdit* owner);
    // The field forgets the owner, the callback and all objects.
    void LetGo();
    IQVRichEdit* Owner() const { return m_owner; }

    // --- Content (RichField.cpp)

    void SetText(std::u16string_view text);
    std::u16string GetText() const;
    // The document counts a last break that nobody typed.
    int32_t Length() const { return UnitsBefore(document()->characterCount() - 1); }
    int32_t Room() const;
    int32_t UnitsBefore(int32_t position) const;
    // The last position that has no more than so many units before it.
    int32_t PositionAfter(int32_t units) const;
    std::vector<IQVRichEdit::Piece> Read(IQVRichEdit::Range positions) const;
    // Selects a range, and puts the caret at `end`.
    void Select(int32_t start, int32_t end);
    bool Insert(std::u16string_view text);
    bool Insert(IQVRichObject& object, bool belowBaseline);
    void ApplyParagraph();
    // An input method shows text that is not decided yet.
    bool IsComposing() const;

    // --- Objects (RichField.cpp)

    void OnObjectResized();
    void Redraw(const IQVRichObject& object);
    QRect PlaceOf(const IQVRichObject& object) const;
    IQVRichObject* ObjectAt(QPoint point, int32_t* position) const;

    // --- Clipboard and drags (RichFieldTransfer.cpp)

    // Something is dragged over the field, away from it, or dropped. True when the field would take it.
    bool OnDrag(QEvent& event, QPoint point);

    int32_t limit = 0;
    bool breaksLines = true;
    bool takesDigitsOnly = false;
    QTextBlockFormat paragraph;
    ComPtr<IQVRichEditCallback> callback;

protected:
    QSizeF intrinsicSize(QTextDocument*, int position, const QTextFormat& format) override;
    void drawObject(QPainter* painter, const QRectF& rect, QTextDocument*, int position,
                    const QTextFormat& format) override;
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;

    QMimeData* createMimeDataFromSelection() const override;
    bool canInsertFromMimeData(const QMimeData* source) const override;
    void insertFromMimeData(const QMimeData* source) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    struct Embedded
    {
        ComPtr<IQVRichObject> object;
        QTextCharFormat format;
    };

    // The text as the field can take it: each line break is one unit, and no character passes for an object.
    std::u16string Cleaned(std::u16string_view text) const;
    void TellTyping(size_t units);
    void EndComposing();
    // Replaces the selection, whatever the limit.
    void Put(const IQVRichEdit::Piece& piece);
    // Makes the change a step of undo by itself.
    void AsOneStep(const std::function<void()>& change);
    void ForgetObjects();
    struct EmojiPlace
    {
        int32_t position;
        int32_t furtherUnits; // besides the one that the emoji has in the document
    };
    std::vector<EmojiPlace> FindEmoji() const;
    // The text between these positions that follows the last object there.
    std::u16string TextIn(IQVRichEdit::Range positions) const;
    // An emoji may be typed in parts. Counts the parts before the position that make one emoji together with
    // the text.
    int32_t CountPartsBefore(int32_t position, const std::u16string& text) const;
    // The emoji that stands in the text as an object with this format; empty for any other format.
    static std::u16string EmojiOf(const QTextFormat& format);
    int FontPixels() const { return QFontInfo(font()).pixelSize(); }
    // Where objects and emoji stand, with their formats.
    std::map<int32_t, QTextFormat> FindMarks() const;
    IQVRichObject* ObjectOf(const QTextFormat& format) const;
    IQVRichObject* ObjectAt(int32_t position) const;
    // -1 for an object that is not in the text.
    int32_t PositionOf(const IQVRichObject& object) const;
    QRect PlaceOf(const IQVRichObject& object, int32_t position) const;
    // Whether the object stands at the bottom of its line, and not on the baseline.
    bool IsBelowBaseline(const IQVRichObject& object) const;
    void LayOutAnew();
    // The position of the character under the point; -1 beside the text.
    int32_t CharacterAt(QPoint point) const;

    void ShowDropCaret(std::optional<QPoint> point);
    void DragElsewhere();
    void Drop(const QMimeData* source, QPoint point);
    void DropSelection(QPoint point, bool copies);

    IQVRichEdit* m_owner;
    std::map<const IQVRichObject*, Embedded> m_objects;
    bool m_isInStep = false;
    bool m_isPainting = false;
    CKZTimerCallbackPtr m_afterPaint{[this](uint32_t) { LayOutAnew(); }};

    // The toolkit's own dragging is not used, because it takes a drop on our window for one in another
    // program.
    enum class Drag
    {
        None,
        Gripped,  // the selection was pressed, and has not moved yet
        Inside,   // it follows the pointer within the field
        Elsewhere // the pointer has left the field, and the desktop drags the selection
    };
    Drag m_drag = Drag::None;
    QPoint m_grip;
    uint64_t m_thirdClickUntil = 0;
    QRect m_dropCaret;
};
