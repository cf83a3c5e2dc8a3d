#include "Platform/Gui/IQVTabCtrl.h"
#include "Tests/Platform/Gui/GuiTest.h"

using TabCtrlTest = GuiTest;

TEST_F(TabCtrlTest, AsksFactoriesInTurnWhenATabIsFirstShown)
{
    Show(
        R"(<Panel><TabCtrl name="Tabs"><Tab name="TB_Chat" size="80,32"/><Tab name="TB_List" size="80,32"/></TabCtrl>
            <Frame name="Pages" size="200,200"/></Panel>)");
    const auto tabs = Find<IQVTabCtrl>(u"Tabs");
    std::string asked;
    const auto serve = [&](IQVTabPageFactory* factory, char sign, std::u16string_view served)
    {
        factory->OnCreatePage =
            [&asked, sign, served](IQVLabel* tab, IQVElement* parent, ComPtr<IQVElement>* page)
        {
            asked += sign;
            if (tab->GetName() != served)
                return;
            *page = Make<IQVFrame>();
            (*page)->SetName(served);
            (*page)->Create(parent);
        };
    };
    SinkPtr<IQVTabPageFactory> list;
    SinkPtr<IQVTabPageFactory> chat;
    serve(list, 'l', u"TB_List");
    serve(chat, 'c', u"TB_Chat");
    {
        const SinkPtr<IQVTabPageFactory> gone;
        tabs->AddPageFactory(gone);
    }
    tabs->AddPageFactory(list);
    tabs->AddPageFactory(chat);

    int changes = 0;
    listener.On(tabs, QVEvent::TabChange,
                [&](IKZData* data)
                {
                    ++changes;
                    EXPECT_EQ(data->Get("pTabButton").Object<IQVLabel>()->GetName(), u"TB_List");
                });
    tabs->SelectTab(0);
    EXPECT_EQ(asked, "") << "there is no place for a page yet";
    tabs->SetPageContainer(Find<IQVFrame>(u"Pages"));
    EXPECT_EQ(asked, "lc");
    EXPECT_EQ(changes, 0);

    person->Click(u"TB_List");
    EXPECT_EQ(asked, "lcl");
    EXPECT_EQ(changes, 1);
    const auto pages = Find(u"Pages")->GetChildren();
    ASSERT_EQ(pages.size(), 2u);
    EXPECT_TRUE(pages[0]->IsHidden());
    EXPECT_FALSE(pages[1]->IsHidden());

    tabs->SelectTab(0);
    EXPECT_EQ(tabs->GetSelectedTab()->GetName(), u"TB_Chat");
    EXPECT_EQ(asked, "lcl");
    EXPECT_EQ(changes, 1);
}

TEST_F(TabCtrlTest, ATabMayGoAtItsClick)
{
    Show(R"(<TabCtrl name="Tabs"><Tab name="Old" size="80,32"/><Tab name="New" size="80,32"/></TabCtrl>)");
    const auto tabs = Find<IQVTabCtrl>(u"Tabs");
    tabs->SelectTab(0);
    listener.OnMessage(Find(u"New"), QVMsg::LeftClick, [](IQVElement* tab, QVMessage&) { tab->Destroy(); });
    person->Click(u"New");
    EXPECT_EQ(tabs->GetSelectedTab()->GetName(), u"Old");
}
