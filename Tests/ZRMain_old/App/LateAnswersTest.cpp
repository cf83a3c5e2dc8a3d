#include "Server/Features/Contest/ContestFeature.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/LiveApp/LiveAppFeature.h"
#include "Server/Features/Movie/MovieFeature.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Server/Features/TruthActGame/TruthActGameFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomNotice.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"
#include "ZRMain_old/App/Include/IZRCharmWealthRankingMgr.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRHostAction.h"

using namespace mavu::love;
using Util::Convert::Utf8FromWS;

namespace
{
template <class Service>
ComPtr<Service> Get()
{
    return Util::Core::GetService<Service>();
}

using LateAnswersTest = FeatureTest;
} // namespace

TEST_F(LateAnswersTest, TheServerTakesTheTimeThatIsSet)
{
    const auto gifts = Get<IZRGift>();
    Enter();
    roomServer.settings.answerTime = 200;
    roomServer.Get<Server::WalletFeature>().Of(me).balance = 7;
    gifts->RequestBalance();
    Turn(199);
    EXPECT_NE(gifts->GetBalance(), 7u);
    Turn(1);
    EXPECT_EQ(gifts->GetBalance(), 7u);
}

// The server answers at once, and the line holds the answer until something newer has come.
TEST_F(LateAnswersTest, AnAnswerThatWasOvertakenChangesNothing)
{
    auto& wallets = roomServer.Get<Server::WalletFeature>();
    auto& notices = roomServer.Get<Server::NoticeFeature>();
    auto& rules = roomServer.Get<Server::TruthActGameFeature>();
    const auto gifts = Get<IZRGift>();
    const auto game = Get<IZRTruthActGameMgr>();
    const auto rooms = Get<IZRRoomMgr>();
    const auto users = Get<IZRUserMgr>();
    const auto rankings = Get<IZRCharmWealthRankingMgr>();
    const auto pack = Get<IZRFirstChargeMgr>();

    FillRoom();
    wallets.Of(me).balance = 1000;
    wallets.Of(me).hasFirstChargeRight = true;
    EnterAsHost();
    serverRoom.SetRole(me, USER_TYPE_OWNER);
    serverRoom.SetStage(STAGE_INTRO);
    room->GetVisitorMgr()->RefetchCurPage();
    const auto notice = room->GetRoomNotice();
    const auto visitors = room->GetVisitorMgr();
    const auto own = ZRUtil::Kernel::GetSelfUser();
    Server::User& guest = *roomServer.FindUser(2001);
    uint32_t candies = 0;
    EventSink<IZRGiftEvt> giftEvents;
    giftEvents->OnGetGiftList = [&](const std::vector<ZRGiftInfo>& list, uint32_t)
    { candies = std::ranges::find(list, Server::Shop::candy, &ZRGiftInfo::giftId)->stock; };
    giftEvents.SetEvtSrc(gifts);

    const auto publish = [&]
    { notices.Publish(serverRoom, 2001, "Another's " + std::to_string(Clock::Now64())); };
    const auto content = [&] { return Utf8FromWS(notice->GetContent()); };
    const auto isFavourite = [&] { return std::to_string(rooms->IsFavorRoom(room->GetId())); };
    const auto balance = [&] { return std::to_string(gifts->GetBalance()); };
    const auto earn = [&]
    {
        wallets.Of(me).balance += 5;
        gifts->RequestBalance();
    };
    const auto leader = Make<ZRHostAction>(room->GetId());
    const auto moveGuest = [&]
    { serverRoom.IsGuest(2008) ? serverRoom.StandUp(2008) : void(serverRoom.Sit(2008, 8)); };
    const auto seats = [&]
    {
        std::string people = std::to_string(uint32_t(room->GetDatingList()->GetDatingStageNo()));
        for (const auto& seat : room->GetDatingList()->GetAllSeats())
            people += " " + std::to_string(seat->GetUser() ? seat->GetUser()->GetUid() : 0);
        return people;
    };
    const auto rename = [&](std::u16string_view nick)
    {
        const auto edit = Query<IZRUserModify>(own);
        edit->EditNick(nick);
        edit->Commit();
    };
    const auto onSale = [&] { return std::to_string(game->GetNowUid()); };
    const auto price = [&] { return std::to_string(game->GetNowUserInfo().price); };
    const auto outbid = [&]
    {
        const Server::User& rival = *roomServer.FindUser(4001);
        wallets.Provide(rival, 100);
        EXPECT_EQ(rules.Bid(serverRoom, rival, 2001, 100), 0u);
    };

    const struct
    {
        const char* what;
        uint32_t command;
        std::function<void()> ask;
        std::function<void()> change;
        std::function<std::string()> see;
    } cases[] = {
        {"the contest", Command::GetPkState, [] { Turn(2000); },
         [&] { roomServer.Get<Server::ContestFeature>().Start(serverRoom); },
         [&] { return std::to_string(IsSeen(Find(u"PKFrame"))); }},
        {"the balance", Command::GetBalance, [&] { gifts->RequestBalance(); }, earn, balance},
        {"the balance after a gift", Command::SendGift,
         [&] {
             gifts->SendGift({room->GetId(), 2001, Server::Shop::candy, 1, u"I", u"You"});
         },
         earn, balance},
        {"the balance for bids", Command::GetTruthActBalance, [&] { game->RequestBalance(); }, earn, balance},
        {"an earlier edit", Command::EditUserInfo, [&] { rename(u"First"); }, [&] { rename(u"Second"); },
         [&] { return Utf8FromWS(own->GetNick()); }},
        {"the stock of gifts", Command::GetGiftList, [&] { gifts->RequestGiftList(); },
         [&]
         {
             ++wallets.Of(me).stock[Server::Shop::candy];
             gifts->RequestGiftList();
         },
         [&] { return std::to_string(candies); }},
        {"the offer of a pack", Command::GetUserLabel, [&] { pack->RequestGiftRight(); },
         [&] { pack->GiveUpFirstCharge(); }, [&] { return std::to_string(pack->GetGiftRight()); }},
        {"a notice", Command::GetRoomNotice, [&] { notice->GetNotice(); }, publish, content},
        {"the own notice", Command::SetRoomNotice, [&] { notice->SetNotice(u"Mine"); }, publish, content},
        {"no notice", Command::DelRoomNotice, [&] { notice->DeleteNotice(); }, publish, content},
        {"the favourites", Command::GetFavoriteRooms, [&] { rooms->RequestFavorList(); },
         [&] { rooms->FavorRoom(room->GetId()); }, isFavourite},
        {"a new favourite", Command::FavorRoom, [&] { rooms->FavorRoom(room->GetId()); },
         [&] { rooms->UnFavorRoom(room->GetId()); }, isFavourite},
        {"a former favourite", Command::UnfavorRoom, [&] { rooms->UnFavorRoom(room->GetId()); },
         [&] { rooms->FavorRoom(room->GetId()); }, isFavourite},
        {"the own profile", Command::GetUserInfo, [&] { own->ForceUpdate(ZRUserLevel::Full); },
         [&] { rename(u"New name"); }, [&] { return Utf8FromWS(own->GetNick()); }},
        {"an account in the other app", Command::BatchGetUserFlickInfo,
         [&] { users->RequestUpdate(2001, ZRUserLevel::Brief); },
         [&]
         {
             roomServer.Get<Server::LiveAppFeature>().Move(guest);
             users->RequestUpdate(2001, ZRUserLevel::Brief);
         },
         [&] { return std::to_string(users->IsMigratedToFlick(2001)); }},
        {"wings", Command::BatchGetUserProperty,
         [&]
         {
             Turn(30'000);
             users->GetUserProperties(2001, ZRPropertyType::General);
         },
         [&] { Server::MovieFeature::GiveWings(guest); },
         [&] { return Utf8FromWS(users->GetUser(2001, true)->GetVipWing().flashUrl); }},
        {"who is there", Command::GetRoomMemberUidList, [&] { visitors->RefetchCurPage(); },
         [&]
         {
             Server::User& manager = roomServer.AddUser(5001, "New", GENDER_MALE);
             serverRoom.SetRole(manager, USER_TYPE_ROOM_MANAGER);
             roomServer.Enter(manager, serverRoom);
         },
         [&]
         {
             const auto uids = visitors->GetVisitorList();
             return std::to_string(
                 std::ranges::count(uids, 5001u, [](const auto& each) { return each->GetUid(); }));
         }},
        {"somebody's record", Command::GetRoomMemberInfo, [&] { visitors->RefetchCurPage(); },
         [&]
         {
             guest.profile.set_name("New name");
             serverRoom.TouchMember(2001);
         },
         [&] { return Utf8FromWS(visitors->FindVisitor(2001)->GetNick()); }},
        {"who waits", Command::GetWaitingList, [&] { room->GetWaitingList()->RequestWaitingList(); },
         [&] { Wait(5002, "Waits", GENDER_MALE); },
         [&] { return std::to_string(room->GetWaitingList()->GetCount(ZRWaitingType::Both)); }},
        {"the rankings", Command::GetRoomUserScoreList, [&] { rankings->RequestCharmWealthRankings(); },
         [&] {
             roomServer.Get<Server::GiftFeature>().Treat(*roomServer.FindUser(4001), guest,
                                                         Server::Shop::teddy, 1);
         },
         [&]
         {
             const auto givers = rankings->GetWealthRankingList();
             return givers.empty() ? "" : std::to_string(givers[0].value);
         }},
        {"the truth game", Command::GetTruthActInfo, [&] { game->QueryTruthActInfo(); },
         [&] { rules.Operate(serverRoom, 2001, TRUTH_ACT_OP_0); }, onSale},
        {"a bid", Command::AddTruthActPrice, [&] { game->AddTruthActPrice(2001, 10); }, outbid, price},
        {"the mode of the screen", Command::SetGameModel, [&] { game->SetTruthGameMode(MODEL_DEFAULT); },
         [&] { serverRoom.SetGameModel(MODEL_TRUTH); },
         [&] { return std::to_string(game->GetScreenMode()); }},
        {"the end of an auction", Command::AdminTruthAct,
         [&] { game->AdminTruthAct(2001, ZRTruthOperation::End); },
         [&] { rules.Operate(serverRoom, 2002, TRUTH_ACT_OP_0); }, onSale},
        {"the library", Command::GetQuestionsList, [&] { game->QueryQuestionsLib(ZRQuesLibPage::First); },
         [&] { game->QueryQuestionsLib(ZRQuesLibPage::Next); },
         [&]
         {
             const auto questions = game->GetQuestionsLib();
             return questions.empty() ? "" : Utf8FromWS(questions[0]);
         }},
        {"a guest who is sent away", Command::RemoveVip, [&] { leader->RemoveVip(2005, nullptr); }, moveGuest,
         seats},
        {"a guest who is called", Command::AddVip, [&] { leader->AddVip(3001, nullptr); }, moveGuest, seats},
        {"a guest who is silenced", Command::SetMicStatus, [&] { leader->CloseVoiceByUid(2002, nullptr); },
         moveGuest, seats},
        {"the next stage", Command::SetDatingStage, [&] { leader->NextDatingStage(nullptr); }, moveGuest,
         seats},
        {"somebody who is thrown out", Command::KickOutRoom, [&] { room->KickOutRoom(2006, ""); }, moveGuest,
         seats},
    };
    for (const auto& [what, command, ask, change, see] : cases)
    {
        SCOPED_TRACE(what);
        server.Delay(command, 3000);
        ask();
        Turn();
        server.Delay(command, 0);
        const std::string before = see();
        change();
        Turn(500);
        const std::string news = see();
        EXPECT_NE(news, before) << "there is no news";
        for (int second = 0; second < 10; ++second, Turn(1000))
            EXPECT_EQ(see(), news);
    }
}

// But for the way into the room and the heartbeat, which tells of each change and so may ask for it again.
TEST_F(LateAnswersTest, AServerThatRefusesForAnHourIsAskedAFewTimesForEachThing)
{
    const std::pair<const char*, uint32_t> commands[] = {
#define COMMAND(name, number, ...) {#name, number},
#include "VUdod_old/Protocol/Commands.inc"
    };
    FillRoom();
    for (const auto& [name, number] : commands)
        if (number != Command::EnterRoom && number != Command::Heartbeat)
            roomServer.Refuse(number, 39001);
    Enter();
    Turn(3'600'000);
    // People are asked for in batches.
    const std::set<uint32_t> ofPeople{Command::GetUserInfo, Command::BatchGetUserFlickInfo};
    for (const auto& [name, number] : commands)
        EXPECT_TRUE(number == Command::Heartbeat ||
                    server.Count(number) < (ofPeople.contains(number) ? 80u : 12u))
            << name << " " << server.Count(number) << " times";
}
