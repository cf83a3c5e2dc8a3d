#include "Tests/ZRMain_old/App/Plugin/BigScreen/BigScreenTest.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/Plugin/BigScreen/IZRDatingBasePage.h"
#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverPairAniItem.h"
#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <filesystem>

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class StagesTest : public BigScreenTest
{
protected:
    using BigScreenTest::BigScreenTest;

    void ExpectCardOf(int32_t seatNo)
    {
        SCOPED_TRACE(seatNo);
        Turn(profileTime);
        const UserInfo& profile = Guest(seatNo).profile;
        const auto line = [](const char* lead, const std::string& text)
        { return text.empty() ? text : lead + text; };
        EXPECT_EQ(Page(), "VipInfoSubPage");
        EXPECT_EQ(Read(u"VipName"), seatNo ? std::to_string(seatNo) + "号·" + profile.name() : "主持人");
        EXPECT_EQ(Read(u"Popularity"), std::to_string(profile.popularity()));
        EXPECT_EQ(Read(u"GiftAmount"), std::to_string(profile.gift_amount()));
        EXPECT_EQ(Read(u"UserTag"), line("我是：", profile.user_tag()));
        EXPECT_EQ(Read(u"Trend"), line("想找：", profile.trend()));
        EXPECT_EQ(Read(u"Dosomething"), line("想一起：", profile.dosomething()));
        const auto isPhoto = [](auto& element) { return element->GetName() == u"image" && IsSeen(element); };
        EXPECT_EQ(std::ranges::count_if(AllIn(At(u"ImageFrm")), isPhoto), std::min(profile.photos_size(), 3));
        EXPECT_EQ(IsSeen(At(u"PageNext")), profile.photos_size() > 3);
        EXPECT_EQ(IsSeen(At(u"VipInfoSubPage/head")), profile.photos().empty());
        EXPECT_EQ(IsSeen(At(u"FloatingTipCtrl")), profile.photos().empty());
    }
    void ExpectPair(const std::u16string& page, int32_t left, int32_t right)
    {
        Turn(1000);
        EXPECT_EQ(Page(), Util::Convert::Utf8FromWS(page));
        EXPECT_EQ(Read(page + u"/maleItem/name"), Name(left));
        EXPECT_EQ(Read(page + u"/femaleItem/name"), Name(right));
        EXPECT_EQ(At(page + u"/femaleItem")->GetAlpha(), 255);
    }
    void SetPhotos(int32_t seatNo, int count)
    {
        UserInfo& profile = Guest(seatNo).profile;
        for (profile.clear_photos(); profile.photos_size() < count;)
            profile.add_photos("photo" + std::to_string(profile.photos_size()));
    }
    // Enters after these couples have chosen each other, and shows the result.
    void Reveal(std::initializer_list<std::pair<int32_t, int32_t>> couples)
    {
        serverRoom.SetStage(STAGE_SELECT);
        for (const auto& [man, woman] : couples)
            Match(man, woman);
        Enter();
        Turn(profileTime);
        AwaitDownloads();
        serverRoom.SetStage(STAGE_RESULT);
    }
};

class WholeDateTest : public StagesTest
{
protected:
    WholeDateTest() : StagesTest(FeatureSetup()) {}
};
} // namespace

