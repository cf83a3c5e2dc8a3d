#include "Platform/Gui/Keys.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "ZRMain_old/App/Include/IZRNewbieGuidePlugin.h"
#include "ZRMain_old/App/Plugin/NewbieGuide/ZRNewbieGuidePlugin.h"

using namespace testing;

namespace
{
class NewbieGuideTest : public FeatureTest
{
protected:
    explicit NewbieGuideTest(FeatureSetup setup = {}) : FeatureTest(std::move(setup))
    {
        host.settings.server.hasGuides = true;
    }

    ComPtr<IZRNewbieGuidePlugin> Plugin()
    {
        return Query<IZRNewbieGuidePlugin>(center->GetPlugin(ZRPluginKey::NewbieGuide));
    }
    // "" while the guide is hidden.
    std::string Step() { return Plugin()->IsGuideVisible() ? TextOf(u"guideStep") : ""; }
};

class LoneGuideTest : public NewbieGuideTest
{
protected:
    LoneGuideTest() : NewbieGuideTest({.plugins = {PluginRow<ZRNewbieGuidePlugin>(ZRPluginKey::NewbieGuide)}})
    {
    }
};
} // namespace

TEST_F(NewbieGuideTest, ShowsFivePicturesAtTheFirstEntryAndThenLetsTheOfferIn)
{
    roomServer.Get<Server::WalletFeature>().Of(me).hasFirstChargeRight = true;
    Enter();
    person.Click(u"UpDownSeat");
    Turn();
    EXPECT_FALSE(serverRoom.IsWaiting(self)) << "the guide covers the room";

    std::set<std::vector<uint32_t>> pictures;
    for (const std::string step : {"1", "2", "3", "4", "5"})
    {
        EXPECT_EQ(Step(), step + " / 5");
        EXPECT_FALSE(FindWindow(u"FirstChargeGiftWindow"));
        const RECT picture = Find(u"guidePic")->GetRectInWindow();
        std::vector<uint32_t> line;
        for (int32_t x = picture.left; x < picture.right; x += 8)
            line.push_back(person.GetPixel({x, picture.top + 100}));
        pictures.insert(line);
        LeavePicture("Guide-" + step);
        person.Click(u"NextClick");
    }
    EXPECT_EQ(pictures.size(), 5u);
    EXPECT_EQ(Step(), "");
    EXPECT_TRUE(FindWindow(u"FirstChargeGiftWindow"));
    EXPECT_THAT(log.Take("HostReports"), Contains("click newbieguide_completed 10888 1 1 ").Times(5));

    Leave();
    Enter();
    EXPECT_EQ(Step(), "");
    EXPECT_FALSE(Find(u"NewbieGuideCtrl")) << "what is not shown is not built";
    person.Click(u"NewbieGuide");
    EXPECT_EQ(Step(), "1 / 5");
}

TEST_F(NewbieGuideTest, IsShownAgainByTheOwnPanelFiveTimesInALife)
{
    host.settings.server.hasGuides = false;
    Enter();
    for (int click = 0; click < 5; ++click)
    {
        person.Click(u"NewbieGuide");
        ASSERT_EQ(Step(), "1 / 5");
        person.Click(u"CloseClick");
    }
    EXPECT_FALSE(IsSeen(Find(u"NewbieGuide")));
    Leave();
    Enter();
    EXPECT_FALSE(IsSeen(Find(u"NewbieGuide")));
}

TEST_F(LoneGuideTest, StartsAnewAndEndsWithoutTheOffersPlugin)
{
    Enter();
    person.Key(QVKey::Return);
    EXPECT_EQ(Step(), "2 / 5");
    Plugin()->ShowGuide();
    EXPECT_EQ(Step(), "1 / 5");
    person.Click(u"CloseClick");
    EXPECT_EQ(Step(), "");
    Plugin()->ShowGuide();
    person.Click(u"guidePic");
    person.Key(QVKey::Escape);
    EXPECT_EQ(Step(), "");

    const auto plugin = Plugin();
    Leave();
    plugin->ShowGuide();
    EXPECT_FALSE(plugin->IsGuideVisible());
}
