#include "ZRMain_old/App/MainWnd/ZRMainWnd.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Windows/Shell.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HostTest.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class MainWndTest : public HostTest
{
protected:
    MainWndTest() { EXPECT_EQ(window->Create(nullptr, nullptr), S_OK); }
    ~MainWndTest() override { window->Destroy(); }

    const ComPtr<ZRMainWnd> window = Make<ZRMainWnd>();
};
} // namespace

TEST_F(MainWndTest, HandsOutTheRegionsOfItsLayout)
{
    EXPECT_EQ(window->GetRegion(ZRRegion::ChatCtrl)->GetName(), u"ChatCtrl");
    EXPECT_EQ(window->GetRegion(ZRRegion::RightTabCtrl)->GetName(), u"RightTabCtrl");
    EXPECT_EQ(window->GetRegion(ZRRegion::NewbieGuide)->GetName(), u"NewbieGuideFrame");
    for (int32_t region = 1; region <= 15; ++region)
        EXPECT_TRUE(window->GetRegion(ZRRegion(region))) << region;
    EXPECT_TRUE(window->FindByName<IQVLabel>(u"RoomName"));
    EXPECT_FALSE(window->GetRegion(ZRRegion(0)));
    EXPECT_FALSE(window->GetRegion(ZRRegion(16)));
    EXPECT_TRUE(log.Contains("what region id is this ?"));

    // A region without a feature is hidden, so that it leaves no empty box.
    const auto region = window->GetRegion(ZRRegion::Gift);
    EXPECT_TRUE(region->IsHidden());
    Make<IQVLabel>()->Create(region);
    EXPECT_FALSE(region->IsHidden());
}

TEST_F(MainWndTest, ShowsTheRoomInItsTitle)
{
    const struct
    {
        std::u16string name;
        std::u16string title;
    } cases[] = {{u"Room", u"Room（888）"},
                 {u"twelve signs", u"twelve signs（888）"},
                 {u"thirteen sign", u"thirteen sig…（888）"},
                 {u"eleven sign🎉", u"eleven sign…（888）"},
                 {u"", u"（888）"}};
    const auto label = window->FindByName<IQVLabel>(u"RoomID");
    for (const auto& [name, title] : cases)
    {
        window->SetRoomTitle(name, 888);
        EXPECT_EQ(label->GetText(), title);
        EXPECT_EQ(window->GetCaption(), title);
        EXPECT_EQ(label->GetSize().cx, 14 * int32_t(title.size()) + 32);
    }
}

TEST_F(MainWndTest, OpensTheFeedbackPageOfTheService)
{
    std::vector<std::u16string> links;
    SetLinkOpener([&](std::u16string_view link) { return links.emplace_back(link), true; });
    window->Show();
    GuiDriver(window).Click(u"Feedback");
    SetLinkOpener(nullptr);
    ASSERT_EQ(links.size(), 1u);
    EXPECT_TRUE(links[0].ends_with(u"/feedback"));
    EXPECT_THAT(log.Take("HostReports"), ElementsAre("click feedback 0 0 0 "));
}

// --- Full-screen animations

namespace
{
using Type = ZRFullScreenAnimationType;

class AnimationTest : public MainWndTest
{
protected:
    AnimationTest()
    {
        m_results->OnDone = [this](std::u16string_view url, Type type)
        {
            EXPECT_EQ(type, Type::Hand);
            done.push_back(Util::Convert::Utf8FromWS(url));
            if (onDone)
                onDone();
        };
    }

    static void Show(std::u16string_view url, Type type = Type::Gift)
    {
        Util::Core::FireExtensions(&IFullScreenAnimationEventExt::OnShow, url, type);
    }
    static void Show(const ZRFullScreenAnimationInfo& info)
    {
        Util::Core::FireExtensions(&IFullScreenAnimationEventExt::OnShowAnimation, info);
    }
    // The frames in which something plays.
    std::string Playing()
    {
        std::string names;
        for (const char16_t* name :
             {u"GiftAnmFrame", u"HandAnmFrame", u"PeeragesEntranceAnmFrame", u"PeeragesUpgradeAnmFrame"})
            if (!window->FindByName(name)->IsHidden())
                names += Util::Convert::Utf8FromWS(name).substr(0, 4);
        return names;
    }
    ComPtr<IQVElement> GiftPlayer() { return window->FindByName(u"GiftAnmFrame")->GetChildren().at(0); }

