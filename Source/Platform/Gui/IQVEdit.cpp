#include "Platform/Gui/IQVEdit.h"

#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Values.h"

#include <QLineEdit>
#include <QValidator>

#include <algorithm>

namespace
{
// At the limit, the toolkit cuts what is typed in the middle of a character.
class WholeCharacters final : public QValidator
{
    using QValidator::QValidator;

    State validate(QString& text, int& caret) const override
    {
        for (int at = int(text.size()) - 1; at >= 0; --at)
            if (text[at].isHighSurrogate() && (at + 1 == text.size() || !text[at + 1].isLowSurrogate()))
            {
                text.remove(at, 1);
                caret -= at < caret;
            }
        return Acceptable;
    }
};

QLineEdit& Of(const QVHostedWidget* hosted) { return static_cast<QLineEdit&>(hosted->Widget()); }
} // namespace

IQVEdit::IQVEdit()
{
    QVNode::Of(*this).SetKind(u"Edit");
    auto* line = new QLineEdit;
    line->setFrame(false);
    line->setTextMargins(-2, 0, -2, 0); // it has its own
    line->setValidator(new WholeCharacters(line));
    Host(std::make_unique<QVHostedWidget>(*this, line));
    QObject::connect(line, &QLineEdit::textChanged, Hosted()->Ear(), [this] { Fire(QVEvent::EditChange); });
}

void IQVEdit::SetText(std::u16string_view text)
{
    QLineEdit& line = Of(Hosted());
    line.setMaxLength(noLimit);
    line.setText(ToQt(text));
    line.setMaxLength(std::max(m_limit, int32_t(text.size())));
}
std::u16string IQVEdit::GetText() const { return Of(Hosted()).text().toStdU16String(); }
void IQVEdit::SelectAll() { Of(Hosted()).selectAll(); }
void IQVEdit::SetPromptText(std::u16string_view text) { Of(Hosted()).setPlaceholderText(ToQt(text)); }
void IQVEdit::SetLimit(int32_t units)
{
    m_limit = units > 0 ? units : noLimit;
    Of(Hosted()).setMaxLength(m_limit);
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
