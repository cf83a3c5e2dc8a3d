/*
 * Runs the client against a simulated room server, with time moved on by Turn in milliseconds. A
 * test changes the server's state directly, lets the client ask through its own services, turns
 * the clock and reads what the client then shows. `roomServer` decides what is answered and which
 * commands are refused with a code, while `server` is the line that can delay, hold, push, count
 * or refuse everything. Together the tests check that a late answer never replaces newer state,
 * and that a refused question is asked again, but neither for rooms that were left nor too often.
 */
#include "Server/Features/Adore/AdoreFeature.h"
#include "Server/Features/Contest/ContestFeature.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/LiveApp/LiveAppFeature.h"
#include "Server/Features/Movie/MovieFeature.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Server/Features/Profile/ProfileFeature.h"
#include "Server/Features/TruthActGame/TruthActGameFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/AllCommands.h"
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
#include "VUdod_old/Protocol/emotion_face.pb.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Include/IZRChargeActivityMgr.h"
#include "ZRMain_old/App/Include/IZRCharmWealthRankingMgr.h"
#include "ZRMain_old/App/Include/IZREmotionFaceMgr.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerNetMgr.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRHostAction.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRVipAction.h"
#include "ZRMain_old/App/Plugin/Profile/AdoreMgr/ZRAdoreMgr.h"
#include "ZRMain_old/App/Plugin/WealthList/CZRWealthListRequester.h"

using namespace mavu::love;
using Util::Convert::Utf8FromWS;

namespace
{
// The ComPtr holds a reference of its own, so a service stays alive for as long as the test's
// local variable does.
template <class Service>
ComPtr<Service> Get()
{
    return Util::Core::GetService<Service>();
}

using LateAnswersTest = FeatureTest;
} // namespace

TEST_F(LateAnswersTest, TheServerTakesTheTimeThatIsSet)
{
    // Both sides of the limit are checked: with an answer time of 200 the balance of 7 must still
    // be missing after 199 ms and be there one millisecond later. Without the first check, an
    // answer that came at once would pass as well.
    const auto gifts = Get<IZRGift>();
    Enter();
    roomServer.settings.answerTime = 200;
    // Written after Enter, so an answer that the client got during the entry cannot already hold
    // the 7 and spoil the check at 199 ms.
    roomServer.Get<Server::WalletFeature>().Of(me).balance = 7;
    gifts->RequestBalance();
    Turn(199);
    EXPECT_NE(gifts->GetBalance(), 7u);
    Turn(1);
    EXPECT_EQ(gifts->GetBalance(), 7u);
}