    std::vector<std::string> done;
    std::function<void()> onDone;

private:
    ExtensionPtr<IFullScreenAnimationResultEventExt> m_results;
};

// A movie that never says when it ends.
constexpr char16_t endless[] = u"empty.swf";
} // namespace

TEST_F(AnimationTest, PlayOneAfterTheOther)
{
    Show(u"a", Type::Hand);
    Show(u"b", Type::PeeragesEntrance);
    Show(u"c", Type::Hand);
    Show(u"d", Type(7)); // shows nothing until its time is over
    Show(u"e");
    EXPECT_EQ(Playing(), "Hand");
    EXPECT_THAT(done, IsEmpty());
    // What is asked for at the end of one waits behind the others.
    onDone = [this]
    {
        if (done.size() == 1)
            Show(endless, Type::PeeragesUpgrade);
    };
    Clock::Advance(0);
    EXPECT_THAT(done, ElementsAre("a", "c"));
    EXPECT_EQ(Playing(), "");
    Clock::Advance(19'999);
    EXPECT_EQ(Playing(), "");
    Clock::Advance(1);
    EXPECT_EQ(Playing(), "Peer");
    Clock::Advance(20'000);
    EXPECT_EQ(Playing(), "");
    EXPECT_THAT(done, ElementsAre("a", "c"));
}

TEST_F(AnimationTest, EndWithTheWindowAndTellNobody)
{
    Show(endless, Type::Hand);
    Show(u"b", Type::Hand);
    window->Destroy();
    Clock::Advance(60'000);
    EXPECT_THAT(done, IsEmpty());
    Show(u"c", Type::Hand);
}

TEST_F(AnimationTest, TheWindowMayGoWhenOneEnds)
{
    Show(u"a", Type::Hand);
    Show(u"b", Type::Hand);
    onDone = [this] { window->Destroy(); };
    Clock::Advance(60'000);
    EXPECT_THAT(done, ElementsAre("a"));
}

TEST_F(AnimationTest, ThePushedOnesAreFetchedFirst)
{
    std::vector<ZRFullScreenAnimationInfo> shown;
    ExtensionPtr<IFullScreenAnimationEventExt> events;
    events->OnShowAnimation = [&](const ZRFullScreenAnimationInfo& info) { shown.push_back(info); };
    HttpReceiver web;
    web.Answer("/movie", {.body = "FWS"});
    KZSetString(u"URL_Movies", u"platform", web.Url(""));
    HttpReceiver stranger;
    stranger.Answer("/movie", {.body = "FWS"});
    const auto push = [&](const std::string& json, uint32_t type = 5)
    {
        mavu::love::AnimationPush message;
        message.set_type(type);
        message.set_content(json);
        host.channel->Send(Make<IKZBuffer>(), Command::Heartbeat, 0, Make<IZRNetSendSink>()); // connects
        server.Push(Push::Animation, message);
        Clock::Advance(0);
    };
    const std::string url = R"("flash_url":")" + Util::Convert::Utf8FromWS(web.Url("/movie")) + '"';
    for (const char* wrong : {"", "[]", "{}", R"({"flash_url":""})", R"({"flash_url":7})"})
        push(wrong);
    push("{" + url + "}", 3);
    push(R"({"flash_url":")" + Util::Convert::Utf8FromWS(stranger.Url("/movie")) + R"("})");
    push("{" + url + R"(,"url_parameters":{"b":"1","a":"x y"},"layout":{"layoutType":"absolute","width":7,)" +
         R"("height":8,"offsetx":0,"offsety":0}})");
    ASSERT_TRUE(TurnUntil(loop, [&] { return !shown.empty(); }));
    EXPECT_TRUE(shown[0].url.ends_with(u"?a=x%20y&b=1"));
    EXPECT_EQ(shown[0].layout.width, 7);
    EXPECT_TRUE(shown[0].renewPlayer);

    push("{" + url + "}"); // it is on the disk now
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_EQ(shown[1].url.find(u'?'), shown[1].url.npos);
    EXPECT_EQ(shown[1].layout.width, 0);

    web.Answer("/slow", {.body = "FWS"});
    web.Hold(true);
    push(R"({"flash_url":")" + Util::Convert::Utf8FromWS(web.Url("/slow")) + R"("})");
    Clock::Advance(10'001);
    web.Hold(false);
    ASSERT_TRUE(
        TurnUntil(loop, [&] { return FS::IsFileExist(CachedHttpDownload::GetCachePath(web.Url("/slow"))); }));
    push(R"({"flash_url":")" + Util::Convert::Utf8FromWS(web.Url("/missing")) + R"("})");
    EXPECT_TRUE(TurnUntil(loop, [&] { return log.Contains("/missing error code = 404"); }));
    EXPECT_EQ(shown.size(), 2u);
    EXPECT_TRUE(stranger.Requests().empty());

    events->OnShowAnimation = [this](const ZRFullScreenAnimationInfo&) { window->Destroy(); };
    push("{" + url + "}");
    EXPECT_TRUE(window->IsDestroyed());
}

TEST_F(AnimationTest, GiftsGetAFreshPlayerOnRequestAndAfter200Plays)
{
    const auto play = [this](int times, bool renew = false)
    {
        for (int i = 0; i < times; ++i)
            Show({.url = u"gift", .renewPlayer = renew});
        Clock::Advance(0);
        return GiftPlayer();
    };
    const auto first = play(199);
    const auto second = play(1);
    EXPECT_NE(first.Get(), second.Get());
    EXPECT_TRUE(first->IsDestroyed());
    const auto third = play(1, true);
    EXPECT_NE(second.Get(), third.Get());
    EXPECT_EQ(play(199).Get(), third.Get());
    EXPECT_NE(play(1).Get(), third.Get());
}

TEST_F(AnimationTest, GiftsLieWhereTheirLayoutSays)
{
    window->SetSize(1000, 600);
    const auto widget = window->GetRegion(ZRRegion::MainFrame);
    widget->SetFillParent(false);
    widget->SetRect({100, 50, 500, 350});
    constexpr int32_t title = 48;
    using Layout = ZRLayoutInfo;
    const struct
    {
        Layout layout;
        RECT place;
    } cases[] = {
        {{}, {0, 0, 400, 300}},
        {{.width = 2000, .height = 100, .offsetX = 3}, {3, 250, 1003, 350}},
        {{.width = 101, .height = 100, .offsetY = -5}, {449, 245, 550, 345}},
        {{.layoutType = 1,
          .horzAlign = Layout::Right,
          .width = 200,
          .height = 100,
          .offsetX = 10,
          .offsetY = 7},
         {790, title + 7, 990, title + 107}},
        {{.layoutType = 1,
          .horzAlign = Layout::Middle,
          .vertAlign = Layout::Bottom,
          .width = 200,
          .height = 100,
          .offsetY = 20,
          .nativeWidgetName = u"MainFrame"},
         {200, 230, 400, 330}},
        {{.layoutType = 1, .width = 9999, .height = 9999, .nativeWidgetName = u"MainFrame"},
         {100, 50, 500, 350}},
        {{.layoutType = 2, .width = 10, .height = 10}, {0, 0, 400, 300}},
    };
    for (const auto& [layout, place] : cases)
    {
        Show({.url = endless, .layout = layout, .duration = 1});
        const RECT rect = GiftPlayer()->GetRect();
        EXPECT_EQ(rect, place) << rect.left << ", " << rect.top << " to " << rect.right << ", "
                               << rect.bottom;
        Clock::Advance(1);
    }
}
