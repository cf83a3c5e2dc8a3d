#include "Platform/Gui/IQVEdit.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Values.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QValidator>

#include <algorithm>

namespace
{
// Keeps to the limit. The toolkit's own one would cut an emoji in two.
class WholeClusters final : public QValidator
{
public:
    using QValidator::QValidator;

    int32_t limit = INT32_MAX;

private:
    State validate(QString& text, int& caret) const override
    {
        if (text.size() > limit)
        {
            // What has just come ends at the caret.
            const std::u16string before = text.left(caret).toStdU16String();
            const int32_t room = std::max(0, limit - int32_t(text.size()) + caret);
            const auto kept = int(Util::Text::CutAtCluster(before, size_t(room)).size());
            text.remove(kept, caret - kept);
            caret = kept;
            if (text == m_accepted)
                return Invalid; // and so the toolkit takes it back, and still can undo what was before
        }
        m_accepted = text;
        return Acceptable;
    }

    mutable QString m_accepted;
};

struct Line final : QLineEdit
{
    WholeClusters* const clusters = new WholeClusters(this);

    Line() { setValidator(clusters); }
    // Backspace takes an emoji whole.
    void keyPressEvent(QKeyEvent* event) override
    {
        const std::u16string before = text().left(cursorPosition()).toStdU16String();
        const bool isBackspace =
            event->key() == Qt::Key_Backspace && !(event->modifiers() & ~Qt::ShiftModifier);
        if (isBackspace && !before.empty() && !hasSelectedText() && !isReadOnly())
            if (const auto last = Util::Text::SplitClusters(before).back(); Util::Text::EmojiLength(last))
                setSelection(int(before.size() - last.size()), int(last.size()));
        QLineEdit::keyPressEvent(event);
    }
};

Line& Of(const QVHostedWidget* hosted) { return static_cast<Line&>(hosted->Widget()); }
} // namespace

IQVEdit::IQVEdit()
{
    QVNode::Of(*this).SetKind(u"Edit");
    auto* line = new Line;
    line->setFrame(false);
    line->setTextMargins(-2, 0, -2, 0); // it has its own
    Host(std::make_unique<QVHostedWidget>(*this, line));
    QObject::connect(line, &QLineEdit::textChanged, Hosted()->Ear(), [this] { Fire(QVEvent::EditChange); });
}

void IQVEdit::SetText(std::u16string_view text)
{
    Line& line = Of(Hosted());
    line.clusters->limit = noLimit;
    line.setText(ToQt(text));
    line.clusters->limit = std::max(m_limit, int32_t(text.size()));
}
std::u16string IQVEdit::GetText() const { return Of(Hosted()).text().toStdU16String(); }
void IQVEdit::SelectAll() { Of(Hosted()).selectAll(); }
void IQVEdit::SetPromptText(std::u16string_view text) { Of(Hosted()).setPlaceholderText(ToQt(text)); }
void IQVEdit::SetLimit(int32_t units)
{
    m_limit = units > 0 ? units : noLimit;
    Of(Hosted()).clusters->limit = std::max(m_limit, int32_t(GetText().size()));
}

bool IQVEdit::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name == "text")
        return SetText(value), true;
    if (name == "prompt")
        return SetPromptText(value), true;
    if (name == "limit")
        return QVValues::Take(QVValues::Number(value), [this](int32_t units) { SetLimit(units); });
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

// Two numbers for one thing.
void IQVEdit::OnFocused()
{
    Fire(QVEvent::EditFocus);
    Fire(QVEvent::EditEntered);
}
