#include "Platform/Core/Clock.h"
#include "Platform/Gui/IQVEdit.h"
#include "Platform/Gui/IQVRichEdit.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Windows/System.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodEvent>
#include <QPointer>
#include <QTimer>

#include <functional>

namespace
{
// Keeps the word that is being composed, until it hands that over to the field. When it does so differs.
class InputMethod
{
public:
    enum class Kind
    {
        LikeFcitx, // when it is reset, or loses the field
        LikeIbus   // when it is to commit, and then also a word that was given up
    };

    explicit InputMethod(Kind kind) : m_kind(kind)
    {
        s_used = this;
        if (kind == Kind::LikeFcitx)
            QObject::connect(
                qApp, &QGuiApplication::focusObjectChanged, &m_ear, [this] { HandOver(); },
                Qt::QueuedConnection);
    }
    ~InputMethod() { s_used = nullptr; }
    static InputMethod* Used() { return s_used; }

    void Compose(const QString& word)
    {
        m_field = QGuiApplication::focusObject();
        m_word = word;
        Send(word, {});
    }
    void GiveUp()
    {
        if (m_kind == Kind::LikeFcitx)
            m_word.clear();
        Send({}, {});
    }
    void Commit()
    {
        if (m_kind == Kind::LikeIbus)
            HandOver();
    }
    void Reset()
    {
        if (m_kind == Kind::LikeFcitx)
            HandOver();
        m_word.clear();
    }

private:
    void HandOver()
    {
        if (!m_word.isEmpty())
            Send({}, std::exchange(m_word, {}));
    }
    void Send(const QString& composed, const QString& committed)
    {
        QInputMethodEvent event(composed, {});
        event.setCommitString(committed);
        if (m_field)
            QCoreApplication::sendEvent(m_field, &event);
    }

    static inline InputMethod* s_used = nullptr;
    const Kind m_kind;
    QObject m_ear;
    QPointer<QObject> m_field;
    QString m_word;
};
constexpr InputMethod::Kind kinds[] = {InputMethod::Kind::LikeFcitx, InputMethod::Kind::LikeIbus};
} // namespace

// In this program these take the place of the toolkit's own, which pass the call on to a plugin. Such a
// plugin could only be written with the toolkit's private headers.
void QInputMethod::commit()
{
    if (InputMethod* const used = InputMethod::Used())
        used->Commit();
}
void QInputMethod::reset()
{
    if (InputMethod* const used = InputMethod::Used())
        used->Reset();
}

class ComposingTest : public GuiTest
{
protected:
    std::u16string TextOf(std::u16string_view name)
    {
        const auto line = Find<IQVEdit>(name);
        return line ? line->GetText() : Find<IQVRichEdit>(name)->GetText();
    }
};

TEST_F(ComposingTest, TheLastWordIsInItsFieldBeforeAnythingElseHappens)
{
    const auto openBox = [this]
    {
        const auto box = Make<IQVStandardWin>();
        box->Create(nullptr);
        QTimer::singleShot(0, [=] { box->Close(1); });
        box->ShowModal(window);
    };
    const std::pair<const char*, std::function<void()>> turns[] = {
        {"a click on a button", [this] { person->Click(u"Send"); }},
        {"Tab", [this] { person->Key(QVKey::Tab); }},
        {"another field gets the focus", [this] { Find(u"Other")->SetFocus(); }},
        {"a box that opens by itself", openBox}};
    for (const auto kind : kinds)
        for (const std::string field : {"Edit", "RichEdit"})
            for (const auto& [name, turn] : turns)
            {
                SCOPED_TRACE(field + ", " + name + (kind == kinds[0] ? ", fcitx" : ", ibus"));
                Show("<Panel><" + field + R"( name="Field" size="200,28"/><Edit name="Other" size="200,28"/>
                      <Button name="Send" size="100,28"/></Panel>)");
                InputMethod method(kind);
                std::u16string sent;
                listener.On(Find(u"Send"), QVEvent::Click, [&] { sent = TextOf(u"Field"); });
                person->Click(u"Field");
                loop.RunPending(); // the window comes to the front
                person->Type(u"a");
                method.Compose("你好");
                turn();
                loop.RunPending();
                EXPECT_EQ(TextOf(u"Field"), u"a你好");
                EXPECT_EQ(TextOf(u"Other"), u"");
                EXPECT_TRUE(sent.empty() || sent == u"a你好");
            }
}

