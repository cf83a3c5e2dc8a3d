#include "Platform/Gui/IQVListView.h"
#include "Tests/Platform/Gui/GuiTest.h"

// A list of five visible rows, and an owner that notes what it is asked for.
class ListViewTest : public GuiTest
{
protected:
    void SetUp() override
    {
        Show(R"(<ListView name="List" size="200,100"/>)");
        list = Find<IQVListView>(u"List");
        row = WriteLayout(R"(<Frame name="Row" size="200,20"/>)", u"Row");
        rows->OnCreateFrame = [this](IQVFrame*) { ++created; };
        rows->OnShowRow = [this](IQVFrame* frame, int32_t index)
        {
            shown.push_back(index);
            frame->SetTooltip(Util::Text::FromNumber(index));
        };
    }

    void Fill(int32_t count)
    {
        list->SetItemTemplate(row);
        list->SetEventSink(rows);
        list->SetItemCount(count);
    }
    std::vector<int32_t> TakeShown() { return std::exchange(shown, {}); }

    ComPtr<IQVListView> list;
    std::u16string row;
    SinkPtr<IQVListViewSink> rows;
    std::vector<int32_t> shown;
    int created = 0;
};

TEST_F(ListViewTest, KnowsItsRowHeightBeforeTheFirstRow)
{
    list->SetItemTemplate(row);
    EXPECT_EQ(list->GetRowHeight(), 20);
    EXPECT_EQ(created, 0);
}

TEST_F(ListViewTest, MakesFramesForVisibleRowsAndUsesThemAgain)
{
    Fill(100);
    EXPECT_EQ(TakeShown(), (std::vector<int32_t>{0, 1, 2, 3, 4}));
    EXPECT_FALSE(list->GetItemFrame(6)) << "out of sight";
    list->SetScrollPos(30);
    EXPECT_EQ(TakeShown(), (std::vector<int32_t>{5, 6}));
    list->SetScrollPos(1'000'000);
    EXPECT_EQ(list->GetScrollPos(), 1900);
    EXPECT_EQ(TakeShown(), (std::vector<int32_t>{95, 96, 97, 98, 99}));
    EXPECT_EQ(created, 6);
}

TEST_F(ListViewTest, ShowsAllAnewWhenTheNumberIsSetAgain)
{
    Fill(3);
    TakeShown();
    list->SetItemCount(3);
    EXPECT_EQ(TakeShown(), (std::vector<int32_t>{0, 1, 2}));

    list->BeginUpdate();
    list->SetItemCount(0);
    list->SetItemCount(2);
    EXPECT_TRUE(shown.empty());
    list->EndUpdate();
    EXPECT_EQ(TakeShown(), (std::vector<int32_t>{0, 1}));
}

TEST_F(ListViewTest, LetsGoOfAllFramesWhenItIsEmptied)
{
    Fill(10);
    int gone = 0;
    for (const auto& child : list->GetChildren())
        if (child != list->GetScrollBar())
            listener.OnDestroyed(child, [&] { ++gone; });
    list->SetItemCount(0);
    EXPECT_EQ(gone, 5);
}

TEST_F(ListViewTest, TakesChangesFromInsideItsEvents)
{
    rows->OnShowRow = [this](IQVFrame*, int32_t index)
    {
        shown.push_back(index);
        if (index == 2 && list->GetItemCount() > 3)
            list->SetItemCount(3);
        EXPECT_LT(index, list->GetItemCount());
    };
    Fill(50);
    EXPECT_EQ(TakeShown(), (std::vector<int32_t>{0, 1, 2, 0, 1, 2}));

    rows->OnShowRow = [this](IQVFrame*, int32_t) { window->Destroy(); };
    list->Refresh();
    EXPECT_TRUE(list->IsDestroyed());
}

TEST_F(ListViewTest, KeepsRowsThatTheirOwnerFills)
{
    list->SetItemTemplate(row);
    list->BeginUpdate();
    for (int32_t i = 0; i < 60; ++i)
    {
        list->InsertItem(i);
        ASSERT_TRUE(list->GetItemFrame(i));
        list->GetItemFrame(i)->SetTooltip(Util::Text::FromNumber(i));
        list->GetItemFrame(i)->SetName(Util::Text::FromNumber(i));
    }
    list->EndUpdate();
    EXPECT_FALSE(list->GetItemFrame(60));

    // Inside an update the numbers stay those of its beginning.
    list->BeginUpdate();
    for (int32_t i = 0; i < 50; ++i)
        list->RemoveItem(i);
    list->EndUpdate();
    EXPECT_EQ(list->GetItemCount(), 10);
    EXPECT_EQ(list->GetItemFrame(0)->GetName(), u"50");
    EXPECT_EQ(list->GetItemFrame(9)->GetRect(), (RECT{0, 180, 200, 200}));
}
