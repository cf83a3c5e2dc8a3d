#include "Tests/ZRMain_old/App/Plugin/Profile/CardTest.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Graphics/CxImage.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Windows/Shell.h"
#include "Server/Features/LiveApp/LiveAppFeature.h"
#include "Server/Features/Peerage/PeerageFeature.h"
#include "Server/Features/Profile/ProfileFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/Heap.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/NoisyServer.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/PageDriver.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "ZRMain_old/App/Ctrl/Adore/ZRProfileUtils.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"
#include "ZRMain_old/App/Plugin/Profile/Editor/ZRProfileImageEditorWnd.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"
#include "ZRMain_old/ClassMap.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using Util::Convert::Utf8FromWS;
using Util::Convert::WSFromUtf8;

class ProfileCardTest : public CardTest
{
protected:
    static constexpr uint32_t red = 0xFFFF0000, green = 0xFF00FF00;

    explicit ProfileCardTest(FeatureSetup setup = {}) : CardTest(std::move(setup))
    {
        // 960 × 480: red, and a green square where it is to be cut.
        CxImage picture(960, 480);
        for (int32_t y = 0; y < 480; ++y)
            for (int32_t x = 0; x < 960; ++x)
                picture.Row(y)[size_t(x)] = x >= 560 && y >= 80 ? green : red;
        picture.Save(photoFile, CxImage::Format::Png);
    }

    void Type(std::u16string_view box, std::u16string_view text)
    {
        const auto edit = All<IQVEdit>(box).back();
        hand->Click(edit);
        hand->Key('A', QVMessage::Ctrl);
        text.empty() ? hand->Key(QVKey::Backspace) : hand->Commit(text);
    }
    ComPtr<IQVComboBox> List(std::u16string_view name) { return All<IQVComboBox>(name).at(0); }
    void Edit()
    {
        OpenCard(self);
        Click(u"EditBtn");
    }
    // Picks and cuts the photo. Unless the deed does something else, the square is saved where it is.
    void Cut(IQVElement* entrance, const std::function<void(GuiDriver&, IQVWin&)>& deed = {})
    {
        nextFile = photoFile;
        const WhileModal inside(
            [&](IQVWin& editor)
            {
                GuiDriver cutter(&editor);
                if (deed)
                    deed(cutter, editor);
                if (!editor.IsDestroyed())
                    cutter.Click(u"btnSavePic");
            });
        hand->Click(entrance);
    }
    void AwaitUpload()
    {
        Turn();
        AwaitDownloads();
        Turn(200);
        AwaitDownloads();
    }
    // How many tips the card shows in that time. Each tip is hidden when it has been counted.
    size_t WatchTips(uint64_t milliseconds)
    {
        size_t count = 0;
        for (uint64_t time = 0;; time += 100, Turn(100))
        {
            for (const auto& tip : All(u"EditTips"))
                ++count, tip->SetHidden(true);
            if (time >= milliseconds)
                return count;
        }
    }
    CxImage Download(const std::u16string& url)
    {
        std::u16string file;
        CachedHttpDownload download([&](const std::u16string& cached) { file = cached; });
        download.Download(url);
        AwaitDownloads();
        return CxImage::Load(file);
    }

    const std::u16string photoFile = folder.path + u"/photo.jpg";
};

using ProfileCardLookTest = AtBothDensities<ProfileCardTest>;
INSTANTIATE_TEST_SUITE_P(At, ProfileCardLookTest, bothDensities);