// The server answers at once, and the line holds the answer until something newer has come. A new command has
// to be among the cases, or among those that replace nothing.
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
    const auto faces = Get<IZREmotionFaceMgr>();
    const auto recharges = Get<IZRChargeActivityMgr>();

    // The room, the badge and the wallet are prepared before the entry, so that whatever the
    // client asks on its way in already finds them. The role and the stage are set afterwards, on
    // the room that the user is then in.
    FillRoom();
    // Kept as a reference into the server's own properties, because a later case renames this same
    // badge from Rose to Violet and expects the client to learn of it.
    BadgeItem& badge = *roomServer.Get<Server::ProfileFeature>().properties.add_badge_items();
    badge.set_badge_id(1);
    badge.set_badge_level(1);
    badge.set_badge_name("Rose");
    wallets.Of(me).balance = 1000;
    // The case about the offer of a pack needs a right that exists: the delayed answer says that
    // it is there, and giving it up must not be undone by that answer.
    wallets.Of(me).hasFirstChargeRight = true;
    EnterAsHost();
    serverRoom.SetRole(me, USER_TYPE_OWNER);
    serverRoom.SetStage(STAGE_INTRO);
    room->GetVisitorMgr()->RefetchCurPage();
    game->QueryQuestionsLib(ZRQuesLibPage::First); // there is a next page only then
    Turn();
    const auto notice = room->GetRoomNotice();
    const auto visitors = room->GetVisitorMgr();
    const auto own = ZRUtil::Kernel::GetSelfUser();
    // This reference stays in use while later cases add more users, so it counts on the server not
    // moving the users it already has.
    Server::User& guest = *roomServer.FindUser(2001);
    // The stock is seen through the event alone, so this variable keeps what the last list said.
    // It is declared before the sink that captures it by reference and so outlives it; the same
    // order is kept for `documents` and `permission` below.
    uint32_t candies = 0;
    EventSink<IZRGiftEvt> giftEvents;
    giftEvents->OnGetGiftList = [&](const std::vector<ZRGiftInfo>& list, uint32_t)
    { candies = std::ranges::find(list, Server::Shop::candy, &ZRGiftInfo::giftId)->stock; };
    giftEvents.SetEvtSrc(gifts);

    // Counts the documents that arrive instead of looking into them. If the count is n before the
    // newer document, it must become n + 1 and stay there, as a late answer that was still
    // accepted would make it n + 2.
    size_t documents = 0;
    const auto activities = Make<ZRActivityLayerNetMgr>();
    EventSink<IZRActivityLayerNetMgrEvt> activityEvents;
    activityEvents->OnActivityLayerInfoCallback = [&](const ZRActivityConfig&) { ++documents; };
    activityEvents.SetEvtSrc(activities);
    CZRWealthListRequester givers([] {});
    const ComPtr<IZRAdoreMgr> fans = Make<ZRAdoreMgr>();
    fans->SetNeedType(ZRAdoreNeedType::AdoringMe);
    ZRMakeFriendsPermissionInfo permission;
    EventSink<IZRAdoreMgrEvt> fanEvents;
    fanEvents->OnCheckMakeFriendsPermissionResult = [&](IZRAdoreMgr*, const ZRMakeFriendsPermissionInfo& info)
    { permission = info; };
    fanEvents.SetEvtSrc(fans);

    // The clock's time goes into the text, so each publication differs from the one before. Three
    // cases in a row use this, and with a fixed text the second would find its news already on the
    // screen and fail.
    const auto publish = [&]
    { notices.Publish(serverRoom, 2001, "Another's " + std::to_string(Clock::Now64())); };
    const auto content = [&] { return Utf8FromWS(notice->GetContent()); };
    const auto isFavourite = [&] { return std::to_string(rooms->IsFavorRoom(room->GetId())); };
    const auto balance = [&] { return std::to_string(gifts->GetBalance()); };
    // Changes the wallet on the server and then asks for it with GetBalance. In the first balance
    // case this is the same command as the delayed question, so the second answer overtakes the
    // first; in the other two the late answer belongs to a different command but would still bring
    // a balance that is 5 too low.
    const auto earn = [&]
    {
        wallets.Of(me).balance += 5;
        gifts->RequestBalance();
    };
    const auto leader = Make<ZRHostAction>(room->GetId());
    const auto dater = Make<ZRVipAction>(room->GetId());
    // Works as a switch: guest 2008 stands up if seated and otherwise takes seat 8. Any number of
    // cases can therefore use it one after another, and each gets a change of seats. The cast to
    // void gives both branches of the conditional the same type.
    const auto moveGuest = [&]
    { serverRoom.IsGuest(2008) ? serverRoom.StandUp(2008) : void(serverRoom.Sit(2008, 8)); };
    // Puts the whole stage into one line: the number of the stage, then the user on each seat,
    // with 0 for an empty one. When 2008 gets up, for instance, that entry turns from 2008 into 0,
    // and a late answer that put the guest back would show at once.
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
    const auto waiting = [&]
    { return std::to_string(room->GetWaitingList()->GetCount(ZRWaitingType::Both)); };
    const auto count = [&] { return std::to_string(room->GetUserCount()); };
    // Pushes a heartbeat with the true number of people but a dating sequence chosen by the
    // caller. A newcomer's heartbeat carries 0, while the case about the seats sends one more than
    // the room's own number, which has the client ask for GetEssentialDatingInfo.
    const auto beat = [&](uint32_t datingSeq)
    {
        HeartbeatPush push;
        HeartbeatRsp& news = *push.mutable_heartbeat_rsp();
        news.set_user_count(uint32_t(serverRoom.Count()));
        news.set_male_waiting_seq(0);
        news.set_female_waiting_seq(0);
        news.set_dating_seq(datingSeq);
        news.set_state(HEARTBEAT_STATE_0);
        news.set_heartbeat_time(RoomServer::heartbeatSeconds);
        server.Push(Push::Heartbeat, push);
    };
    // Each newcomer in the cases has a number of their own, from 5001 to 5006, so the counts
    // really grow every time. The heartbeat is pushed at once, as the client would otherwise learn
    // of the new count only at some later moment.
    const auto come = [&](uint64_t uid)
    {
        roomServer.Enter(roomServer.AddUser(uid, "Newcomer", GENDER_MALE), serverRoom);
        beat(0);
    };
    // Asks the same question again, and answers it with something that the simulated server would not say.
    // Later questions get no answer.
    const auto askAnew = [&](uint32_t command, const auto& ask, const google::protobuf::MessageLite& answer)
    {
        // The hold has to come before the question, or the server could give its ordinary answer
        // first. Reply must return true, since without a second question that takes this answer
        // the case would have no news to defend.
        server.Hold(command);
        ask();
        EXPECT_TRUE(server.Reply(command, answer));
    };
    const auto onSale = [&] { return std::to_string(game->GetNowUid()); };
    const auto price = [&] { return std::to_string(game->GetNowUserInfo().price); };
    // The rival gets exactly the 100 that the bid costs. The user's own bid of 10 is still on its
    // way back at that moment, so the price must become 100 and not fall to 10 when the late
    // answer arrives.
    const auto outbid = [&]
    {
        const Server::User& rival = *roomServer.FindUser(4001);
        wallets.Provide(rival, 100);
        EXPECT_EQ(rules.Bid(serverRoom, rival, 2001, 100), 0u);
    };

    // Each row names a command whose answer will be late, how to make the client ask, what newer
    // thing then happens, and how to read the result as text. The rows share one room and one
    // client and run in this order, and some build on what the earlier ones left. The favourites
    // are an example: the room becomes one, then is none, then is one again, so each row starts
    // from the state that its change can turn round.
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
             // The delayed list was made before this increase, so it holds one candy fewer than
             // the list that is asked for now.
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
         [&]
         {
             // The first question is asked after the move, so the server's late answer tells of
             // the guest's real account. The number 7 in the newer answer is made up and can be
             // told apart from it.
             roomServer.Get<Server::LiveAppFeature>().Move(guest);
             users->RequestUpdate(2001, ZRUserLevel::Brief);
         },
         [&]
         {
             corvane::im::bj::BatchGetUserFlickInfoRsp answer;
             answer.set_result(0);
             auto& account = *answer.add_user_info_list();
             account.set_uin(7);
             account.set_exist(true);
             account.set_zr_uid(2001);
             askAnew(
                 Command::BatchGetUserFlickInfo, [&] { users->RequestUpdate(2001, ZRUserLevel::Brief); },
                 answer);
         },
         [&] { return std::to_string(users->GetFlickAppUserInfo(2001).uin); }},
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
             // The record is changed on the server alone, and touching the member is what marks it
             // as changed. The late page still carries the old name.
             guest.profile.set_name("New name");
             serverRoom.TouchMember(2001);
         },
         [&] { return Utf8FromWS(visitors->FindVisitor(2001)->GetNick()); }},
        {"who waits", Command::GetWaitingList, [&] { room->GetWaitingList()->RequestWaitingList(); },
         [&] { Wait(5002, "Waits", GENDER_MALE); }, waiting},
        {"how many there are", Command::GetRoomInfo, [&] { room->RequestRoomInfo(); }, [&] { come(5003); },
         count},
        {"a heartbeat", Command::Heartbeat,
         [&]
         {
             // The client sends heartbeats by itself, so time is turned until one more has been
             // counted. That one went out under the delay, and its answer still has the old number
             // of people when 5004 comes in.
             for (const size_t before = server.Count(Command::Heartbeat);
                  server.Count(Command::Heartbeat) == before; Turn())
                 ;
         },
         [&] { come(5004); }, count},
        {"the seats after a heartbeat", Command::GetEssentialDatingInfo,
         [&] { beat(serverRoom.Dating().seq() + 1); }, moveGuest, seats},
        {"somebody whom the user likes", Command::Like, [&] { users->GetUser(2003, true)->Like(); },
         [&]
         {
             // The push carries a popularity one higher than the delayed answer to the like, which
             // was made earlier. The number must therefore go up once and not drop back.
             Server::User& liked = *roomServer.FindUser(2003);
             liked.profile.set_popularity(liked.profile.popularity() + 1);
             liked.Touch();
             LikePush push;
             *push.mutable_user_info() = liked.Numbers();
             server.Push(Push::Like, push);
         },
         [&] { return std::to_string(users->GetUser(2003, true)->GetPopularity()); }},
        {"what a badge is called", Command::GetProperty, [&] { users->GetPropertyList(); },
         [&]
         {
             badge.set_badge_name("Violet");
             users->GetPropertyList();
         },
         [&] { return Utf8FromWS(users->GetBadgeInfoById(1, 1)->GetName()); }},
        {"the words of gifts", Command::GetGiftConfig, [&] { gifts->RequestGiftConfig(); },
         [&]
         {
             GetGiftConfigRsp answer;
             GiftWordConfig& word = *answer.mutable_config()->add_word_config();
             word.set_gift_num(7);
             askAnew(
                 Command::GetGiftConfig, [&] { gifts->RequestGiftConfig(); }, answer);
         },
         [&] { return std::to_string(gifts->GetGiftWordConfig().at(0).count); }},
        {"the faces for guests", Command::GetEmotionFaceList, [&] { faces->RequestEmotionFaces(); },
         [&]
         {
             GetEmotionFaceListRsp answer;
             EmotionFace& face = *answer.add_emotion_face_list();
             face.set_id(7);
             for (std::string* const text :
                  {face.mutable_name(), face.mutable_pic(), face.mutable_preview_pic()})
                 *text = "7";
             askAnew(
                 Command::GetEmotionFaceList, [&] { faces->RequestEmotionFaces(); }, answer);
         },
         [&] { return std::to_string(faces->GetFaceIds().size()); }},
        {"the recharge activity", Command::GetActInfo, [&] { recharges->RequestChargeActivityInfo(); },
         [&]
         {
             GetActInfoRsp answer;
             answer.mutable_act_info()->set_value_1(7);
             answer.mutable_act_info()->set_status(ACT_RUNNING);
             askAnew(
                 Command::GetActInfo, [&] { recharges->RequestChargeActivityInfo(); }, answer);
         },
         [&] { return std::to_string(recharges->GetChargeActivityInfo().firstValue); }},
        {"the activities", Command::GetActEntranceConfig, [&] { activities->RequestActivityLayerInfo(); },
         [&]
         {
             // With the command held, no further answer from the server can raise the count. The
             // one new document is the text handed to ShowWindows, and the late answer is the only
             // other that could still come.
             server.Hold(Command::GetActEntranceConfig);
             EXPECT_EQ(activities->ShowWindows(u"{\"v2\": {}}"), S_OK);
         },
         [&] { return std::to_string(documents); }},
        {"who gave most", Command::GetWealthRank, [&] { givers.RequestWealthList(room->GetId()); },
         [&]
         {
             GetWealthRankRsp answer;
             UserWealth& giver = *answer.add_user_wealths();
             giver.set_uid(4001);
             giver.set_wealth(7);
             askAnew(
                 Command::GetWealthRank, [&] { givers.RequestWealthList(room->GetId()); }, answer);
         },
         [&]
         {
             // Shows the length of the list and the first sum, so the made-up answer reads "1 7".
             // An empty list has no first entry to read and gives just "0".
             const auto& list = givers.GetWealthList();
             return std::to_string(list.size()) + (list.empty() ? "" : " " + std::to_string(list[0].wealth));
         }},
        {"who likes the user", Command::GetUserAdoreList, [&] { fans->Refresh(); },
         [&]
         {
             roomServer.Get<Server::AdoreFeature>().Like(guest, me, false);
             fans->Refresh();
         },
         [&] { return std::to_string(fans->GetAdoreList().size()); }},
        {"what the user may do with somebody", Command::CheckMakeFriendsPermission,
         [&] { fans->CheckMakeFriendsPermission(2001); }, [&] { fans->CheckMakeFriendsPermission(2002); },
         [&] { return std::to_string(permission.uid); }},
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
        {"the own question", Command::SubmitQuestion,
         [&]
         {
             // The case before left 2002 up for auction, so that one is ended before 2001 is put
             // up. The pairs hold plain ints, hence the cast to the type of a user's number.
             for (const auto& [uid, operation] : {std::pair(2002, TRUTH_ACT_OP_END), {2001, TRUTH_ACT_OP_0}})
                 rules.Operate(serverRoom, uint64_t(uid), operation);
             // The user has to win the auction before asking a question: the bid of 5 must be
             // taken, and only then is the auction closed with the operation for done.
             EXPECT_EQ(rules.Bid(serverRoom, me, 2001, 5), 0u);
             rules.Operate(serverRoom, 2001, TRUTH_ACT_OP_DONE);
             game->SubmitQuestion(2001, u"Why?");
         },
         [&] { rules.Operate(serverRoom, 2001, TRUTH_ACT_OP_QUESTION_FINISHED); },
         [&] { return std::to_string(uint32_t(game->GetUserState(2001))); }},
        {"the library", Command::GetQuestionsList, [&] { game->QueryQuestionsLib(ZRQuesLibPage::First); },
         [&] { game->QueryQuestionsLib(ZRQuesLibPage::Next); },
         [&]
         {
             // Both pages come by the same command, so the first question of the list shows which
             // page won. The late first page must not replace the next one.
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
        {"the way off the host's seat", Command::QuitHost, [&] { leader->QuitHost(self, nullptr); },
         moveGuest, seats},
        {"the way onto it", Command::JoinHost, [&] { leader->JoinHost(self, nullptr); }, moveGuest, seats},
        {"the way into the queue", Command::JoinWaiting,
         [&]
         {
             // The case before put the user on the host's seat, and the queue is for somebody who
             // has none. The next case then takes the user out of this same queue, so the two
             // cannot change places.
             serverRoom.StandUp(self);
             dater->JoinWaiting(nullptr);
         },
         [&] { Wait(5005, "Waits too", GENDER_MALE); }, waiting},
        {"the way out of it", Command::QuitWaiting, [&] { dater->QuitWaiting(nullptr); },
         [&] { Wait(5006, "Waits as well", GENDER_MALE); }, waiting},
        {"a choice", Command::Love,
         [&]
         {
             // Seat 5 is cleared of 2005 before the user takes it, and the stage is set to the one
             // for choosing. The last case needs the user to be on this seat still, as it is about
             // leaving it.
             serverRoom.StandUp(2005);
             serverRoom.Sit(self, 5);
             serverRoom.SetStage(STAGE_SELECT);
             dater->ChooseLover(2001, nullptr);
         },
         moveGuest, seats},
        {"the way off a guest's seat", Command::QuitVip, [&] { dater->QuitVip(nullptr); }, moveGuest, seats},
    };
    // Commands that need no case, each with the reason. The texts are there for the reader; the
    // check below compares the numbers alone.
    const std::pair<uint32_t, const char*> others[] = {
        {Command::EnterRoom, "there is one way in at a time, and whatever came before is forgotten"},
        {Command::ExitRoom, "so it is with the way out"},
        {Command::ForbidSpeak, "a code is all there is"},
        {Command::SetRoomNoticeRead, "a code is all there is"},
        {Command::SendEmotionFace, "a code is all there is"},
        {Command::AddUserAdore, "a code is all there is"},
        {Command::FirstChargeGift, "nothing else is decided until it has come"},
        {Command::GetRoomAuthInfo, "nobody asks again when one has come"},
        {Command::GetUserDrawlotteryConfig, "an entrance that is there stays"},
        {Command::GetUserTags, "they are the same for ever"},
        {Command::GetUin, "an account's number is the same for ever"},
        {Command::GetUinSkey, "each goes to the page that asked"},
        {Command::GetRoomsByUsers, "it opens the room that was clicked"},
    };
    // Every command has to be in exactly one of the two tables. In neither, the comparison is
    // false against true, and in both it is true against false, so a forgotten command fails here
    // under its name just as a doubly listed one does.
    for (const auto& [name, number] : allCommands)
        EXPECT_EQ(std::ranges::count(cases, number, [](const auto& each) { return each.command; }) > 0,
                  !std::ranges::count(others, number, [](const auto& each) { return each.first; }))
            << name;
    for (const auto& [what, command, ask, change, see] : cases)
    {
        SCOPED_TRACE(what);
        // The delay holds for the first question only and is lifted before the change, so a second
        // question with the same command is answered at once and overtakes the first. The late
        // answer is due 3000 ms after it was asked for. The looks below go on for 10,000 ms after
        // the first 500, so it arrives while they are being made.
        server.Delay(command, 3000);
        ask();
        Turn();
        server.Delay(command, 0);
        // Read after the question has gone out, so that whatever asking changes by itself is not
        // taken for the news. Were the two readings equal, a late answer could bring the old state
        // back unnoticed, and the case would prove nothing.
        const std::string before = see();
        change();
        Turn(500);
        const std::string news = see();
        EXPECT_NE(news, before) << "there is no news";
        // A heartbeat may soon put a wrong state right, so every moment is looked at.
        for (int look = 0; look < 100; ++look, Turn(100))
            EXPECT_EQ(see(), news);
    }
}

