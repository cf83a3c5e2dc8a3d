// The movies in the room: those of the program, those of the server, and what starts them.
#include "Platform/Core/Format.h"
#include "Platform/Gui/IQVFlash.h"
#include "Server/Features/Movie/MovieFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/LogRecords.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"

#include <set>

using namespace testing;
using Type = ZRFullScreenAnimationType;
using Util::Convert::WSFromUtf8;

namespace
{
constexpr char16_t him[] = u"Friedrich%20Featherstone";
constexpr char16_t her[] = u"Maximiliane%20Wolkenstein-Rodenegg";

class MoviesTest : public ScaledFeatureTest
{
protected:
    static void Show(const std::u16string& url, Type type)
    {
        Util::Core::FireExtensions(&IFullScreenAnimationEventExt::OnShow, url, type);
    }

    // Samples of the pixels at a place in the window.
    std::vector<uint32_t> Look(const RECT& place)
    {
        std::vector<uint32_t> pixels;
        const int32_t step = std::max(2, place.Width() / 20);
        for (int32_t y = place.top; y < place.bottom; y += step)
            for (int32_t x = place.left; x < place.right; x += step)
                pixels.push_back(person.GetPixel({x * GetParam() / 100, y * GetParam() / 100}));
        return pixels;
    }
    bool Moves(const RECT& place)
    {
        const auto before = Look(place);
        Turn(300);
        return Look(place) != before;
    }
    ComPtr<IQVElement> SeatOf(uint64_t uid)
    {
        const int32_t guest = serverRoom.SeatOf(uid)->seat_no() - 1;
        return Find(guest < 0 ? u"HostSeat" : Format(u"seat_%d_%d", guest < 4 ? 2 : 1, guest % 4));
    }

    LogRecords log;
};
} // namespace

INSTANTIATE_TEST_SUITE_P(At, MoviesTest, bothDensities);

TEST_P(MoviesTest, ThoseOfTheWindowPlayInTheirPlaceAndEnd)
{
    FillRoom();
    Enter();
    std::u16string head;
    CachedHttpDownload download([&](const std::u16string& file) { head = FS::ConvertToPureFile(file); });
    download.Download(ZRUtil::Kernel::MakeHeadImageUrl(u"man", 120));
    AwaitDownloads();
    const RECT middle{540, 260, 740, 460};
    const RECT topLeft{260, 110, 720, 180};
    const std::u16string misc = FS::ConvertToPureFile(u"platformmisc:") + u"\\animation\\";
    const std::u16string gift = Format(u"sName=%s&rName=%s&count=1314", him, her);
    const auto served = [&](const char* path) { return WSFromUtf8(roomServer.web.Url(path)) + gift; };
    struct Case
    {
        std::string name;
        std::u16string url;
        Type type;
        RECT place;
    };
    std::vector<Case> cases = {
        {"couple",
         Format(u"%sdating\\hand_effect_for_fresh.swf?man_avatar=%s&woman_avatar=&man_name=%s&woman_name=%s",
                misc, head, him, her),
         Type::Hand, middle},
        {"gift", served("/movies/Gift?gift=gongzai&"), Type::Gift, middle},
        {"shower", served("/movies/Shower?gift=taohua&"), Type::Gift, middle},
        {"parade", served("/movies/Parade?gift=qiche&"), Type::Gift, middle},
        {"fireworks", served("/movies/Fireworks?"), Type::Gift, middle},
        {"plain-gift", misc + u"Gift.xml?" + gift, Type::Gift, middle}};
    for (uint32_t level = 1; level <= 7; ++level)
    {
        cases.push_back({"entrance-" + std::to_string(level),
                         Format(u"%speerages\\%u.swf?username=%s", misc, level, level % 2 ? him : her),
                         Type::PeeragesEntrance, topLeft});
        cases.push_back(
            {"upgrade-" + std::to_string(level),
             Format(u"%speerages\\up_to_%u.swf?nickname=%s&roomname=周末相亲会", misc, level, her),
             Type::PeeragesUpgrade, middle});
    }

    const std::u16string frames[] = {u"GiftAnmFrame", u"HandAnmFrame", u"PeeragesEntranceAnmFrame",
                                     u"PeeragesUpgradeAnmFrame"};
    for (const auto& [name, url, type, place] : cases)
    {
        SCOPED_TRACE(name);
        Show(url, type);
        AwaitDownloads();
        Turn(2200);
        LeavePicture("Movies-" + name);
        EXPECT_TRUE(Moves(place));
        Turn(2500);
        EXPECT_TRUE(Find(frames[size_t(type)])->IsHidden()) << "long before its time-out";
        EXPECT_THAT(log.Take("QVFlash"), IsEmpty());
    }
}