TEST_F(WholeDateTest, IsShownAsTheServerHoldsItWhileTheUserLeads)
{
    SetPhotos(1, 5);
    SetPhotos(6, 0);
    Guest(6).profile.set_trend("");
    EnterAsHost();
    const auto goOn = [this](const char* stage, const char* page)
    {
        Turn(500);
        person.Click(u"datingStage");
        Turn();
        EXPECT_EQ(LitStage(), stage);
        EXPECT_EQ(Page(), page);
    };
    EXPECT_EQ(LitStage(), "");
    EXPECT_EQ(Page(), "UnStartedPage");

    goOn("自我介绍", "VipInfoSubPage");
    EXPECT_EQ(Read(u"VipName"), "主持人");
    LetSpeak({1});
    ExpectCardOf(1);
    Give(5, 1, 10);
    ExpectCardOf(1);
    LetSpeak({6});
    ExpectCardOf(6);
    LetSpeak({2, 6});
    ExpectPair(u"DialogSubPage", 6, 2);
    LetSpeak({2, 4});
    ExpectPair(u"PKSubPage", 2, 4);
    LetSpeak({2, 4, 7});
    EXPECT_EQ(Read(u"VipName"), "主持人");
    LetSpeak({7, 8});
    ExpectPair(u"PKSubPage", 7, 8);

    // The host knows the choices at once, but the screen does not show them yet.
    goOn("选择心动对象", "ChooseLoverPage");
    Match(8, 1);
    Match(5, 3);
    Match(6, 2);
    serverRoom.SetLover(Uid(7), Uid(1));
    EXPECT_THAT(Watch(500, [this] { return CoupleOnStage(); }), IsEmpty());

    goOn("公布结果", "ShowResultPage");
    EXPECT_EQ(CoupleOnStage(), Couple(5, 3));
    EXPECT_THAT(ListedCouples(), IsEmpty());
    auto moments = Watch(9000, [this] { return CoupleOnStage() + (ListedCouples().empty() ? "" : "list"); });
    std::erase_if(moments, [](auto& moment) { return moment.second.empty(); });
    EXPECT_THAT(moments,
                ElementsAre(Change(2800, Couple(6, 2)), Change(5600, Couple(8, 1)), Change(8400, "list")));
    EXPECT_FALSE(IsSeen(At(u"AniContainer")) || IsSeen(At(u"DefaultImage")) || IsSeen(At(u"FailTip")));
    EditProfile(2, [](UserInfo& profile) { profile.set_name("Renamed"); });
    EXPECT_THAT(ListedCouples(), ElementsAre(Couple(5, 3), Couple(6, 2), Couple(8, 1)));

    goOn("自我介绍", "PKSubPage");
    goOn("选择心动对象", "ChooseLoverPage");
    goOn("公布结果", "ShowResultPage");
    EXPECT_TRUE(IsSeen(At(u"DefaultImage")) && IsSeen(At(u"FailTip")));
    EXPECT_THAT(ListedCouples(), IsEmpty());

    person.Click(u"hostInOut");
    Turn();
    EXPECT_EQ(LitStage(), "");
    EXPECT_EQ(Page(), "UnStartedPage");
}

TEST_F(WholeDateTest, IsJoinedInEveryStage)
{
    const auto enterIn = [this](DATING_STAGE stage, const char* lit, const char* page)
    {
        Leave();
        serverRoom.SetStage(stage);
        Enter();
        EXPECT_EQ(LitStage(), lit);
        EXPECT_EQ(Page(), page);
    };
    enterIn(STAGE_UNSTARTED, "", "UnStartedPage");
    EXPECT_TRUE(At(u"SelfIntroPage")) << "other features build in it";
    LetSpeak({1, 2, 3});
    enterIn(STAGE_INTRO, "自我介绍", "VipInfoSubPage");
    ExpectCardOf(0);
    LetSpeak({3, 5});
    enterIn(STAGE_INTRO, "自我介绍", "DialogSubPage");
    ExpectPair(u"DialogSubPage", 5, 3);
    enterIn(STAGE_SELECT, "选择心动对象", "ChooseLoverPage");
    Match(7, 4);
    Match(6, 1);
    enterIn(STAGE_RESULT, "公布结果", "ShowResultPage");
    Turn(1000);
    EXPECT_EQ(CoupleOnStage(), Couple(6, 1));
    Turn(5000);
    EXPECT_THAT(ListedCouples(), ElementsAre(Couple(6, 1), Couple(7, 4)));
}