TEST_F(LateAnswersTest, WhatIsRefusedAtTheEntryIsAskedForAgain)
{
    // Entering is left out, because a refused entry would leave no room in which to ask for the
    // rest.
    std::map<uint32_t, size_t> refused;
    for (const auto& [name, number] : allCommands)
        if (number != Command::EnterRoom)
            refused[number] = 0;
    FillRoom();
    for (const auto& [number, times] : refused)
        roomServer.Refuse(number, 39001);
    Enter();
    Turn(3000);
    for (auto& [number, times] : refused)
    {
        // The refusal is lifted and the questions so far are counted in one step, with no time
        // passing in between. A later rise in the count is therefore a question that the server
        // was ready to answer.
        roomServer.Refuse(number, 0);
        times = server.Count(number);
    }
    // The balance is asked for again with another command.
    refused.erase(Command::GetTruthActBalance);
    Turn(30'000);
    // A command with a count of 0 was not asked for at the entry, so nothing is demanded of it.
    // One that was refused twice, for example, must have been sent at least three times by now.
    for (const auto& [number, times] : refused)
        EXPECT_TRUE(!times || server.Count(number) > times) << number;
}

TEST_F(LateAnswersTest, AfterAGapInTheLineNobodyAsksForRoomsThatWereLeft)
{
    // The room is entered by its `showNo` of 520, not by its `id` of 10520. It is left again
    // before the usual room is entered, so the client has had two rooms but is in one.
    roomServer.AddRoom({.id = 10520, .showNo = 520, .name = "Next door"});
    Enter(520);
    Turn(5000);
    Leave();
    Enter();
    Turn(5000);
    // The counts are taken when both rooms have had 5000 ms to get their answers, so what is added
    // later comes from the gap alone.
    const size_t notices = server.Count(Command::GetRoomNotice);
    const size_t rights = server.Count(Command::GetRoomAuthInfo);
    server.Refuse();
    Turn(10'000);
    server.Refuse(false);
    Turn(30'000);
    // Exactly one more notice is right: the present room asks again after the gap. Two would mean
    // that the room next door was asked for as well, and none that the present one was forgotten.
    // The rights had already come, so their count must not move at all.
    EXPECT_EQ(server.Count(Command::GetRoomNotice), notices + 1);
    EXPECT_EQ(server.Count(Command::GetRoomAuthInfo), rights);
}

TEST_F(LateAnswersTest, WhatCouldNotBeSentBetweenTwoHeartbeatsIsAskedForAfterThem)
{
    Enter();
    Turn(6000);
    // The wallet is changed without a push, and the one request made by hand falls into the time
    // when the server refuses. The 777 can therefore reach the client only if it asks again by
    // itself once the line is back.
    roomServer.Get<Server::WalletFeature>().Of(me).balance = 777;
    server.Refuse();
    Get<IZRGift>()->RequestBalance();
    Turn(1000);
    server.Refuse(false);
    Turn(10'000);
    EXPECT_EQ(Get<IZRGift>()->GetBalance(), 777u);
}

// The server refuses everything but the entry and the heartbeat, which tells of each change, so that the
// client may ask again.
TEST_F(LateAnswersTest, AServerThatRefusesForAnHourIsAskedAFewTimesForEachThing)
{
    FillRoom();
    for (const auto& [name, number] : allCommands)
        if (number != Command::EnterRoom && number != Command::Heartbeat)
            roomServer.Refuse(number, 39001);
    Enter();
    // One hour in milliseconds. A client that tried again every minute would ask about 60 times,
    // far above the limit of 11 for most commands.
    Turn(3'600'000);
    // People are asked for in batches.
    const std::set<uint32_t> ofPeople{Command::GetUserInfo, Command::BatchGetUserFlickInfo,
                                      Command::BatchGetUserProperty};
    // The heartbeat has no limit, as it is meant to go on for the whole hour. Entering is not
    // refused but is still counted, so a client that kept entering anew would fail here too. The
    // three commands about people may be sent up to 79 times, the others up to 11.
    for (const auto& [name, number] : allCommands)
        EXPECT_TRUE(number == Command::Heartbeat ||
                    server.Count(number) < (ofPeople.contains(number) ? 80u : 12u))
            << name << " " << server.Count(number) << " times";
}
