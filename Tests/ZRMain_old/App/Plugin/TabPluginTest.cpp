#include "ZRMain_old/App/Plugin/ZRTabPlugin.h"

#include "Tests/Fixtures/FeatureTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
std::vector<std::string> built;
bool fails = false;

struct Page final : IQVControl
{
    void SetPlugin(IZRPlugin* plugin) { hasPlugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData*) override
    {
        EXPECT_TRUE(hasPlugin);
        IQVControl::Create(parent);
        return fails ? E_FAIL : S_OK;
    }
    bool hasPlugin = false;
};

template <bool isChat>
struct Plugin final : ZRTabPlugin<Page>
{
    Plugin() : ZRTabPlugin(isChat ? u"TB_Chat" : u"TB_VisitorList") {}
    void OnPageCreated() override
    {
        GetPage()->SetName(isChat ? u"chat" : u"visitors");
        built.push_back(Util::Convert::Utf8FromWS(GetTab()->GetName()));
    }
};

class TabPluginTest : public FeatureTest
{
protected:
    TabPluginTest()
        : FeatureTest({.plugins = {PluginRow<Plugin<true>>(ZRPluginKey::Chat),
                                   PluginRow<Plugin<false>>(ZRPluginKey::VisitorList)}})
    {
    }
    static std::vector<std::string> Built() { return std::exchange(built, {}); }
};
} // namespace

TEST_F(TabPluginTest, BuildsItsPageWhenTheTabIsFirstShownAndTakesItDownAgain)
{
    Enter();
    EXPECT_THAT(Built(), ElementsAre("TB_Chat"));

    fails = true;
    person.Click(u"TB_VisitorList");
    fails = false;
    EXPECT_THAT(Built(), IsEmpty());
    EXPECT_EQ(Find(u"chat")->GetParent()->GetChildren().size(), 1u);

    for (const auto tab : {u"TB_Chat", u"TB_VisitorList", u"TB_Chat", u"TB_VisitorList"})
        person.Click(tab);
    EXPECT_THAT(Built(), ElementsAre("TB_VisitorList"));
    EXPECT_TRUE(IsSeen(Find(u"visitors")));
    EXPECT_FALSE(IsSeen(Find(u"chat")));

    // Somebody may still hold a plugin that has ended.
    const auto ended = center->GetPlugin(ZRPluginKey::Chat);
    center->Uninit();
    person.Click(u"TB_Chat");
    EXPECT_FALSE(Find(u"chat") || Find(u"visitors"));
    center->Init(room, window, hostWindow);
    EXPECT_THAT(Built(), ElementsAre("TB_Chat"));
    EXPECT_TRUE(IsSeen(Find(u"chat")));
}
