#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVLabel.h"
#include "Tests/Platform/Gui/GuiTest.h"

namespace
{
// A control of the module, as it hears messages.
class Row final : public IQVControl
{
public:
    explicit Row(std::string& heard) : m_heard(heard) {}

    bool swallows = false;

protected:
    void OnMessage(IQVElement* source, QVMessage& message) override
    {
        if (message.number == QVMsg::LeftClick)
            m_heard += "row<" + Util::Convert::Utf8FromWS(source->GetName()) + " ";
        message.handled = swallows && message.number == QVMsg::LeftClick;
    }

private:
    std::string& m_heard;
};
} // namespace

class MessageTest : public GuiTest
{
protected:
    void Hear(const char16_t* name, bool handles = false)
    {
        listener.OnMessage(Find(name), QVMsg::LeftClick,
                           [=, this](IQVElement* source, QVMessage& message)
                           {
                               heard += Util::Convert::Utf8FromWS(name) + "<" +
                                        Util::Convert::Utf8FromWS(source->GetName()) + " ";
                               message.handled = handles;
                           });
    }

    std::string heard;
};

TEST_F(MessageTest, ClimbsFromTheElementToItsAncestorsAndThenTheElementActs)
{
    Show(R"(<Frame name="Outer" size="200,100"><Button name="Inner" size="100,50"/></Frame>)");
    Hear(u"Outer");
    Hear(u"Inner");
    Hear(u"Inner"); // a second time counts once
    listener.On(Find(u"Inner"), QVEvent::Click, [this] { heard += "clicked "; });
    person->Click(u"Inner");
    EXPECT_EQ(heard, "Inner<Inner Outer<Inner clicked ");

    heard.clear();
    Hear(u"Outer", true);
    person->Click(u"Inner");
    EXPECT_EQ(heard, "Inner<Inner Outer<Inner ") << "what is handled goes no further";
}

TEST_F(MessageTest, AControlHearsItsContentWithTheSourceUnchanged)
{
    Show("");
    const auto row = Make<Row>(heard);
    row->SetSize(200, 40);
    row->Create(window);
    const auto name = Make<IQVLabel>();
    name->SetName(u"name");
    name->SetSize(50, 20);
    name->Create(row);
    Hear(u"name");
    person->Click(name);
    EXPECT_EQ(heard, "name<name row<name ");

    heard.clear();
    row->swallows = true;
    listener.On(row, QVEvent::Click, [this] { heard += "clicked "; });
    person->Click(name);
    EXPECT_EQ(heard, "name<name row<name ");
}

TEST_F(MessageTest, AClickBelongsToTheNearestElementThatSomebodyListensTo)
{
    Show(R"(<Frame name="Card" size="200,100">
                <Button name="Send" size="100,50"><Label name="Text" size="40,20"/><Label name="Count" pos="50,0" size="40,20"/></Button>
                <Label name="Nick" pos="0,60" size="100,20"/>
            </Frame>)");
    for (const auto* name : {u"Card", u"Send"})
        listener.On(Find(name), QVEvent::Click,
                    [=, this](IKZData* data)
                    { heard += Util::Convert::Utf8FromWS(data->GetText("name")) + " "; });
    person->Click(u"Text");
    person->Click(u"Nick");
    EXPECT_EQ(heard, "Send Card ");

    // Pressed on one part of the button and released on another.
    heard.clear();
    person->Move(Find(u"Text"));
    person->Press();
    person->Move(Find(u"Count"));
    person->Release();
    EXPECT_EQ(heard, "Send ");
    // Released elsewhere.
    person->Press();
    person->Move(POINT{390, 290});
    person->Release();
    EXPECT_EQ(heard, "Send ");

    constexpr uint32_t middleButton = 16;
    person->Move(Find(u"Text"));
    person->Press(middleButton);
    person->Release(middleButton);
    EXPECT_EQ(heard, "Send ");
}

TEST_F(MessageTest, WhatShowsNothingAndIsNotListenedToLetsClicksThrough)
{
    Show(
        R"(<Button name="Under" size="100,50"/><Frame name="Cover" size="400,300"/><Button name="Off" disabled="1" size="100,50"/>)");
    listener.On(Find(u"Under"), QVEvent::Click, [this] { heard += "under "; });
    person->Click(u"Under");
    EXPECT_EQ(heard, "under ");
    listener.On(Find(u"Cover"), QVEvent::Click, [this] { heard += "cover "; });
    person->Click(u"Under");
    EXPECT_EQ(heard, "under cover ");
    Find(u"Cover")->SetZOrder(10); // farther away than all others
    person->Click(u"Under");
    EXPECT_EQ(heard, "under cover under ");
}