TEST_P(ProfileCardLookTest, AGuestsCardIsReadFollowedAndLiked)
{
    FillRoom();
    Server::User& eve = *roomServer.FindUser(2001);
    UserInfo& profile = eve.profile;
    profile.set_name("Wilhelmina Anna-Katharina von Hohenfels-Featherstone");
    profile.set_birthday_month(2);
    profile.set_birthday_day(19);
    profile.set_height(251);
    profile.set_weight(1);
    profile.set_country("");
    profile.set_gift_amount(UINT32_MAX);
    profile.clear_photos();
    for (int photo = 0; photo < 10; ++photo)
        profile.add_photos("w2001-" + std::to_string(photo));
    for (uint32_t badge = 1; badge <= 8; ++badge)
    {
        UserBadgeInfo& worn = *eve.properties.mutable_badge_list()->add_infos();
        worn.set_badge_id(badge);
        worn.set_badge_level(1);
        BadgeItem& known = *roomServer.Get<Server::ProfileFeature>().properties.add_badge_items();
        known.set_badge_id(badge == 3 ? 99 : badge);
        known.set_badge_level(1);
        known.set_badge_name("Badge");
        known.set_badge_pic(std::to_string(badge) + "-3");
    }
    roomServer.Get<Server::PeerageFeature>().SetSpent(eve, 500'000);
    adores.SetValue(eve, me, 5);
    Enter();

    person.Move(Find(u"femaleVipRow")->FindByName(u"head"));
    Turn(1000);
    person.Click(Find(u"UserBriefCtrl")->FindByName(u"head"));
    TakeCard();
    EXPECT_THAT(Texts(u"personal"), EndsWith("岁  女  双鱼座    1kg"));
    EXPECT_EQ(Texts(u"comefrom") + Texts(u"ShortID") + Texts(u"trend"), "外星/火星ID:2001" + profile.trend());
    const auto badges = hand->Find(u"badgeList")->GetChildren();
    ASSERT_EQ(badges.size(), 7u) << "one is unknown";
    EXPECT_EQ(badges[5]->GetPos(), (POINT{0, 86}));
    EXPECT_FALSE(Shows(u"SelfFrame") || Shows(u"SelfProfileTabCtrl") || Shows(u"SaveBtn"));
    hand->Move(hand->Find(u"PeeragesIcon"));
    Turn(500);
    EXPECT_EQ(GuiDriver(hand->GetPopup()).GetText(u"peeragesName"), u"伯爵勋章");
    LeavePicture("Profile-guest");

    Click(u"PageNext");
    eve.profile.set_love_amount(7777);
    eve.Touch();
    OpenCard(2001);
    EXPECT_EQ(Cards().size(), 1u);
    EXPECT_EQ(Texts(u"LoveAmount"), "7777");
    log.Clear();
    Click(u"image", 1);
    EXPECT_THAT(log.Take("HostPhotoViewer"), ElementsAre(EndsWith("w2001-6/340")))
        << "the wall keeps its page";
    LeavePicture("Profile-viewer");
    for (const auto& each : person.GetOwned())
        if (each->GetName() == u"ImageViewerWnd")
            each->Hide();

    Click(u"PeeragesWatchBtn");
    EXPECT_TRUE(host.follows->IsSubscribed(2001));
    EXPECT_EQ(Texts(u"PeeragesWatchBtn"), "已关注");

    const auto bubbleAfter = [&](std::u16string_view button)
    {
        std::u16string text;
        const WhileModal inside(
            [&](IQVWin& bubble)
            {
                text = GuiDriver(&bubble).GetText(u"multiLine");
                EXPECT_TRUE(Shows(u"adoreInfoOverlay"));
                person.LeavePicture("Profile-bubble");
                Turn(2000);
            });
        Click(button);
        return text;
    };
    EXPECT_FALSE(hand->Find(u"AddPolluxFriendBtn")->IsEnabled());
    adores.Like(eve, me, false);
    EXPECT_EQ(bubbleAfter(u"LoveBtn"), u"喜欢已送出");
    EXPECT_EQ(Texts(u"toLoveValue") + Texts(u"beLoveValue"), "16");
    EXPECT_EQ(bubbleAfter(u"LoveBtn"), KZLoadString(u"AdoreLimitStr"));
    EXPECT_EQ(server.Count(Command::AddUserAdore), 1u);

    boxAnswers = {{MessageBoxResult::CloseButton, true}, {MessageBoxResult::FirstButton}};
    Click(u"SuperLoveBtn");
    Click(u"SuperLoveBtn");
    EXPECT_THAT(TakeBoxes(), ElementsAre(testing::HasSubstr("超级喜欢"), testing::HasSubstr("超级喜欢"),
                                         "送喜欢失败，您的余额已经不足，请充值之后再试。"));
    auto& wallets = roomServer.Get<Server::WalletFeature>();
    wallets.Credit(me, 30);
    Turn(500);
    boxAnswers = {{MessageBoxResult::FirstButton}};
    bubbleAfter(u"SuperLoveBtn");
    EXPECT_EQ(wallets.Of(me).balance, 20u);
    EXPECT_EQ(hand->Find(u"SuperLoveBtn")->GetStyle(), u"ZR_redmlike_Button_disabled");

    std::u16string link;
    SetLinkOpener([&](std::u16string_view opened) { return link = opened, true; });
    Click(u"AddPolluxFriendBtn");
    Turn(2000);
    SetLinkOpener(nullptr);
    EXPECT_THAT(Utf8FromWS(link), testing::HasSubstr(std::to_string(eve.account)));
}

TEST_P(ProfileCardLookTest, TheOwnProfileIsEditedFieldByField)
{
    Seat(2001, "Taken", 1);
    me.profile.set_user_tag("something that no list offers");
    me.profile.set_birthday_day(31);
    Enter();
    Edit();
    Type(u"Nick", u"  ");
    Click(u"SaveBtn");
    Turn(10'000);
    EXPECT_EQ(Texts(u"FieldTip"), "请填写昵称");
    Type(u"Nick", u" Taken ");
    Click(u"SaveBtn");
    EXPECT_EQ(Texts(u"FieldTip"), "请选择国家或地区");
    LeavePicture("Profile-edit-tip");
    List(u"Country")->SetText(u"中国");
    EXPECT_EQ(List(u"Province")->GetText() + List(u"City")->GetText(), u"北京东城");
    List(u"Country")->SetText(u"新加坡");
    EXPECT_EQ(List(u"Province")->GetText() + List(u"City")->GetText(), u"");
    Click(u"SaveBtn");
    EXPECT_EQ(Texts(u"EditTips"), "这个昵称已经有人用了，换一个吧");
    LeavePicture("Profile-own");
    Turn(3000);
    EXPECT_FALSE(Shows(u"EditTips"));

    Click(u"EditBtn");
    Type(u"Nick", u"新名字");
    List(u"trend")->SetText(u"幽默风趣");
    Click(u"Female");
    EXPECT_EQ(List(u"trend")->GetSelected(), -1) << "the lists have changed places";
    List(u"trend")->SetText(u"美食家");
    List(u"dosomething")->SetText(u"爬山");
    List(u"BirthYear")->SetText(u"2000");
    List(u"BirthMonth")->SetText(u"2");
    List(u"Country")->SetText(u"中国");
    List(u"Province")->SetText(u"四川");
    List(u"City")->SetText(u"乐山");
    for (const auto* const height : {u"0", u"251", u"999"})
    {
        Type(u"Heigh", height);
        Click(u"SaveBtn");
        EXPECT_EQ(Texts(u"FieldTip"), "请填写 1 到 250 之间的数字，也可以留空");
    }
    LeavePicture("Profile-edit-height");
    Type(u"Heigh", u"170");
    Type(u"Weight", u"6x");
    LeavePicture("Profile-edit");
    serverRoom.Wait(self, 1);
    Turn(200);
    Click(u"SaveBtn");
    EXPECT_EQ(Texts(u"EditTips"), "排队或在台上时不能修改资料");
    serverRoom.StopWaiting(self);
    Turn(200);
    Click(u"SaveBtn");

    const UserInfo& saved = me.profile;
    EXPECT_EQ(saved.name() + saved.country() + saved.province() + saved.city(), "新名字中国四川乐山");
    EXPECT_EQ(saved.user_tag() + "|" + saved.trend() + "|" + saved.dosomething(),
              "something that no list offers|美食家|爬山");
    EXPECT_THAT(
        (std::vector<uint32_t>{uint32_t(saved.gender()), saved.birthday_year(), saved.birthday_month(),
                               saved.birthday_day(), saved.height(), saved.weight()}),
        ElementsAre(2, 2000, 2, 29, 170, 6));
    EXPECT_EQ(Texts(u"Nick") + Texts(u"comefrom"), "新名字四川乐山");
    EXPECT_EQ(card->GetCaption(), u"新名字");
    EXPECT_THAT(Texts(u"personal"), EndsWith("女  双鱼座  170cm  6kg"));
    EXPECT_THAT(log.Take("Assert"), IsEmpty());
}

TEST_F(ProfileCardTest, TellsNothingOfAProfileThatIsStillOnItsWay)
{
    std::string wish;
    for (int part = 0; part < 10; ++part)
        wish += "喜欢旅行和音乐的人";
    roomServer.AddUser(9001, "", GENDER_MALE).profile.set_trend(wish);
    Enter();
    server.Hold(Command::GetUserInfo);
    server.Hold(Command::CheckMakeFriendsPermission);
    OpenCard(9001);
    const auto facts = [this]
    {
        return Texts(u"Nick") + Texts(u"ShortID") + Texts(u"personal") + Texts(u"toLoveValue") +
               Texts(u"beLoveValue") + Texts(u"comefrom");
    };
    EXPECT_EQ(facts(), "");
    EXPECT_TRUE(Shows(u"PageLoading"));
    server.LetGo(Command::GetUserInfo);
    server.LetGo(Command::CheckMakeFriendsPermission);
    Turn(1000);
    EXPECT_THAT(facts(), testing::AllOf(testing::StartsWith("用户9001"), EndsWith("00外星/火星")));
    EXPECT_FALSE(Shows(u"PageLoading"));
    EXPECT_GT(hand->Find(u"trend")->GetSize().cy, 2 * hand->Find(u"comefrom")->GetSize().cy) << "it is cut";
    LeavePicture("Profile-long-wish");
}

TEST_F(ProfileCardTest, ALikeThatWasGivenElsewhereTurnsItsButtonOff)
{
    Server::User& eve = Seat(2001, "Eve", 1);
    Enter();
    OpenCard(2001);
    Turn();
    roomServer.Get<Server::AdoreFeature>().Like(me, eve, false);
    Click(u"LoveBtn");
    Turn();
    EXPECT_THAT(TakeBoxes(), testing::SizeIs(1));
    EXPECT_EQ(hand->Find(u"LoveBtn")->GetStyle(), u"ZR_redlike_Button_disabled");
}

TEST_F(ProfileCardTest, TheFormWaitsForTheProfileAndIsFilledByItOnce)
{
    me.profile.set_height(170);
    server.Delay(Command::GetUserInfo, 1000);
    Enter();
    Edit();
    EXPECT_FALSE(Shows(u"Heigh") || Shows(u"SaveBtn"));
    EXPECT_TRUE(Shows(u"CancelBtn") && Shows(u"PageLoading"));
    Turn(5000);
    EXPECT_TRUE(Shows(u"SaveBtn"));
    const auto height = All<IQVEdit>(u"Heigh").at(0);
    EXPECT_EQ(height->GetText(), u"170");
    Type(u"Heigh", u"171");
    me.Touch();
    ZRUtil::Kernel::GetSelfUser()->ForceUpdate(ZRUserLevel::Full);
    Turn(5000);
    EXPECT_EQ(height->GetText(), u"171");
}

TEST_F(ProfileCardTest, ASaveKeepsWhatWasChangedOnThePhone)
{
    me.profile.set_country("新加坡");
    Enter();
    OpenCard(self);
    card->Close();
    me.profile.set_name("On the phone");
    me.profile.set_weight(70);
    me.Touch();
    server.Delay(Command::GetUserInfo, 1000);
    Edit();
    Turn(1000);
    EXPECT_EQ(All<IQVEdit>(u"Nick").at(0)->GetText(), u"Self") << "the form was there before the answer";
    Type(u"Heigh", u"180");
    Click(u"SaveBtn");
    EXPECT_EQ(me.profile.name(), "On the phone");
    EXPECT_EQ(me.profile.weight(), 70u);
    EXPECT_EQ(me.profile.height(), 180u);
}

TEST_F(ProfileCardTest, WhatWasSentIsInTheFormUntilItIsStoredOrCancelled)
{
    const auto field = [&](std::u16string_view name)
    { return Utf8FromWS(All<IQVEdit>(name).at(0)->GetText()); };
    Seat(2001, "Taken", 1);
    me.profile.set_country("新加坡");
    Enter();
    Edit();
    Type(u"Nick", u"Taken");
    Type(u"Heigh", u"180");
    Click(u"SaveBtn");
    card->Close();
    me.profile.set_weight(70);
    me.Touch();
    Edit();
    EXPECT_EQ(field(u"Nick") + field(u"Heigh"), "Taken180") << "it was refused";
    EXPECT_EQ(field(u"Weight"), "70") << "from the phone";
    Type(u"Nick", u"Free");
    server.Delay(Command::EditUserInfo, 1000);
    Click(u"SaveBtn");
    Click(u"EditBtn");
    EXPECT_EQ(field(u"Nick"), "Free") << "no answer yet";
    Turn(1000);
    card->Close();
    me.profile.set_name("On the phone");
    me.profile.clear_height();
    me.Touch();
    Edit();
    Turn(1000);
    card->Close();
    Edit();
    EXPECT_EQ(field(u"Nick"), "On the phone") << "it is stored";

    Type(u"Heigh", u"190");
    Click(u"CancelBtn");
    Click(u"EditBtn");
    EXPECT_EQ(field(u"Heigh"), "");
    Type(u"Nick", u"Taken");
    Click(u"SaveBtn");
    Turn(2000);
    Click(u"EditBtn");
    Click(u"CancelBtn");
    Click(u"EditBtn");
    EXPECT_EQ(field(u"Nick"), "On the phone");
}

TEST_F(ProfileCardTest, TheNextRoomsFormKnowsWhatBecameOfASaveWhoseRoomWasLeft)
{
    Seat(2001, "Taken", 1);
    me.profile.set_country("新加坡");
    for (const auto& [typed, shown] : {std::pair(u"Taken", u"Taken"), {u"Free", u"On the phone"}})
    {
        Enter();
        Edit();
        Type(u"Nick", typed);
        server.Delay(Command::EditUserInfo, 1000);
        Click(u"SaveBtn");
        Leave();
        Turn(2000);
        me.profile.set_name("On the phone");
        me.Touch();
        Enter();
        Turn(1000);
        Edit();
        EXPECT_EQ(All<IQVEdit>(u"Nick").at(0)->GetText(), shown);
        card->Close();
        Leave();
    }
}

TEST_F(ProfileCardTest, WhatCouldNotBeSentGoesOutWithNothingElseAndTheFormWaits)
{
    me.profile.set_country("新加坡");
    me.profile.add_photos("kept");
    Enter();
    Turn(1000);
    Edit();
    Type(u"Nick", u"Typed");
    server.Refuse();
    Click(u"SaveBtn");
    Click(u"EditBtn");
    EXPECT_EQ(All<IQVEdit>(u"Nick").at(0)->GetText(), u"Typed");
    Click(u"deletebtn");
    server.Refuse(false);
    Query<IZRUserModify>(ZRUtil::Kernel::GetSelfUser())->Commit();
    Turn();
    EXPECT_EQ(me.profile.name(), "Self");
    EXPECT_THAT(me.profile.photos(), ElementsAre("kept"));
}

TEST_P(ProfileCardLookTest, AHeadAndTenPhotosAreCutUploadedAndKept)
{
    const auto drag = [](GuiDriver& cutter, POINT from, POINT to)
    {
        const auto area = cutter.Find(u"editImage");
        cutter.Move(PixelOf(area, from));
        cutter.Press();
        cutter.Move(PixelOf(area, to));
        cutter.Release();
    };
    const auto isAll = [](const CxImage& picture, uint32_t colour)
    {
        const auto isNear = [&](uint32_t pixel) { return ((pixel ^ colour) & 0x808080) == 0; };
        bool isSo = !picture.IsEmpty();
        for (int32_t y = 0; y < picture.Size().cy; ++y)
            isSo &= std::ranges::all_of(picture.Row(y), isNear);
        return isSo;
    };
    Enter();
    OpenCard(self);
    Cut(hand->Find(u"PeeragesHead"),
        [&](GuiDriver& cutter, IQVWin& editor)
        {
            const auto square =
                ComPtr(static_cast<CContactImageCoolClipRectEx*>(cutter.Find(u"marquee_control").Get()));
            EXPECT_EQ(square->GetSize(), (SIZE{240, 120}));
            EXPECT_EQ(square->GetClipRect(), (RECT{72, 12, 167, 107}));
            drag(cutter, {72, 12}, {102, 60});
            EXPECT_EQ(cutter.GetCursor(), QVCursor::SizeFalling);
            EXPECT_NEAR(square->GetClipRect().Width(), 65, 1);
            drag(cutter, {130, 70}, {238, 118});
            EXPECT_EQ((POINT{square->GetClipRect().right, square->GetClipRect().bottom}), (POINT{240, 120}));
            person.LeavePicture("Profile-editor-head");

            const RECT before = square->GetClipRect();
            nextFile = folder.path + u"/broken.png";
            FS::WriteFile(nextFile, "\x89PNG and no more");
            cutter.Click(u"btnReSelect");
            cutter.Click(u"btnReSelect");
            EXPECT_THAT(TakeBoxes(), ElementsAre("图片打不开，请换一张"));
            EXPECT_EQ(square->GetClipRect(), before);
            cutter.Click(u"btnSavePic");
            EXPECT_TRUE(editor.IsDestroyed());
        });
    // Card and room are gone before the upload has ended.
    Leave();
    AwaitUpload();
    EXPECT_TRUE(
        isAll(Download(ZRUtil::Kernel::MakeHeadImageUrl(WSFromUtf8(me.profile.avatar()), 160)), green));
    Enter();
    const auto isGreenIn = [&](std::u16string_view place)
    {
        AwaitUpload();
        const auto head = Find(place)->FindByName(u"head");
        const SIZE size = head->GetSize();
        return (person.GetPixel(PixelOf(head, {size.cx / 2, size.cy / 2})) & 0x808080) == 0x008000;
    };
    EXPECT_TRUE(isGreenIn(u"ProfileCtrl"));
    serverRoom.Wait(self, 1);
    EXPECT_TRUE(isGreenIn(u"WaitingListItem"));
    serverRoom.Sit(self, 5);
    EXPECT_TRUE(isGreenIn(u"maleVipRow"));
    Leave();
    Enter();

    OpenCard(self);
    for (int photo = 0; photo < 10; ++photo)
    {
        Cut(All(u"image").back(),
            [&](GuiDriver& cutter, IQVWin&)
            {
                drag(cutter, {120, 60}, {1, 60});
                if (photo == 0)
                    person.LeavePicture("Profile-editor-photo");
            });
        if (photo % 3 == 0)
            AwaitUpload();
    }
    ASSERT_EQ(me.profile.photos_size(), 10);
    EXPECT_TRUE(isAll(Download(ZRUtil::Kernel::MakeUserPicUrl(WSFromUtf8(me.profile.photos(9)), 320)), red));
    EXPECT_THAT(FS::ListFiles(u"UserSysWinTemp:\\ZRPictrue\\*"), IsEmpty());
    hand->Click(All(u"image").back());
    EXPECT_THAT(TakeBoxes(), ElementsAre("最多可以上传10张照片"));

    Click(u"EditBtn");
    std::vector<std::string> left(me.profile.photos().begin(), me.profile.photos().end());
    left.erase(left.begin() + 1);
    me.AddPhoto("newer than the wall");
    left.insert(left.begin(), "newer than the wall");
    LeavePicture("Profile-edit-photos");
    const auto deletion = All(u"deletebtn").at(1);
    QVListener listener;
    listener.On(deletion, QVEvent::Click, [] { Turn(); });
    hand->DoubleClick(deletion);
    EXPECT_THAT(me.profile.photos(), testing::ElementsAreArray(left)) << "not the next one, too";
}

TEST_F(ProfileCardTest, AHandThatClicksOnDeletesOnlyThePhotoThatItMeant)
{
    for (const char* key : {"g", "f", "e", "d", "c", "b", "a"})
        me.AddPhoto(key);
    Enter();
    Edit();
    Click(u"PageNext");
    server.Delay(Command::EditUserInfo, 1000);
    const POINT place = PixelOf(All(u"deletebtn").at(1), {8, 8});
    for (int press = 0; press < 5; ++press, Turn(600))
    {
        hand->Move(place);
        hand->Press();
        hand->Release();
    }
    EXPECT_THAT(me.profile.photos(), ElementsAre("a", "b", "c", "d", "e", "g"));
    log.Clear();
    Click(u"image", 1);
    EXPECT_THAT(log.Take("HostPhotoViewer"), ElementsAre(EndsWith("g/340")));

    Click(u"CancelBtn");
    EXPECT_EQ(All(u"ImageWallCell").size(), 5u) << "the wall has closed up";
}

TEST_F(ProfileCardTest, APictureOfAnyShapeIsCutToASquareThatIsNeverEnlarged)
{
    const struct
    {
        SIZE picture, shown;
        int32_t headSide, photoSide;
    } cases[] = {{{1, 1}, {1, 1}, 1, 1},
                 {{10'000, 1}, {240, 1}, 1, 1},
                 {{1, 10'000}, {1, 240}, 1, 1},
                 {{100, 60}, {100, 60}, 35, 35},
                 {{480, 200}, {240, 100}, 150, 150},
                 {{960, 960}, {240, 240}, 160, 340}};
    Enter();
    OpenCard(self);
    for (const auto& each : cases)
        for (const auto& [kind, side] :
             {std::pair(ZRPictureKind::Head, each.headSide), {ZRPictureKind::Photo, each.photoSide}})
        {
            SCOPED_TRACE(testing::Message() << each.picture.cx << " × " << each.picture.cy);
            nextFile = folder.path + u"/shape.png";
            CxImage(each.picture.cx, each.picture.cy).Save(nextFile, CxImage::Format::Png);
            const WhileModal inside(
                [&](IQVWin& editor)
                {
                    EXPECT_EQ(editor.FindByName(u"editImage")->GetSize(), each.shown);
                    GuiDriver(&editor).Click(u"btnSavePic");
                });
            const std::u16string file = ZRProfileImageEditorWnd::PickAndCut(card, kind);
            EXPECT_THAT(FS::ReadFile(file).value_or(""), testing::StartsWith("\xFF\xD8"));
            EXPECT_EQ(CxImage::Load(file).Size(), (SIZE{side, side}));
        }
    EXPECT_THAT(TakeBoxes(), IsEmpty());

    nextFile = folder.path + u"/broken.png";
    FS::WriteFile(nextFile, "no picture");
    const WhileModal inside(
        [&](IQVWin& editor)
        {
            const auto save = editor.FindByName(u"btnSavePic");
            EXPECT_FALSE(save->IsEnabled());
            nextFile = photoFile;
            GuiDriver(&editor).Click(u"btnReSelect");
            EXPECT_TRUE(save->IsEnabled());
            GuiDriver(&editor).Key(QVKey::Return);
        });
    EXPECT_NE(ZRProfileImageEditorWnd::PickAndCut(card, ZRPictureKind::Head), u"");
    EXPECT_EQ(TakeBoxes().size(), 1u);
}

TEST(ClipSquare, StaysASquareInsideItsArea)
{
    using namespace ClipSquare;
    const RECT square{100, 50, 160, 110};
    const struct
    {
        POINT from, to;
        std::optional<RECT> result;
    } drags[] = {{{160, 110}, {190, 0}, RECT{100, 50, 190, 140}},
                 {{160, 110}, {201, 140}, {}},
                 {{160, 110}, {140, 90}, {}},
                 {{160, 110}, {55, 0}, RECT{55, 5, 100, 50}},
                 {{160, 50}, {170, 0}, RECT{100, 40, 170, 110}},
                 {{100, 110}, {90, 0}, RECT{90, 50, 160, 120}},
                 {{110, 50}, {0, 30}, RECT{90, 30, 170, 110}},
                 {{130, 110}, {0, 100}, RECT{105, 50, 155, 100}},
                 {{100, 60}, {80, 0}, RECT{80, 40, 160, 120}},
                 {{161, 81}, {170, 0}, RECT{100, 45, 170, 115}}};
    for (const auto& [from, to, result] : drags)
    {
        const Handle* const handle = HandleAt(from, square);
        ASSERT_TRUE(handle) << from.x << "," << from.y;
        EXPECT_EQ(Resize(square, *handle, AnchorOf(*handle, square), to, {200, 200}, {40, 40}), result)
            << from.x << "," << from.y << " to " << to.x << "," << to.y;
    }
    EXPECT_FALSE(HandleAt({110, 51}, square) || HandleAt({162, 80}, square));
    EXPECT_EQ(Move(square, {-120, 500}, {200, 200}), (RECT{0, 140, 60, 200}));
}

TEST_F(ProfileCardTest, AWordOfTheServerIsSavedAsItCame)
{
    me.profile.set_country("新加坡");
    mavu::love::GetUserTagsRsp words;
    words.add_user_tags("美食家");
    words.add_trends("幽默 ");
    server.Hold(Command::GetUserTags);
    Enter();
    Turn(1000);
    Edit();
    ASSERT_TRUE(server.Reply(Command::GetUserTags, words));
    Turn();
    List(u"trend")->SetText(u"幽默 ");
    Click(u"SaveBtn");
    Turn();
    EXPECT_EQ(me.profile.trend(), "幽默 ") << "the list would not find it again";
}

TEST_F(ProfileCardTest, OnABadLineNoSaveLosesOrInventsAnythingAndEachFailureIsToldOnce)
{
    NoisyServer line{roomServer};
    server.behind = &line;
    line.only = {Command::GetUserTags, Command::GetUserInfo, Command::EditUserInfo};
    me.profile.set_country("新加坡");
    me.profile.set_dosomething("爬山");
    me.profile.add_photos("kept");
    Seat(2001, "Taken", 1);
    Enter();
    Turn(1000);
    std::mt19937 dice;
    size_t failures = 0;
    for (int round = 0; round < 40; ++round)
    {
        SCOPED_TRACE(round);
        line.noise = NoisyServer::Lost | NoisyServer::Late | NoisyServer::Swapped | NoisyServer::Unreadable;
        const std::string before = me.profile.name();
        const std::string nick = round % 4 ? "Round " + std::to_string(round) : "Taken";
        std::vector<uint32_t> codes;
        EventSink<IZRUserModifyEvt> results;
        results->OnCommit = [&](uint64_t, uint32_t code) { codes.push_back(code); };
        results.SetEvtSrc(ZRUtil::Kernel::GetSelfUser());
        Edit();
        Type(u"Nick", WSFromUtf8(nick));
        hand->Click(u"SaveBtn");

        // The card is closed at a random moment. Its tips are counted until then.
        const size_t told = WatchTips(dice() % 3 * (dice() % 12'000));
        card->Close();
        line.noise = NoisyServer::None;
        Turn(2 * NoisyServer::longestDelay);
        EXPECT_EQ(codes.size(), 1u);
        const bool hasFailed = codes != std::vector<uint32_t>{0};
        EXPECT_EQ(told + TakeBoxes().size(), hasFailed ? 1u : 0u);
        failures += hasFailed;
        EXPECT_EQ(me.profile.name(), nick == "Taken" ? before : nick);
        OpenCard(self);
        EXPECT_EQ(Texts(u"Nick"), me.profile.name());
        card->Close();
        EXPECT_EQ(me.profile.dosomething() + me.profile.country() + me.profile.photos(0), "爬山新加坡kept");
    }
    EXPECT_GT(failures, 10u) << "more than the taken nicks";
    Leave();
    server.Close();
    server.behind = &roomServer;
}

TEST_F(ProfileCardTest, OnABadLineLateUploadsAreStoredOrToldAndOnlyTheClickedPhotosGo)
{
    HttpReceiver web;
    KZSetString(u"URL_UploadPic", u"platform", web.Url("/upload"));
    NoisyServer line{roomServer};
    server.behind = &line;
    line.only = {Command::GetUserInfo, Command::EditUserInfo};
    constexpr uint32_t noise = NoisyServer::Lost | NoisyServer::Late | NoisyServer::Swapped;
    Enter();
    size_t failedCommits = 0;
    EventSink<IZRUserModifyEvt> results;
    results->OnCommit = [&](uint64_t, uint32_t code) { failedCommits += code != 0; };
    results.SetEvtSrc(ZRUtil::Kernel::GetSelfUser());
    const auto calmDown = [&]
    {
        card->Close();
        line.noise = NoisyServer::None;
        Turn(2 * NoisyServer::longestDelay);
    };

    // The second head is cut while the first is still being uploaded. In every third round, the answers break
    // off.
    for (int round = 0; round < 12; ++round)
    {
        SCOPED_TRACE(round);
        const bool isLost = round % 3 == 2;
        const std::string before = me.profile.avatar();
        const std::string first = "first" + std::to_string(round), second = "second" + std::to_string(round);
        const size_t asked = web.Requests().size(), failedBefore = failedCommits;
        const auto answerWith = [&](const std::string& key)
        {
            web.Answer("/upload", {.body = R"({"errCode":0,"data":{"fileId":")" + key + R"("}})",
                                   .bytesSent = isLost ? 20 : std::string::npos});
        };
        OpenCard(self);
        line.noise = noise;
        web.Hold(true);
        answerWith(first);
        Cut(hand->Find(u"PeeragesHead"));
        ASSERT_TRUE(TurnUntil(loop, [&] { return web.Requests().size() > asked; }));
        answerWith(second);
        Cut(hand->Find(u"PeeragesHead"));
        EXPECT_EQ(WatchTips(2000), 0u);
        EXPECT_EQ(web.Requests().size(), asked + 1) << "one at a time, so that none overtakes another";
        card->Close();
        web.Hold(false);
        AwaitUpload();
        calmDown();
        EXPECT_EQ(me.profile.avatar(), isLost ? before : second);
        EXPECT_EQ(TakeBoxes().size(), isLost ? 2 : failedCommits - failedBefore);
        OpenCard(self);
        EXPECT_EQ(Utf8FromWS(ZRUtil::Kernel::GetSelfUser()->GetHeadUrl()), me.profile.avatar());
        card->Close();
    }
    EXPECT_GT(failedCommits, 0u);

    for (int round = 0; round < 12; ++round)
    {
        SCOPED_TRACE(round);
        me.profile.clear_photos();
        for (const char* key : {"d", "c", "b", "a"})
            me.AddPhoto(key);
        Edit();
        line.noise = noise;
        server.Delay(Command::EditUserInfo, 100);
        for (const size_t index : {2, 0, 0})
            hand->Click(All(u"deletebtn").at(index));
        Turn(uint32_t(round) * 1000);
        calmDown();
        EXPECT_THAT(me.profile.photos(), ElementsAre("b", "d"));
        OpenCard(self);
        EXPECT_THAT(ZRUtil::Kernel::GetSelfUser()->GetPhotoList(), ElementsAre(u"b", u"d"));
        card->Close();
    }
    Leave();
    server.Close();
    server.behind = &roomServer;
}

TEST_F(ProfileCardTest, AnUploadOrALikeThatFailsIsToldAndChangesNothing)
{
    Server::User& eve = Seat(2001, "Eve", 1);
    me.profile.set_avatar("man");
    Enter();
    OpenCard(self);
    server.Hold(Command::EditUserInfo);
    Cut(hand->Find(u"PeeragesHead"));
    AwaitUpload();
    server.Reply(Command::EditUserInfo, "", 30001);
    Turn(200);
    EXPECT_EQ(Texts(u"EditTips"), "保存失败，请稍后再试");
    EXPECT_EQ(ZRUtil::Kernel::GetSelfUser()->GetHeadUrl(), u"man");

    // The user has filled the album with another client.
    for (int photo = 0; photo < 10; ++photo)
        me.profile.add_photos(std::to_string(photo));
    Turn(3000);
    Cut(All(u"image").back());
    AwaitUpload();
    EXPECT_EQ(Texts(u"EditTips"), "保存失败，请稍后再试");
    EXPECT_EQ(me.profile.photos_size(), 10);
    me.profile.clear_photos();

    KZSetString(u"URL_UploadPic", u"platform", u"http://127.0.0.1:1/");
    Cut(All(u"image").back());
    card->Close();
    AwaitUpload();
    EXPECT_THAT(TakeBoxes(), ElementsAre("保存失败，请稍后再试"));

    auto& wallets = roomServer.Get<Server::WalletFeature>();
    wallets.Credit(me, 100);
    OpenCard(2001);
    server.Delay(Command::AddUserAdore, 60'000);
    boxAnswers = {{MessageBoxResult::FirstButton, true}};
    Click(u"SuperLoveBtn");
    Turn(host.settings.channelTimeOut + 500);
    server.Delay(Command::AddUserAdore, 0);
    EXPECT_EQ(hand->Find(u"SuperLoveBtn")->GetStyle(), u"ZR_redmlike_Button_disabled") << "it was given";
    server.Refuse();
    Click(u"LoveBtn");
    server.Refuse(false);
    EXPECT_TRUE(hand->Find(u"LoveBtn")->IsEnabled());
    EXPECT_THAT(TakeBoxes(), ElementsAre(testing::_, "送喜欢失败，联接网络失败，请稍后再试。",
                                         "送喜欢失败，请稍后再试。"));
    EXPECT_EQ(wallets.Of(me).balance, 90u);
    EXPECT_EQ(adores.ValueOf(me, eve), 1u);
}

TEST_F(ProfileCardTest, WhatASuperLikeCostIsSeenThoughItsCardWasClosed)
{
    Seat(2001, "Eve", 1);
    roomServer.Get<Server::WalletFeature>().Credit(me, 100);
    Enter();
    OpenCard(2001);
    server.Delay(Command::AddUserAdore, 1000);
    boxAnswers = {{MessageBoxResult::FirstButton, true}};
    Click(u"SuperLoveBtn");
    TakeBoxes();
    card->Close();
    card = nullptr;
    hand.reset();
    Turn(2000);
    EXPECT_EQ(TextOf(u"financeText"), "90");
}

TEST_F(ProfileCardTest, ABalanceThatIsTooLowLeadsOnToThePayWindowIfTheUserAgrees)
{
    Seat(2001, "Eve", 1);
    Enter();
    OpenCard(2001);
    const auto superLike = [&](int32_t answer)
    {
        boxAnswers = {{MessageBoxResult::FirstButton}, {answer}};
        Turn(500);
        Click(u"SuperLoveBtn");
        EXPECT_THAT(TakeBoxes(), ElementsAre(testing::_, testing::HasSubstr("余额已经不足")));
    };
    superLike(MessageBoxResult::CloseButton);
    EXPECT_FALSE(FindWindow(u"PayWindow"));
    superLike(MessageBoxResult::FirstButton);
    EXPECT_TRUE(FindWindow(u"PayWindow"));
}

TEST_F(ProfileCardTest, ASuperLikeIsSeenToBePaidWhenItsCardHasClosed)
{
    Seat(2001, "Eve", 1);
    roomServer.Get<Server::WalletFeature>().Of(me).balance = 100;
    Enter();
    OpenCard(2001);
    server.Delay(Command::AddUserAdore, 500);
    boxAnswers = {{MessageBoxResult::FirstButton}};
    Click(u"SuperLoveBtn");
    card->Close();
    Turn(500);
    Turn();
    EXPECT_EQ(TextOf(u"financeText"), "90");
}

TEST_F(ProfileCardTest, CardsComeAndGoAndTheRoomIsLeftUnderEveryWindow)
{
    Server::User& eve = Seat(2001, "Eve", 1);
    roomServer.Get<Server::PeerageFeature>().SetSpent(eve, 100'000);
    adores.SetValue(me, eve, 1);
    bool leavesRoom = false;
    const auto end = [&] { leavesRoom ? Leave() : void(card->Close()); };
    const auto endUnder = [&](IQVWin& popup)
    {
        end();
        EXPECT_TRUE(popup.IsDestroyed());
    };
    const auto endAfter = [&](std::u16string_view button)
    {
        const WhileModal inside(endUnder);
        Click(button);
    };
    const auto endWhileFading = [&]
    {
        const WhileModal inside([&](IQVWin& bubble) { Turn(600), endUnder(bubble); });
        ZRProfileUtils::ShowVipSeatAdoreMsgBox(card, u"sent", 100);
    };
    const std::function<void()> endings[] = {
        [&] { OpenCard(2001), endAfter(u"noneInfoBtn"); },
        [&] { OpenCard(2001), endAfter(u"LoveBtn"); },
        [&] { OpenCard(2001), endAfter(u"SuperLoveBtn"); },
        [&] { OpenCard(2001), endWhileFading(); },
        [&] { OpenCard(2001), hand->Move(hand->Find(u"PeeragesIcon")), Turn(500), end(); },
        [&] { OpenCard(self), hand->Click(u"AdoreOtherTabButton"), end(); },
        [&] {
            OpenCard(self),
                Cut(hand->Find(u"PeeragesHead"), [&](GuiDriver&, IQVWin& editor) { endUnder(editor); });
        }};
    host.messageBoxes->answer = nullptr;
    // The bytes in use, and the numbers of widgets and of objects from the class map. Each card has some.
    const auto settle = [&]
    {
        hand.reset();
        card = nullptr;
        Turn(1000);
        AwaitDownloads();
        loop.RunPending();
        log.Clear();
        return std::pair(HeapInUse(), std::pair(GuiDriver::CountWidgets(), moduleLockCount.load()));
    };
    // Every tenth round leaves the room. The others only close the card.
    const auto endRounds = [&](size_t rounds)
    {
        for (size_t round = 0; round < rounds; ++round)
        {
            if (round % 10 == 0)
                Enter();
            leavesRoom = round % 10 == 9;
            endings[round % std::size(endings)]();
            Turn(leavesRoom ? 500 : 20);
        }
        return settle();
    };
    const auto left = endRounds(10).second;
    EXPECT_EQ(endRounds(200).second, left);
    EXPECT_EQ(roomServer.Get<Server::WalletFeature>().Of(me).spent, 0u);

    Enter();
    const auto openCards = [&](int count)
    {
        for (int round = 0; round < count; ++round)
        {
            ZRAppUtil::ShowProfileCard(center->GetPlugin(ZRPluginKey::Profile), round % 2 ? self : 2001);
            Turn(round % 3 * 20);
            Cards().at(0)->Close();
            loop.RunPending();
        }
        return settle();
    };
    const auto before = openCards(100);
    const auto after = openCards(1000);
    EXPECT_LT(after.first, before.first + 200'000);
    EXPECT_EQ(after.second, before.second);
}

TEST_F(ProfileCardTest, TheOwnCardOpensWhereThereIsSomethingToSeeAndKeepsWhatIsTyped)
{
    Server::User& eve = Seat(2001, "Eve", 1);
    Enter();
    const auto profiles = Query<IZRProfilePlugin>(center->GetPlugin(ZRPluginKey::Profile));
    const auto opensOn = [&](std::u16string_view page)
    {
        ZRUtil::Kernel::GetSelfUser()->ForceUpdate(ZRUserLevel::Full);
        Turn(200);
        OpenCard(self);
        const bool isThere = Shows(page);
        Click(u"CloseBtn");
        return isThere;
    };
    EXPECT_TRUE(opensOn(u"ProfileDetailView"));
    adores.Like(eve, me, false);
    EXPECT_TRUE(opensOn(u"AdoreMe"));
    adores.Like(me, eve, false);
    EXPECT_TRUE(opensOn(u"AdoreOther"));

    profiles->ShowProfileCard(self, true);
    TakeCard();
    EXPECT_FALSE(Shows(u"AdoreOther") || Shows(u"SelfProfileTabCtrl"));
    Type(u"Nick", u"Half a na");
    OpenCard(self);
    ASSERT_TRUE(Shows(u"SaveBtn"));
    EXPECT_EQ(All<IQVEdit>(u"Nick").at(0)->GetText(), u"Half a na");
    Click(u"CancelBtn");
    EXPECT_TRUE(Shows(u"ProfileDetailView") && Shows(u"SelfProfileTabCtrl"));
    EXPECT_EQ(Texts(u"Nick") + me.profile.name(), "SelfSelf");

    profiles->ShowProfileCard(2001, true);
    TakeCard();
    EXPECT_EQ(Cards().size(), 2u);
    EXPECT_FALSE(Shows(u"SaveBtn") || Shows(u"ProfileDetailEdit")) << "another's card";
}

TEST_F(ProfileCardTest, TheHostsSeatFollowsWithTheCardAndWhatIsDoneIsReported)
{
    Server::User& lady = Seat(hostUid, "Lady", 0);
    lady.profile.add_photos("w1-1");
    roomServer.Get<Server::LiveAppFeature>().Move(lady);
    Enter();
    Turn(15'000);
    log.Clear();
    OpenCard(hostUid);
    Click(u"PeeragesWatchBtn");
    EXPECT_EQ(TextOf(u"SubscribeBtn"), "已关注");
    person.Click(u"SubscribeBtn");
    Turn();
    EXPECT_EQ(Texts(u"PeeragesWatchBtn"), "关注");
    Click(u"LiveOnFlickBtn");
    Click(u"image");
    Edit();
    Click(u"CancelBtn");
    EXPECT_THAT(log.Take("HostReports"),
                ElementsAre("pv user_info 10888 1 4 ", "entrance_click lirio_migrate 0 4 0 ",
                            testing::ContainsRegex("user_migrate.*anchorNick=Lady"),
                            "click see_photo 10888 1 4 ", "pv user_info 10888 1 1 ",
                            "personal_home_view lirio_migrate 0 0 0 ", "pv user_edit 10888 1 0 ",
                            "click edit 10888 1 0 ", "click edit_cancel 10888 1 0 "));
}

TEST_F(ProfileCardTest, PeersEnterAndRiseWithAMovie)
{
    std::vector<std::string> movies;
    ExtensionPtr<IFullScreenAnimationEventExt> screen;
    screen->OnShow = [&](std::u16string_view url, ZRFullScreenAnimationType type)
    { movies.push_back(std::to_string(int(type)) + Utf8FromWS(url.substr(url.find(u"peerages")))); };
    auto& peerages = roomServer.Get<Server::PeerageFeature>();
    auto& wallets = roomServer.Get<Server::WalletFeature>();
    peerages.SetSpent(me, 199'990);
    Enter();
    Turn(200);
    const auto panel = Find(u"ProfileCtrl");
    EXPECT_TRUE(IsSeen(panel->FindByName(u"peerages")));
    EXPECT_EQ(panel->FindByName(u"name")->GetSize().cx, 86);
    Server::User& king = roomServer.AddUser(2001, "A&B", GENDER_MALE);
    Server::User& lapsed = roomServer.AddUser(2002, "Lapsed", GENDER_MALE);
    peerages.SetSpent(king, 2'000'000);
    peerages.SetSpent(lapsed, 2'000'000, true);
    roomServer.Enter(king, serverRoom);
    roomServer.Enter(lapsed, serverRoom);
    wallets.Credit(me, 100);
    for (int like = 0; like < 3; ++like)
        EXPECT_TRUE(wallets.Spend(me, 9));
    Turn();
    for (const auto& [kind, text] : {std::pair(1, R"({"nick_name":"N","level":8})"),
                                     {1, R"({"level":1})"},
                                     {2, R"({"nick_name":"N","level":1})"},
                                     {1, "[1]"},
                                     {1, "{"},
                                     {3, R"({"nick_name":"N","level":1})"}})
    {
        AnimationPush push;
        push.set_type(uint32_t(kind));
        push.set_content(text);
        server.Push(Push::Animation, push);
    }
    Turn(200);
    EXPECT_THAT(movies, ElementsAre("2peerages\\7.swf?username=A%26B",
                                    "3peerages\\up_to_2.swf?nickname=Self&roomname=Room"));
    person.Move(panel->FindByName(u"peerages"));
    Turn(500);
    EXPECT_EQ(TextOf(u"peeragesName"), "男爵勋章");
    LeavePicture("Profile-own-peerage");

    person.Click(u"infoBtn");
    Turn();
    ASSERT_EQ(person.GetOwned().size(), 1u);
    PageDriver page(person.GetOwned()[0]);
    EXPECT_EQ(page.GetText(".row:last-child"), "国王\n2,000,000");
}
