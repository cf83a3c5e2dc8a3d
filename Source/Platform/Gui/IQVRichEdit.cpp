#include "Platform/Gui/IQVRichEdit.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/RichField.h"
#include "Platform/Gui/Private/Values.h"

#include <QScrollBar>
#include <QTextBlock>

#include <algorithm>

IQVRichEdit::IQVRichEdit()
{
    QVNode::Of(*this).SetKind(u"RichEdit");
    auto* edit = new QVRichField(this);
    Host(std::make_unique<QVHostedWidget>(*this, edit));

    QObject* const receiver = Hosted()->SignalReceiver();
    QObject::connect(edit, &QTextEdit::textChanged, receiver, [this] { Tell(TextChanged); });
    QObject::connect(edit, &QTextEdit::selectionChanged, receiver, [this] { OnSelectionChanged(); });
    QObject::connect(edit, &QTextEdit::cursorPositionChanged, receiver, [this] { OnSelectionChanged(); });
    const QScrollBar* const bar = edit->verticalScrollBar();
    QObject::connect(bar, &QScrollBar::rangeChanged, receiver, [this] { OnScrolled(); });
    QObject::connect(bar, &QScrollBar::valueChanged, receiver, [this] { OnScrolled(); });
}

IQVRichEdit::~IQVRichEdit() { Field().LetGo(); }

HRESULT IQVRichEdit::Create(IQVElement* parent, IKZData* data)
{
    const HRESULT result = IQVHosted::Create(parent, data);
    m_bar->SetName(u"re_vscroll");
    m_bar->Create(this);
    return result;
}

void IQVRichEdit::OnDestroy() { Field().LetGo(); }

QVRichField& IQVRichEdit::Field() const { return static_cast<QVRichField&>(Hosted()->Widget()); }

// --- Content

void IQVRichEdit::SetText(std::u16string_view text) { Field().SetText(text); }

std::u16string IQVRichEdit::GetText() const { return Field().GetText(); }
int32_t IQVRichEdit::GetLength() const { return Field().Length(); }
std::vector<IQVRichEdit::Piece> IQVRichEdit::GetContent(Range range) const
{
    const Range units = Within(range);
    return Field().Read({Field().PositionAfter(units.start), Field().PositionAfter(units.end)});
}

IQVRichEdit::Range IQVRichEdit::Within(Range range) const
{
    const int32_t length = GetLength();
    const auto within = [=](int32_t position) { return position < 0 ? length : std::min(position, length); };
    return {within(range.start), within(range.end)};
}

void IQVRichEdit::SetSel(int32_t start, int32_t end)
{
    const Range range = Within({start, end});
    Field().Select(Field().PositionAfter(range.start), Field().PositionAfter(range.end));
}

IQVRichEdit::Range IQVRichEdit::GetSel() const
{
    const QTextCursor cursor = Field().textCursor();
    return {Field().UnitsBefore(cursor.selectionStart()), Field().UnitsBefore(cursor.selectionEnd())};
}

bool IQVRichEdit::ReplaceSel(std::u16string_view text) { return Field().Insert(text); }
bool IQVRichEdit::InsertObject(IQVRichObject* object, bool belowBaseline)
{
    return object && Field().Insert(*object, belowBaseline);
}

void IQVRichEdit::SetLimit(int32_t units) { Field().limit = units; }
int32_t IQVRichEdit::GetLimit() const { return Field().limit; }
int32_t IQVRichEdit::GetRoom() const { return Field().Room(); }
void IQVRichEdit::SetReadOnly(bool readOnly) { Field().setReadOnly(readOnly); }
bool IQVRichEdit::IsReadOnly() const { return Field().isReadOnly(); }
bool IQVRichEdit::IsComposing() const { return Field().IsComposing(); }

// --- Clipboard

void IQVRichEdit::SetCallback(IQVRichEditCallback* callback)
{
    Field().callback = IsDestroyed() ? nullptr : callback;
}
void IQVRichEdit::Cut() { Field().cut(); }
void IQVRichEdit::Copy() { Field().copy(); }
void IQVRichEdit::Paste() { Field().paste(); }
bool IQVRichEdit::CanPaste() const { return Field().canPaste(); }

// --- Looks

