#include "Platform/Gui/Keys.h"
#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"

#include "Platform/Gui/IQVLabel.h"
#include "Tests/ZRMain_old/App/Ctrl/CtrlTest.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"

namespace
{
class MessageBoxTest : public CtrlTest
{
protected:
    MessageBoxTest() { host.messageBoxes->answer = nullptr; }

    // A person does this at the box that is about to open.
    void Then(std::function<void(GuiDriver& person, IQVWin& box)> act)
    {
        loop.PostTask(
            [this, act]
            {
                const auto box = person.GetPopup();
                ASSERT_TRUE(box);
                GuiDriver driver(box);
                act(driver, *box);
            });
    }
    int32_t Ask(std::u16string_view text = u"确定离开吗？")
    {
        return ZRUtil::ShowMessageBox(window, text, u"确定", u"取消");
    }
};
} // namespace

TEST_F(MessageBoxTest, TellsWhatEndedIt)
{
    const std::pair<std::u16string_view, int32_t> cases[] = {
        {u"ID_Button1", MessageBoxResult::FirstButton},
        {u"ID_Button2", MessageBoxResult::SecondButton},
        {u"ID_CloseButton", MessageBoxResult::CloseButton},
    };
    for (const auto& [button, result] : cases)
    {
        Then([&](GuiDriver& person, IQVWin&) { person.Click(button); });
        EXPECT_EQ(Ask(), result);
    }
    constexpr uint32_t escape = 27;
    Then([](GuiDriver& person, IQVWin&) { person.Key(escape); });
    EXPECT_EQ(Ask(), MessageBoxResult::None);
    Then([this](GuiDriver&, IQVWin&) { window->Destroy(); });
    EXPECT_EQ(Ask(), MessageBoxResult::None);
}

TEST_F(MessageBoxTest, HasTheButtonsThatItNeeds)
{
    const struct
    {
        std::u16string_view first, second;
        const char* seen;
    } cases[] = {{u"A", u"B", "A B"}, {u"A", u"", "A -"}, {u"", u"B", "B -"}, {u"", u"", "- -"}};
    for (const auto& [first, second, seen] : cases)
    {
        const auto box = Make<ZRMessageBox>();
        box->SetButtonText(first, second);
        box->Build();
        const auto look = [&](std::u16string_view name)
        {
            const auto button = box->FindByName<IQVButton>(name);
            return button->IsHidden() ? "-" : Util::Convert::Utf8FromWS(button->GetText());
        };
        EXPECT_EQ(look(u"ID_Button1") + " " + look(u"ID_Button2"), seen);
        EXPECT_FALSE(box->FindByName(u"ID_CloseButton")->IsHidden());
        box->SetStyle(0);
        EXPECT_TRUE(box->FindByName(u"ID_CloseButton")->IsHidden());
    }
}

TEST_F(MessageBoxTest, NeverProposesToCancel)
{
    const auto pressReturn = [](GuiDriver& person, IQVWin& box)
    {
        std::map<int32_t, std::u16string> fromLeft;
        for (const auto name : {u"ID_Button1", u"ID_Button2"})
            fromLeft[box.FindByName(name)->GetRectInWindow().left] =
                box.FindByName<IQVButton>(name)->GetText();
        EXPECT_EQ(fromLeft.begin()->second, u"取消");
        person.Key(QVKey::Return);
    };
    Then(pressReturn);
    EXPECT_EQ(Ask(), MessageBoxResult::FirstButton);
    Then(pressReturn);
    EXPECT_EQ(ZRUtil::ShowMessageBox(window, u"余额不足", u"取消", u"充值"), MessageBoxResult::SecondButton);
}

TEST_F(MessageBoxTest, IsAsHighAsItsContent)
{
    const auto height = [](std::u16string_view text)
    {
        const auto box = Make<ZRMessageBox>();
        box->SetText(text);
        return box->Build()->GetSize().cy;
    };
    const std::u16string sentence = u"余额只能在一种客户端上使用，请选择你常用的客户端。";
    EXPECT_GT(height(sentence + sentence + sentence + sentence), height(sentence) + 40);

    const auto box = Make<ZRMessageBox>();
    const auto content = Make<IQVLabel>();
    content->SetText(u"内容");
    content->SetFillParent(true);
    box->SetContentElement(content);
    box->SetSize(460, 280);
    EXPECT_EQ(box->Build()->GetSize(), (SIZE{460, 280}));
    EXPECT_EQ(content->GetSize().cx, 420);
    EXPECT_GT(content->GetSize().cy, 120);
    EXPECT_EQ(box->FindByName(u"ID_Button1")->GetRectInWindow().bottom, 260);
}

TEST_F(MessageBoxTest, CanBeEndedByALink)
{
    const auto box = Make<ZRMessageBox>();
    const auto link = Make<IKZData>();
    link->Set("content", u"查看活动");
    EXPECT_EQ(box->AddLink(u"link", link), S_OK);
    EXPECT_EQ(box->AddLink(u"link", nullptr), E_FAIL);
    Then(
        [](GuiDriver& person, IQVWin& box)
        {
            const RECT links = box.FindByName(u"Links")->GetRectInWindow();
            person.Move(POINT{links.left + 5, links.top + 5});
            person.Press();
            person.Release();
        });
    EXPECT_EQ(Util::Core::GetService<IZRMessageBoxService>()->Show(window, box), MessageBoxResult::Link);
}

TEST_F(MessageBoxTest, SaysWhyRolesForbidSomething)
{
    EXPECT_FALSE(ZRUtil::ShowAuthErrorPrompt(ErrorCode::VipSeatsFull, window));
    Then(
        [this](GuiDriver& person, IQVWin& box)
        {
            EXPECT_EQ(person.GetText(u"ID_StaticText"), u"你没有权限进行这个操作");
            EXPECT_TRUE(ZRUtil::ShowAuthErrorPrompt(ErrorCode::NoAuth, window))
                << "a second click was refused";
            EXPECT_EQ(this->person.GetPopup().Get(), &box) << "the same text is not shown over itself";
            person.Click(u"ID_Button1");
        });
    EXPECT_TRUE(ZRUtil::ShowAuthErrorPrompt(ErrorCode::NoAuth, window));
}
