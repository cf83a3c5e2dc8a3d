#include "Platform/Gui/IQVRichEdit.h"

#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Values.h"

#include <QScopedValueRollback>
#include <QScrollBar>
#include <QTextEdit>

#include <algorithm>

namespace
{
QTextEdit& Of(const QVHostedWidget* hosted) { return static_cast<QTextEdit&>(hosted->Widget()); }
} // namespace

IQVRichEdit::IQVRichEdit()
{
    QVNode::Of(*this).SetKind(u"RichEdit");
    auto* edit = new QTextEdit;
    edit->setFrameShape(QFrame::NoFrame);
    edit->setAcceptRichText(false);
    edit->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    edit->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    edit->viewport()->setAutoFillBackground(false);
    edit->document()->setDocumentMargin(0);
    Host(std::make_unique<QVHostedWidget>(*this, edit));

    QObject* const ear = Hosted()->Ear();
    QObject::connect(edit->document(), &QTextDocument::contentsChange, ear,
                     [this](int position, int, int added) { m_changeEnd = position + added; });
    QObject::connect(edit, &QTextEdit::textChanged, ear, [this] { OnTextChanged(); });
    QObject::connect(edit, &QTextEdit::selectionChanged, ear, [this] { OnSelectionChanged(); });
    QObject::connect(edit, &QTextEdit::cursorPositionChanged, ear, [this] { OnSelectionChanged(); });
    const QScrollBar* const bar = edit->verticalScrollBar();
    QObject::connect(bar, &QScrollBar::rangeChanged, ear, [this] { OnScrolled(); });
    QObject::connect(bar, &QScrollBar::valueChanged, ear, [this] { OnScrolled(); });
}

HRESULT IQVRichEdit::Create(IQVElement* parent, IKZData* data)
{
    const HRESULT result = IQVHosted::Create(parent, data);
    m_bar->SetName(u"re_vscroll");
    m_bar->Create(this);
    return result;
}

// --- Text

void IQVRichEdit::SetText(std::u16string_view text)
{
    const QScopedValueRollback byCode(m_isSetByCode, true);
    Of(Hosted()).setPlainText(ToQt(text));
}

std::u16string IQVRichEdit::GetText() const
{
    std::u16string text = Of(Hosted()).toPlainText().toStdU16String();
    std::ranges::replace(text, u'\n', u'\r');
    return text;
}

// The document counts a last break that nobody typed.
int32_t IQVRichEdit::GetLength() const { return Of(Hosted()).document()->characterCount() - 1; }

void IQVRichEdit::SetSel(int32_t start, int32_t end)
{
    const int32_t length = GetLength();
    const auto within = [=](int32_t position) { return position < 0 ? length : std::min(position, length); };
    QTextCursor cursor = Of(Hosted()).textCursor();
    cursor.setPosition(within(start));
    cursor.setPosition(within(end), QTextCursor::KeepAnchor);
    Of(Hosted()).setTextCursor(cursor);
}

IQVRichEdit::Range IQVRichEdit::GetSel() const
{
    const QTextCursor cursor = Of(Hosted()).textCursor();
    return {cursor.selectionStart(), cursor.selectionEnd()};
}

void IQVRichEdit::ReplaceSel(std::u16string_view text)
{
    const QScopedValueRollback byCode(m_isSetByCode, true);
    Of(Hosted()).insertPlainText(ToQt(text));
}

void IQVRichEdit::SetReadOnly(bool readOnly) { Of(Hosted()).setReadOnly(readOnly); }
bool IQVRichEdit::IsReadOnly() const { return Of(Hosted()).isReadOnly(); }
void IQVRichEdit::SetTextColor(uint32_t argb)
{
    QVNode::Of(*this).AlterLooks([=](QVLook& look) { return look.color = argb, true; });
}
void IQVRichEdit::ScrollCaret() { Of(Hosted()).ensureCursorVisible(); }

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

// --- Events

void IQVRichEdit::OnTextChanged()
{
    // What was typed or pasted beyond the limit goes again, never half a character.
    const int32_t excess = GetLength() - m_limit;
    if (!m_isSetByCode && m_limit > 0 && excess > 0)
    {
        QTextDocument* const document = Of(Hosted()).document();
        const int32_t end = std::min(m_changeEnd, GetLength());
        int32_t start = std::max(0, end - excess);
        start -= start > 0 && document->characterAt(start).isLowSurrogate();
        QTextCursor cursor(document);
        cursor.joinPreviousEditBlock();
        cursor.setPosition(start);
        cursor.setPosition(end, QTextCursor::KeepAnchor);
        cursor.removeSelectedText();
        cursor.endEditBlock();
        return; // that was another change
    }
    Tell(TextChanged);
}

void IQVRichEdit::OnSelectionChanged()
{
    const Range now = GetSel();
    if (std::exchange(m_toldSelection, now) != now)
        Tell(SelectionChanged);
}

void IQVRichEdit::OnFocused() { Tell(Focused); }

void IQVRichEdit::Tell(Notify what)
{
    const auto data = Make<IKZData>();
    data->Set("dwNotify", uint32_t(what));
    Fire(QVEvent::RichEditNotify, data);
}

// --- Scrolling; the bar counts the pixels of the text

void IQVRichEdit::OnScrolled()
{
    const QScrollBar& bar = *Of(Hosted()).verticalScrollBar();
    m_bar->SetRange(bar.maximum() + bar.pageStep(), bar.pageStep());
    m_bar->SetScrollPos(bar.value());
}

void IQVRichEdit::ArrangeChildren()
{
    IQVHosted::ArrangeChildren();
    Of(Hosted()).verticalScrollBar()->setValue(m_bar->GetScrollPos());
}