TEST_P(MoviesTest, WingsBeatAndEveryHighHatMoves)
{
    FillRoom();
    for (uint64_t uid = hostUid; uid <= hostUid + 8; uid += uid % 4 == 1 ? 3 : 1)
        Server::MovieFeature::GiveWings(*roomServer.FindUser(uid));
    Enter();
    Turn(3000);
    AwaitDownloads();
    for (const uint64_t uid : {hostUid, hostUid + 1, hostUid + 2})
    {
        const RECT head = SeatOf(uid)->FindByName(u"head")->GetRectInWindow();
        EXPECT_EQ(Moves({head.right, head.top, head.right + 20, head.bottom}), uid != hostUid + 2) << uid;
    }

    // The guests of a row wear different hats. Only hat 309 does not move; its wearers have no wings.
    const std::array<uint32_t, 4> rounds[] = {
        {401, 404, 407, 410}, {501, 601, 701, 801}, {901, 309, 1001, 1101}};
    for (const auto& levels : rounds)
    {
        for (uint64_t guest = 0; guest < 8; ++guest)
            serverRoom.SetLevel(hostUid + 1 + guest, levels[guest % 4]);
        Turn(400);
        LeavePicture("Movies-new-level");
        EXPECT_TRUE(Moves(SeatOf(hostUid + 3)->FindByName(u"head")->GetRectInWindow()));
        Turn(900);
        LeavePicture("Movies-hats-" + std::to_string(levels[0]));
        for (uint64_t guest = 0; guest < 8; ++guest)
        {
            RECT hat = SeatOf(hostUid + 1 + guest)->FindByName(u"hat")->GetRectInWindow();
            hat = {hat.left + 12, hat.top, hat.right - 12, hat.bottom};
            EXPECT_EQ(Moves(hat), levels[guest % 4] >= 400) << levels[guest % 4];
        }
    }
    EXPECT_THAT(log.Take("QVFlash"), IsEmpty());
}

TEST_P(MoviesTest, AClickGoesThroughToTheSeatBelow)
{
    FillRoom();
    Server::MovieFeature::GiveWings(*roomServer.FindUser(hostUid + 2));
    serverRoom.SetLevel(hostUid + 2, 501);
    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 5);
    serverRoom.SetStage(mavu::love::STAGE_SELECT);
    Enter();
    AwaitDownloads();
    Show(u"platformmisc:animation/dating/hand_effect_for_fresh.swf", Type::Hand);
    Turn(2000);
    person.Click(SeatOf(hostUid + 2)->FindByName(u"chooseLover"));
    Turn();
    EXPECT_TRUE(IsSeen(Find(u"HandAnmFrame")));
    EXPECT_EQ(serverRoom.SeatOf(self)->love_uid(), hostUid + 2);
}

TEST_P(MoviesTest, TheCrowdBringsWingsAHatAndCouplesMoviesByItself)
{
    const Server::Crowd crowd(roomServer, serverRoom, {.seed = 888});
    Enter();
    for (int second = 0; second < 10; ++second)
    {
        AwaitDownloads();
        Turn(1000);
    }
    LeavePicture("Movies-crowd");
    const auto guests = crowd.Guests();
    const auto level = [this](const Server::User* guest)
    { return serverRoom.SeatOf(guest->Uid())->dating_level_new(); };
    const Server::User* const darling = std::ranges::max(guests, {}, level);
    EXPECT_GE(level(darling), 400u);
    for (const uint64_t uid : {darling->Uid(), serverRoom.Host()})
        EXPECT_TRUE(IsSeen(SeatOf(uid)->FindByName(u"WingFrame")));
    EXPECT_THAT(log.Take("QVFlash"), IsEmpty());

    Leave();
    std::set<uint64_t> bySwfId[3];
    for (int look = 0; look < 100; ++look, Turn(30'000))
        for (const auto& seat : serverRoom.Dating().vip_users())
            bySwfId[seat.swf_id()].insert(seat.uid());
    EXPECT_THAT(bySwfId[2].size(), AllOf(Gt(0u), Lt(bySwfId[1].size() / 2)));
    EXPECT_FALSE(bySwfId[2].contains(0)) << "it goes with its guest";
}