TEST_F(StagesTest, TheCardFollowsItsSeatAndKeepsItsPlaceWhileGiftsCome)
{
    SetPhotos(0, 0);
    SetPhotos(1, 5);
    serverRoom.SetStage(STAGE_INTRO);
    Enter();
    ExpectCardOf(0);
    const RECT wall = At(u"ImageFrm")->GetRectInWindow();
    const RECT tip = At(u"FloatingTipCtrl")->GetRectInWindow();
    EXPECT_EQ((POINT{tip.left - wall.left, tip.top - wall.top}), (POINT{50, 32}));
    person.Click(At(u"FloatingTipCtrl/close"));
    Give(5, 0);
    Turn(profileTime);
    EXPECT_FALSE(At(u"FloatingTipCtrl"));

    server.Hold(Command::GetUserInfo);
    LetSpeak({1});
    EXPECT_FALSE(IsSeen(At(u"FloatingTipCtrl"))) << "her photos are not known yet";
    server.LetGo(Command::GetUserInfo);
    ExpectCardOf(1);
    person.Click(At(u"PageNext"));
    Give(5, 1);
    Turn(profileTime);
    person.Click(At(u"image"));
    EXPECT_THAT(log.Take("HostPhotoViewer"), ElementsAre(testing::EndsWith("/photo3/340")));
    AwaitDownloads();
    ASSERT_TRUE(person.GetPopup());
    EXPECT_EQ(person.GetPopup()->GetSize(), (SIZE{400, 400}));
    LeavePicture("BigScreen-photo");
    person.GetPopup()->Hide();

    EditProfile(1, [](UserInfo& profile) { profile.clear_photos(), profile.set_user_tag(""); });
    ExpectCardOf(1);

    // A server may let the date go on without a host.
    LetSpeak({});
    EssentialDatingInfo news = serverRoom.Dating();
    news.set_seq(news.seq() + 1);
    news.mutable_vip_users(0)->set_uid(0);
    Query<IZRDatingListModify>(room->GetDatingList())->ApplyEssentialDatingInfo(news);
    EXPECT_TRUE(IsSeen(At(u"VipInfoSubPage/Blank")));
    EXPECT_FALSE(IsSeen(At(u"Content")) || IsSeen(At(u"FloatingTipCtrl")));
    LeavePicture("BigScreen-card-blank");
    news.set_seq(news.seq() + 1);
    news.mutable_vip_users(0)->set_uid(hostUid);
    Query<IZRDatingListModify>(room->GetDatingList())->ApplyEssentialDatingInfo(news);
    ExpectCardOf(0);
}

TEST_F(StagesTest, HeartsFloatUpInTurnAfterTheTwoHaveGrownIn)
{
    serverRoom.SetStage(STAGE_INTRO);
    Enter();
    for (int run = 0; run < 2; ++run)
    {
        LetSpeak({1, 5});
        const auto man = At(u"DialogSubPage/maleItem");
        EXPECT_LT(man->GetSize().cx, 40);
        EXPECT_EQ(man->FindByName(u"head")->GetSize().cx, man->GetSize().cx);
        const POINT start = At(u"heart_1")->GetPos();
        int32_t highest = start.y;
        const auto seenHearts = [&]
        {
            highest = std::min(highest, At(u"heart_1")->GetPos().y);
            return std::string(At(u"heart_1")->GetAlpha() ? "1" : "") +
                   (At(u"heart_9")->GetAlpha() ? "9" : "");
        };
        EXPECT_THAT(Watch(3800, seenHearts),
                    ElementsAre(Change(720, "1"), Change(1520, ""), Change(1680, "9"), Change(2480, ""),
                                Change(3480, "1")));
        EXPECT_NEAR(start.y - highest, 96, 1);
        EXPECT_EQ(man->GetRect(), (RECT{32, 132, 132, 262}));
        EXPECT_EQ(At(u"DialogSubPage/femaleItem")->GetPos(), (POINT{172, 132}));
        EXPECT_EQ(man->FindByName(u"nameBkg")->GetRect(), (RECT{0, 85, 100, 121}));
        LetSpeak({});
    }
}

TEST_F(StagesTest, AHeadThatComesWhileItsGuestGrowsInIsWhole)
{
    serverRoom.SetStage(STAGE_INTRO);
    Enter();
    Turn(profileTime);
    const auto seenHead = [this]
    {
        LetSpeak({1, 5});
        AwaitDownloads();
        Turn(800);
        const RECT head = At(u"DialogSubPage/maleItem/head")->GetRectInWindow();
        std::vector<uint32_t> pixels;
        for (int32_t x = head.left; x < head.right; ++x)
            pixels.push_back(person.GetPixel({x, head.top + 50}));
        LetSpeak({2, 6});
        return pixels;
    };
    const auto downloaded = seenHead();
    EXPECT_EQ(downloaded, seenHead());
}

TEST_F(StagesTest, SwordsClashTwiceAndRest)
{
    serverRoom.SetStage(STAGE_INTRO);
    Enter();
    for (int run = 0; run < 2; ++run)
    {
        LetSpeak({5, 6});
        EXPECT_NEAR(At(u"PKSubPage/maleItem")->GetPos().x, -30, 2);
        const auto scene = [this] {
            return std::string(IsSeen(At(u"sword_1")) ? "swords" : "") +
                   (At(u"pieces")->GetAlpha() ? "!" : "");
        };
        EXPECT_THAT(Watch(4100, scene),
                    ElementsAre(Change(720, "swords"), Change(1640, "swords!"), Change(2040, "swords"),
                                Change(2240, "swords!"), Change(2640, "swords"), Change(3840, "swords!")));
        EXPECT_EQ(At(u"PKSubPage/maleItem")->GetPos().x, 0);
        // The conversation ends in the middle of a clash.
        LetSpeak({});
    }
}

