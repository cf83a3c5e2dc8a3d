#include "ZRMain_old/App/Ctrl/ZRRowList.h"

#include "Platform/Core/Format.h"
#include "Platform/Gui/IQVLabel.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <gmock/gmock.h>
#include <numeric>

using testing::ElementsAre;

namespace
{
struct NumberRow final : IQVLabel
{
    NumberRow() { ++living; }
    ~NumberRow() override { --living; }
    // A row that fails is already a child of its parent.
    HRESULT Create(IQVElement* parent, IKZData*) override
    {
        IQVLabel::Create(parent);
        SetName(u"number");
        return fails ? E_FAIL : S_OK;
    }

    bool fails = false;
    static inline int living = 0;
};

class RowListTest : public GuiTest
{
protected:
    RowListTest() { Show(R"(<ListView name="list" size="100,60"/><Label name="tip" hidden="1"/>)"); }

    template <class Row>
    void Init(ZRRowList<int, Row>& list, const std::string& inFrame, std::function<void(Row&)> prepare = {})
    {
        const auto bind = [](Row& row, int entry, size_t index)
        {
            const auto label = Query<IQVLabel>(&row);
            (label ? label : row.template FindByName<IQVLabel>(u"number"))
                ->SetText(Format(u"%u:%d", index, entry));
        };
        ASSERT_TRUE(
            list.Init({Find<IQVListView>(u"list"),
                       WriteLayout(R"(<Frame name="Row" size="*,20">)" + inFrame + "</Frame>", u"Row"),
                       prepare,
                       bind,
                       {nullptr, Find(u"tip")}}));
    }
    // The visible rows, from top to bottom.
    std::vector<std::string> Shown()
    {
        std::map<int32_t, std::string> rows;
        for (const auto& frame : Find(u"list")->GetChildren())
            if (const auto label = frame->FindByName<IQVLabel>(u"number"); label && !frame->IsHidden())
                rows[frame->GetPos().y] = Util::Convert::Utf8FromWS(label->GetText());
        const auto texts = std::views::values(rows);
        return {texts.begin(), texts.end()};
    }
};
} // namespace

TEST_F(RowListTest, ShowsTheEntriesInSightOrTheTip)
{
    ZRRowList<int, NumberRow> list;
    Init(list, "");
    EXPECT_TRUE(Find(u"tip")->IsHidden()) << "nothing is known yet";

    std::vector<int> entries(20'000);
    std::iota(entries.begin(), entries.end(), 100);
    list.SetEntries(entries);
    Find<IQVListView>(u"list")->SetScrollPos(1010);
    entries[51] = 7;
    list.SetEntries(entries);
    EXPECT_THAT(Shown(), ElementsAre("50:150", "51:7", "52:152", "53:153"));
    EXPECT_EQ(NumberRow::living, 4);

    list.SetEntries({8});
    EXPECT_THAT(Shown(), ElementsAre("0:8"));
    list.SetEntries({});
    EXPECT_FALSE(Find(u"tip")->IsHidden());
    EXPECT_EQ(NumberRow::living, 0);
    list.SetEntries({9});
    EXPECT_THAT(Shown(), ElementsAre("0:9"));
    EXPECT_TRUE(Find(u"tip")->IsHidden());
}

TEST_F(RowListTest, DropsARowThatCannotBeBuilt)
{
    ZRRowList<int, NumberRow> list;
    Init<NumberRow>(list, "", [made = 0](NumberRow& row) mutable { row.fails = ++made == 2; });
    list.SetEntries({1, 2, 3});
    EXPECT_THAT(Shown(), ElementsAre("0:1", "2:3"));
    EXPECT_EQ(NumberRow::living, 2);
}

TEST_F(RowListTest, TakesTheFrameAsTheRowAndIgnoresRowsWithoutAnEntry)
{
    ZRRowList<int> list;
    Init(list, R"(<Label name="number"/>)");
    list.SetEntries({4, 5});
    Find<IQVListView>(u"list")->SetItemCount(3);
    EXPECT_THAT(Shown(), ElementsAre("0:4", "1:5", ""));
    EXPECT_FALSE(ZRRowList<int>().Init({}));
}