TEST_F(ComposingTest, AButtonThatIsOnWhileThereIsTextSendsTheOnlyWord)
{
    for (const auto kind : kinds)
    {
        Show(
            R"(<Panel><RichEdit name="Field" size="200,28"/><Button name="Send" size="100,28" disabled="1"/></Panel>)");
        InputMethod method(kind);
        const auto field = Find<IQVRichEdit>(u"Field");
        const auto send = Find(u"Send");
        listener.On(field, QVEvent::RichEditNotify,
                    [=] { send->SetEnabled(field->GetLength() > 0 || field->IsComposing()); });
        std::u16string sent;
        listener.On(send, QVEvent::Click, [&] { sent = field->GetText(); });
        person->Click(field);
        loop.RunPending();
        EXPECT_FALSE(send->IsEnabled());
        method.Compose("你好");
        person->pause = 0; // the test itself moves the clock
        Clock::Advance(1000);
        person->Click(send);
        EXPECT_EQ(sent, u"你好");

        field->Clear();
        method.Compose("再见");
        method.GiveUp();
        EXPECT_FALSE(send->IsEnabled());
    }
}

TEST_F(ComposingTest, WhatWasGivenUpStaysAway)
{
    for (const auto kind : kinds)
    {
        Show(R"(<Panel><RichEdit name="Field" size="200,28"/><Button name="Send" size="100,28"/></Panel>)");
        InputMethod method(kind);
        person->Click(u"Field");
        loop.RunPending();
        method.Compose("你好");
        method.GiveUp();
        person->Click(u"Send");
        EXPECT_EQ(TextOf(u"Field"), u"");
    }
}

TEST_F(ComposingTest, AClickIsNotForWhatTheLastWordUncovers)
{
    for (const auto kind : kinds)
    {
        Show(R"(<RichEdit name="Field" size="200,28"/><Button name="Card" pos="0,50" size="100,28"/>
                <Button name="Candidate" pos="0,50" size="100,28"/>)");
        InputMethod method(kind);
        const auto candidate = Find(u"Candidate");
        listener.On(Find(u"Field"), QVEvent::RichEditNotify,
                    [&] { candidate->SetHidden(!TextOf(u"Field").empty()); });
        int cards = 0;
        listener.On(Find(u"Card"), QVEvent::Click, [&] { ++cards; });
        person->Click(u"Field");
        loop.RunPending();
        method.Compose("你好");
        person->pause = 0; // the test itself moves the clock
        Clock::Advance(1000);
        person->Click(candidate);
        Clock::Advance(reactionTime + 20);
        person->Click(u"Card"); // the second half of a slow double click
        EXPECT_TRUE(candidate->IsHidden());
        EXPECT_EQ(cards, 0);
    }
}

TEST_F(ComposingTest, AReadOnlyFieldTakesNoWord)
{
    for (const auto kind : kinds)
    {
        Show(R"(<Panel><RichEdit name="Field" size="200,28"/><Button name="Send" size="100,28"/></Panel>)");
        InputMethod method(kind);
        const auto field = Find<IQVRichEdit>(u"Field");
        person->Click(field);
        loop.RunPending();
        method.Compose("你好");
        EXPECT_NE(person->GetCaret(), RECT());
        field->SetReadOnly(true);
        EXPECT_EQ(person->GetCaret(), RECT()) << "no candidates are shown for it";
        person->Click(u"Send");
        EXPECT_EQ(field->GetText(), u"");
        EXPECT_FALSE(field->IsComposing());
    }
}