TEST_F(StagesTest, ACoupleMeetsAndItsHeartRisesAndFalls)
{
    Reveal({{5, 1}});
    Turn(0);
    const auto item = At(u"LoverPairAniItem");
    EXPECT_EQ(item->GetSize(), (SIZE{556, 240}));
    EXPECT_EQ(item->GetPos().y, 15);
    Turn(690);
    EXPECT_TRUE(At(u"GenderLogo")->GetRect().IsEmpty());
    Turn(300);
    EXPECT_EQ(At(u"MaleLoverItem")->GetPos(), (POINT{5, 0}));
    EXPECT_EQ(At(u"FemaleLoverItem")->GetPos(), (POINT{263, 0}));
    EXPECT_EQ(At(u"HeartPieces")->GetAlpha(), 0);
    Turn(815);
    EXPECT_EQ(At(u"GenderLogo")->GetRect(), (RECT{248, 176, 298, 214}));
    EXPECT_EQ(At(u"HeartPieces")->GetRect(), (RECT{68, -35, 488, 235}));
    EXPECT_EQ(At(u"HeartPieces")->GetAlpha(), 255);
    Turn(985);
    EXPECT_NEAR(At(u"HeartPieces")->GetPos().y, 85, 5);
    EXPECT_LT(At(u"HeartPieces")->GetAlpha(), 20);

    const auto small = BuildIn<ZRLoverPairAniItem>(window);
    small->SetMode(ZRLoverMode::Small);
    small->SetMode(ZRLoverMode(2));
    EXPECT_EQ(small->GetSize(), (SIZE{300, 90}));
    EXPECT_EQ(small->FindByName(u"FemaleLoverItem")->GetPos(), (POINT{135, 0}));
    EXPECT_EQ(small->FindByName(u"FemaleLoverItem")->FindByName(u"name")->GetRect(), (RECT{70, 26, 150, 46}));
    EXPECT_FALSE(IsSeen(small->FindByName(u"banner")));
}

TEST_F(StagesTest, ACoupleThatComesLateTakesThePlaceOfTheFailureAndIsListedOnce)
{
    Reveal({});
    Turn();
    EXPECT_TRUE(IsSeen(At(u"FailTip")));
    Match(6, 2);
    Turn(3000);
    EXPECT_FALSE(IsSeen(At(u"FailTip")) || IsSeen(At(u"DefaultImage")));

    serverRoom.SetLover(Uid(6), 0);
    Turn();
    Match(6, 2);
    Match(5, 1);
    Turn(6000);
    EXPECT_THAT(ListedCouples(), ElementsAre(Couple(6, 2), Couple(5, 1)));
}

TEST_F(StagesTest, AResultThatRunsAlreadyGivesItsCouplesButForOneWithAnEmptySeat)
{
    Reveal({{5, 1}, {6, 2}});
    Turn(6000);
    // The woman on seat 2 has left, and her seat still names her choice.
    EssentialDatingInfo news = serverRoom.Dating();
    news.set_seq(news.seq() + 1);
    news.mutable_vip_users(1)->set_uid(0);
    Query<IZRDatingListModify>(room->GetDatingList())->ApplyEssentialDatingInfo(news);

    const auto page = Query<IZRDatingBasePage>(At(u"ShowResultPage"));
    const auto date = ZRAppUtil::GetDatingProcess(center->GetPlugin(ZRPluginKey::BigScreen));
    page->OnStageLeave();
    page->OnStageChange(room->GetDatingList(), date->GetDatingStage());
    Turn(3000);
    EXPECT_THAT(ListedCouples(), ElementsAre(Couple(6, 2)));
}