void IQVRichEdit::SetTextColor(uint32_t argb)
{
    QVNode::Of(*this).AlterLooks([=](QVLook& look) { look.color = argb; });
}
void IQVRichEdit::SetLineSpacing(int32_t units)
{
    Field().paragraph.setLineHeight(Util::QV::DPI::ScaleY(units), QTextBlockFormat::MinimumHeight);
    Field().ApplyParagraph();
}
void IQVRichEdit::SetIndent(int32_t units)
{
    Field().paragraph.setLeftMargin(Util::QV::DPI::ScaleX(units));
    Field().ApplyParagraph();
}
void IQVRichEdit::ScrollCaret() { Field().ensureCursorVisible(); }

bool IQVRichEdit::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name == "text")
        return SetText(value), true;
    if (name == "limit")
        return QVValues::Take(QVValues::Number(value), [this](int32_t units) { SetLimit(units); });
    if (name == "readonly")
        return QVValues::Take(QVValues::Flag(value), [this](bool readOnly) { SetReadOnly(readOnly); });
    return IQVHosted::SetAttribute(name, value);
}

// --- Places

int32_t IQVRichEdit::CharFromPos(POINT point) const
{
    const QPoint place = QPoint(point.x, point.y) - Hosted()->Corner();
    return Field().UnitsBefore(Field().cursorForPosition(place).position());
}

POINT IQVRichEdit::PosFromChar(int32_t index) const
{
    QTextCursor cursor(Field().document());
    cursor.setPosition(Field().PositionAfter(Within({index, index}).start));
    const QPoint place = Field().cursorRect(cursor).topLeft() + Hosted()->Corner();
    return {place.x(), place.y()};
}

RECT IQVRichEdit::GetClientRect() const { return ToRECT(Field().rect().translated(Hosted()->Corner())); }

ComPtr<IQVRichObject> IQVRichEdit::ObjectFromPos(POINT point, int32_t* index) const
{
    const ComPtr<IQVRichObject> object =
        Field().ObjectAt(QPoint(point.x, point.y) - Hosted()->Corner(), index);
    if (object && index)
        *index = Field().UnitsBefore(*index);
    return object;
}

RECT IQVRichEdit::GetObjectRect(const IQVRichObject& object) const
{
    const QRect place = Field().PlaceOf(object);
    return place.isEmpty() ? RECT() : ToRECT(place.translated(Hosted()->Corner()));
}

// --- Events

bool IQVRichEdit::Act(QVMessage& message)
{
    if (message.number != QVMsg::Cursor)
        return IQVHosted::Act(message);
    const RECT place = GetScreenRect();
    const auto object = ObjectFromPos({message.point.x - place.left, message.point.y - place.top});
    message.cursor = object ? object->GetCursor() : QVCursor::Default;
    return message.cursor != QVCursor::Default || IQVHosted::Act(message);
}

bool IQVRichEdit::OnNativeEvent(QVNativeEvent& event)
{
    switch (event.event->type())
    {
    case QEvent::DragEnter:
    case QEvent::DragMove:
    case QEvent::DragLeave:
    case QEvent::Drop: return Field().OnDrag(*event.event, event.position.toPoint() - Hosted()->Corner());
    default: return IQVHosted::OnNativeEvent(event);
    }
}

void IQVRichEdit::OnSelectionChanged()
{
    const Range now = GetSel();
    if (std::exchange(m_toldSelection, now) != now)
        Tell(SelectionChanged);
}

void IQVRichEdit::OnFocused() { Tell(Focused); }

void IQVRichEdit::Tell(Notify what, uint32_t param)
{
    const auto data = Make<IKZData>();
    data->Set("dwNotify", uint32_t(what));
    data->Set("dwParam", param);
    Fire(QVEvent::RichEditNotify, data);
}

// --- Scrolling; the bar counts the pixels of the text

void IQVRichEdit::OnScrolled()
{
    const QScrollBar& bar = *Field().verticalScrollBar();
    m_bar->SetRange(bar.maximum() + bar.pageStep(), bar.pageStep());
    m_bar->SetScrollPos(bar.value());
}

void IQVRichEdit::ArrangeChildren()
{
    IQVHosted::ArrangeChildren();
    Field().verticalScrollBar()->setValue(m_bar->GetScrollPos());
}