TEST_F(StagesTest, TheWindowPlaysTheMoviesOfTwoCouplesAndThenTheListComes)
{
    serverRoom.SetSwfId(Uid(5), SWF_ID_B);
    serverRoom.SetSwfId(Uid(2), SWF_ID_B);
    Reveal({{5, 1}, {6, 2}});
    Turn(1000);
    EXPECT_TRUE(IsSeen(Find(u"HandAnmFrame")));
    EXPECT_THAT(ListedCouples(), IsEmpty());
    Turn(14'000);
    EXPECT_FALSE(IsSeen(Find(u"HandAnmFrame")) || IsSeen(At(u"AniContainer")));
    EXPECT_THAT(ListedCouples(), ElementsAre(Couple(5, 1), Couple(6, 2)));
}

TEST_F(StagesTest, TheSecondSwfIdBringsTheMovieWithNamesAndHeads)
{
    Guest(5).profile.set_name("Tom & 杰");
    Guest(1).profile.set_name("Zoë");
    Guest(1).profile.set_avatar("");
    serverRoom.SetSwfId(Uid(1), SWF_ID_B);
    Reveal({{5, 1}, {6, 2}});

    // The test plays the movie in place of the window.
    const auto point = Util::Core::GetExtensionPoint(IFullScreenAnimationEventExt::iid);
    for (const KZExtension& player : point->Extensions().All())
        Util::Core::UnregisterExtension(IFullScreenAnimationEventExt::iid, player.object);
    std::u16string asked;
    ExtensionPtr<IFullScreenAnimationEventExt> player;
    player->OnShow = [&](std::u16string_view url, ZRFullScreenAnimationType) { asked = url; };
    const auto end = [](std::u16string_view url)
    {
        Util::Core::FireExtensions(&IFullScreenAnimationResultEventExt::OnDone, url,
                                   ZRFullScreenAnimationType::Hand);
    };
    Turn(4000);
    const auto head = ZRUtil::Kernel::MakeHeadImageUrl(u"m2005", 80);
    EXPECT_EQ(asked, FS::ConvertToPureFile(u"platformmisc:animation/dating/hand_effect_for_fresh.swf") +
                         u"?man_avatar=" + FS::ConvertToPureFile(CachedHttpDownload::GetCachePath(head)) +
                         u"&woman_avatar=" + FS::ConvertToPureFile(u"platformres:App/female_default.svg") +
                         u"&man_name=Tom%20%26%20%E6%9D%B0&woman_name=Zo%C3%AB");
    end(u"another.swf");
    Turn(100);
    EXPECT_EQ(CoupleOnStage(), "");
    end(asked);
    Turn(100);
    EXPECT_EQ(CoupleOnStage(), Couple(6, 2));

    // If nobody plays the movie, the queue goes on.
    player->OnShow = nullptr;
    SetStage(STAGE_SELECT);
    SetStage(STAGE_RESULT);
    EXPECT_EQ(CoupleOnStage(), Couple(6, 2));
    Turn(3000);
    EXPECT_THAT(ListedCouples(), ElementsAre(Couple(5, 1), Couple(6, 2)));
    EXPECT_FALSE(IsSeen(At(u"FailTip")));
}

TEST_F(StagesTest, NoTimerRunsForAStillPageOrOneThatWasLeft)
{
    Enter();
    Turn(5000);
    EXPECT_TRUE(IsStill());
    for (const std::set<int32_t>& speakers : {std::set{1, 5}, std::set{1, 2}})
    {
        SetStage(STAGE_INTRO);
        LetSpeak(speakers);
        EXPECT_FALSE(IsStill());
        SetStage(STAGE_SELECT);
        // Voices would keep the waves around the seats moving.
        LetSpeak({});
        EXPECT_TRUE(IsStill());
    }
    Match(5, 1);
    SetStage(STAGE_RESULT);
    SetStage(STAGE_INTRO);
    EXPECT_FALSE(IsSeen(At(u"AniContainer")));
    EXPECT_TRUE(IsStill());
}

TEST_F(StagesTest, TheScreensAndTheStagesShareTheWidth)
{
    Enter();
    for (const int32_t width : {1280, 1181, 1900})
    {
        hostWindow->SetSize(width, 900);
        const SIZE all = At(u"Container")->GetSize();
        EXPECT_EQ(At(u"DatingScreenContainer")->GetSize(), (SIZE{all.cx / 2 + 20, all.cy}));
        EXPECT_EQ(At(u"GiftScreenContainer")->GetSize(), (SIZE{all.cx / 2 - 20, all.cy}));
        for (const auto& section : At(u"InnerPanel")->GetChildren())
            EXPECT_EQ(section->GetSize().cx, At(u"StageBar")->GetSize().cx / 3);
    }
    At(u"Container")->SetMargins(0, 0, At(u"BigScreenCtrl")->GetSize().cx - 38, 0);
    EXPECT_EQ(At(u"GiftScreenContainer")->GetSize().cx, 0);
}

TEST_F(StagesTest, GoesOnWhateverItsLayoutLacks)
{
    const std::u16string resources = folder.path + u"/Resources";
    std::filesystem::copy(FS::GetResourceFolder(), resources, std::filesystem::copy_options::recursive);
    FS::SetResourceFolder(resources);
    const std::u16string file = resources + u"/Layouts/BigScreen.xml";
    const std::string whole = *FS::ReadFile(file);

    // An element that the layout lacks, and whether the couple is listed at once.
    const std::pair<std::string, bool> lacking[] = {
        {"AniContainer", true},   {"HeartPieces", true},      {"banner", true},   {"BigScreenCtrl", false},
        {"Container", false},     {"InnerPanel", false},      {"Title", false},   {"DatingScreen", false},
        {"SelfIntroPage", false}, {"Trend", false},           {"heart_9", false}, {"sword_2", false},
        {"nameBkg", false},       {"ChooseLoverPage", false}, {"FailTip", false}, {"maleName", false},
        {"GiftMsgList", false},   {"Sender", false},          {"GiftPic", false}};
    for (const auto& [name, isListedAtOnce] : lacking)
    {
        SCOPED_TRACE(name);
        std::string layout = whole;
        FS::WriteFile(file, layout.insert(layout.find("name=\"" + name + '"') + 6, "No"));
        SetStage(STAGE_INTRO);
        Enter();
        Give(1, 2);
        for (const std::set<int32_t>& speakers : {std::set{1}, std::set{1, 5}, std::set{1, 2}})
            LetSpeak(speakers);
        SetStage(STAGE_SELECT);
        Match(5, 1);
        SetStage(STAGE_RESULT);
        EXPECT_EQ(ListedCouples().size(), size_t(isListedAtOnce));
        EXPECT_FALSE(IsSeen(At(u"FailTip")));
        Turn(3000);
        Leave();
    }
    FS::SetResourceFolder(u"");
}

TEST_F(StagesTest, LeavesNothingBehindWheneverTheWindowCloses)
{
    std::mt19937 dice(19);
    const auto roll = [&](size_t count) { return int32_t(Server::Roll(dice, count)); };
    for (int visit = 0; visit < 12; ++visit)
    {
        SCOPED_TRACE(visit);
        Enter();
        // The gift service outlasts the window, and its downloads must not be counted as the window's.
        AwaitDownloads();
        for (int32_t seatNo = 0; seatNo <= 8; ++seatNo)
        {
            // New names, so that the pictures are not on disk yet.
            UserInfo& profile = Guest(seatNo).profile;
            profile.set_avatar(profile.avatar() + "x");
            for (std::string& photo : *profile.mutable_photos())
                photo += "x";
            Guest(seatNo).Touch();
            ZRUtil::Kernel::GetUser(Uid(seatNo))->ForceUpdate(ZRUserLevel::Full);
        }
        std::set<ComPtr<IQVElement>, decltype([](auto& a, auto& b) { return a.Get() < b.Get(); })> elements;
        for (int step = roll(40); step >= 0; --step)
        {
            const int32_t man = 5 + roll(4);
            const int32_t woman = 1 + roll(4);
            switch (roll(8))
            {
            case 0: serverRoom.SetStage(DATING_STAGE(roll(4))); break;
            case 1: serverRoom.SetStage(roll(2) ? STAGE_INTRO : STAGE_RESULT); break;
            case 2: LetSpeak({1 + roll(8), 1 + roll(8)}); break;
            case 3: serverRoom.Sit(Uid(man), 5 + roll(4)), serverRoom.Sit(Uid(woman), woman); break;
            case 4: serverRoom.SetSwfId(Uid(man), SWF_ID_B); break;
            case 5:
                for (int gifts = roll(12); gifts > 0; --gifts)
                    Give(man, 0, 1, 1 + uint32_t(roll(2)));
                break;
            default:
                if (serverRoom.IsGuest(Uid(man)) && serverRoom.IsGuest(Uid(woman)))
                    Match(man, woman);
            }
            Turn(uint64_t(roll(700)));
            // Paints, and lets downloads go on.
            if (roll(8) == 0)
                loop.RunPending();
            for (const auto& element : AllIn(At(u"BigScreenCtrl")))
                elements.insert(element);
        }
        Leave();
        room = nullptr, window = nullptr, center = nullptr;
        // An element that is released releases its parts, which can then be released, too.
        while (
            std::erase_if(elements, [](auto& element) { return element->AddRef(), element->Release() == 1; }))
            ;
        EXPECT_EQ(elements.size(), 0u);
        EXPECT_FALSE(CKZHttpDownload::IsAnyRunning());
        EXPECT_TRUE(IsStill());
    }
}
