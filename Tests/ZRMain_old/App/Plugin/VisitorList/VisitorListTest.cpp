#include "Host/Services/HostVoices.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVTabCtrl.h"
#include "Tests/ZRMain_old/App/Plugin/VisitorList/AudienceTest.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"
#include "VUdod_old/Protocol/memberList.pb.h"
#include "VUdod_old/Protocol/room.pb.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr char16_t list[] = u"VisitorListView";
// After this time, the list shows every change.
constexpr uint64_t refreshTime = 16'000;

void Ennoble(Server::User& user, uint32_t level)
{
    Privilege_Time_Data& peerage = *user.profile.mutable_user_privilege()->mutable_user_privilege();
    peerage.set_privilege_type(2);
    peerage.set_privilege_effective(1);
    peerage.set_privilege_time_effective(1);
    peerage.set_privilege_level(level);
    peerage.set_privilege_name("伯爵");
    user.room->TouchMember(user.Uid());
}

class VisitorListTest : public AudienceTest
{
protected:
    void Click(std::u16string_view name)
    {
        person.Click(name);
        Turn();
    }
    // The link is the end of the tip.
    void ClickFailTip(bool onLink)
    {
        const RECT tip = Find(u"LoadFailTip")->GetRectInWindow();
        person.Move(POINT{onLink ? tip.right - 6 : tip.left + 6, (tip.top + tip.bottom) / 2});
        person.Press();
        person.Release();
    }
    std::string Tips()
    {
        return std::string(IsSeen(Find(u"LoadingTip")) ? "loading" : "") +
               (IsSeen(Find(u"LoadFailTip")) ? "failed" : "");
    }

    // The name, and the tip of each mark.
    std::string Describe(IQVElement& row)
    {
        std::string text = TextIn(row, u"name") + (IsSeen(row.FindByName(u"peerage")) ? " peer" : "");
        for (const auto& mark : {row.FindByName(u"role"), row.FindByName(u"wealthRank")})
            if (IsSeen(mark))
                text += " " + TipOf(mark);
        return text;
    }
    Texts Visitors() { return Read(list, std::bind_front(&VisitorListTest::Describe, this)); }

    void ExpectServersPage(size_t page)
    {
        const std::map<USER_TYPE, std::string> roles = {{USER_TYPE_USER, ""},
                                                        {USER_TYPE_SUPER_ADMIN, " 超级管理员"},
                                                        {USER_TYPE_OWNER, " 房主"},
                                                        {USER_TYPE_ADMIN, " 主持人"},
                                                        {USER_TYPE_ROOM_CONTROLLER, " 场控"},
                                                        {USER_TYPE_ROOM_MANAGER, " 房间管理员"}};
        Texts expected;
        ptrdiff_t roleHolders = 0;
        for (const uint64_t uid : serverRoom.List().Range((page - 1) * 20, 20))
        {
            const Server::User& user = *roomServer.FindUser(uid);
            const std::string rank = " 本周财富榜第" + std::to_string(user.wealthRank) + "名";
            expected.push_back(user.profile.name() + roles.at(serverRoom.Role(uid)) +
                               (user.wealthRank ? rank : ""));
            roleHolders += serverRoom.Record(user).role_flags() != 0;
        }
        Texts shown = Visitors();
        ASSERT_EQ(shown.size(), expected.size());
        // The client has an order of its own for role holders.
        for (Texts* const rows : {&shown, &expected})
            std::sort(rows->begin(), rows->begin() + roleHolders);
        EXPECT_EQ(shown, expected);
        EXPECT_EQ(Tips(), "");
        EXPECT_EQ(Find(u"Forward")->IsEnabled(), page > 1);
        EXPECT_EQ(Find(u"Backward")->IsEnabled(), page * 20 < serverRoom.Count());
        EXPECT_EQ(TextOf(u"TB_VisitorList"), "观众(" + std::to_string(serverRoom.Count()) + ")");
    }
};
} // namespace

TEST_F(VisitorListTest, AgreesWithTheServerThroughAnEvening)
{
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    for (uint64_t uid = 1; uid <= 44; ++uid)
        Bring(uid);
    audience.SetWealthRanking(serverRoom, {{30, 900}, {2, 800}, {44, 700}});
    Enter();
    Click(u"TB_VisitorList");
    ExpectServersPage(1);

    constexpr USER_TYPE roles[] = {USER_TYPE_SUPER_ADMIN, USER_TYPE_OWNER, USER_TYPE_ROOM_MANAGER,
                                   USER_TYPE_ROOM_CONTROLLER};
    constexpr std::pair<std::u16string_view, size_t> steps[] = {
        {u"Backward", 2}, {u"Backward", 3}, {u"Forward", 2}, {u"Forward", 1}};
    uint64_t step = 0;
    for (const auto& [button, page] : steps)
    {
        SCOPED_TRACE(testing::Message() << "step " << ++step);
        server.Hold(Command::GetRoomMemberUidList);
        person.Click(button);
        Bring(300 + step);
        Turn();
        EXPECT_EQ(Tips(), "loading");
        EXPECT_FALSE(Find(button)->IsEnabled());
        EXPECT_THAT(Visitors(), IsEmpty());
        server.LetGo(Command::GetRoomMemberUidList);
        Turn();
        ExpectServersPage(page);

        Bring(100 + step);
        Bring(200 + step);
        roomServer.Leave(*roomServer.FindUser(9 * step));
        serverRoom.SetRole(*roomServer.FindUser(step + 20), roles[step - 1]);
        serverRoom.SetRole(*roomServer.FindUser(step + 18), USER_TYPE_USER);
        serverRoom.SetWealthRank(*roomServer.FindUser(step + 21), uint32_t(6 + step));
        Turn(refreshTime);
        ExpectServersPage(page);
    }

    EXPECT_FALSE(IsSeen(Find(u"TB_SpeakerList")));
    const HostVoices voices(host.audio->Room(serverRoom.Id()).av, &audience.StrayVoices(serverRoom));
    audience.AddStrayVoice(*roomServer.FindUser(41));
    Click(u"hostInOut");
    serverRoom.SetVoice(self, true);
    Turn(1000);
    Click(u"TB_SpeakerList");
    EXPECT_THAT(Speakers(), ElementsAre("Self", "P41 !可疑用户"));

    person.RightClick(Row(u"SpeakerListView", 1));
    EXPECT_FALSE(MenuItem(ZRUserAction::SwitchVoice));
    ASSERT_TRUE(MenuItem(ZRUserAction::KickOutRoom));
    GuiDriver(person.GetPopup()).Click(MenuItem(ZRUserAction::KickOutRoom));
    Turn(1100);
    EXPECT_EQ(server.Asked<AdminOperationReq>(Command::KickOutRoom).extra_text(), "voice-41");
    EXPECT_FALSE(serverRoom.Has(41));
    EXPECT_THAT(Speakers(), ElementsAre("Self"));

    Click(u"hostInOut");
    EXPECT_FALSE(IsSeen(Find(u"TB_SpeakerList")));
    EXPECT_FALSE(IsSeen(Find(u"SpeakerListView")));
    EXPECT_EQ(Find<IQVTabCtrl>(u"RightTabCtrl")->GetSelectedTab()->GetName(), u"TB_Chat");
    Turn(refreshTime);
    Click(u"TB_VisitorList");
    ExpectServersPage(1);
}

TEST_F(VisitorListTest, BeginsAnewWhenTheUserComesBackAfterASignOut)
{
    for (uint64_t uid = 11; uid <= 40; ++uid)
        Bring(uid);
    Enter();
    Click(u"TB_VisitorList");
    Click(u"Backward");
    ExpectServersPage(2);
    Util::Core::FireExtensions(&IZRLoginEvt::OnKickOff);
    Turn();
    Enter();
    Click(u"TB_VisitorList");
    Bring(2);
    Turn(refreshTime);
    ExpectServersPage(1);
}

TEST_F(VisitorListTest, TheCaptionFollowsTheHeartbeatUntilTheListIsThere)
{
    Enter();
    Bring(1);
    Turn(6000);
    EXPECT_EQ(TextOf(u"TB_VisitorList"), "观众(2)");
    EXPECT_FALSE(Find(list));

    Click(u"TB_VisitorList");
    Bring(2);
    Turn();
    EXPECT_EQ(TextOf(u"TB_VisitorList"), "观众(3)") << "without a heartbeat";
    server.Hold(Command::Heartbeat);
    Turn(5000);
    HeartbeatRsp news;
    news.set_user_count(99);
    news.set_male_waiting_seq(0);
    news.set_female_waiting_seq(0);
    news.set_dating_seq(0);
    news.set_heartbeat_time(5);
    news.set_state(HEARTBEAT_STATE_0);
    ASSERT_TRUE(server.Reply(Command::Heartbeat, news));
    Turn();
    ASSERT_EQ(room->GetUserCount(), 99u);
    EXPECT_EQ(TextOf(u"TB_VisitorList"), "观众(3)");

    // Nothing follows the room any more once the plugins are down.
    const auto plugin = center->GetPlugin(ZRPluginKey::VisitorList);
    center->Uninit();
    Bring(3);
    Turn();
    Click(u"TB_Chat");
    Click(u"TB_VisitorList");
    EXPECT_EQ(TextOf(u"TB_VisitorList"), "观众(3)");
    EXPECT_FALSE(Find(list));
}

TEST_F(VisitorListTest, TheCaptionOfAHugeRoomFitsAmongThreeTabs)
{
    Enter();
    center->ShowSpeakerListTab(true);
    const auto tab = Query<IQVLabel>(Find(u"TB_VisitorList"));
    const SIZE given = tab->GetSize();
    tab->SetText(Format(KZLoadString(u"HowManyOnline"), 88'888));
    tab->SetSize(IQVElement::Auto, given.cy);
    EXPECT_THAT(tab->GetSize().cx, testing::AllOf(testing::Gt(given.cx / 2), testing::Lt(given.cx)));
}

TEST_F(VisitorListTest, StaysWhereItIsScrolledToWhileThePageIsRefreshed)
{
    serverRoom.SetRole(Bring(1), USER_TYPE_OWNER);
    for (uint64_t uid = 2; uid <= 30; ++uid)
        Bring(uid);
    Enter();
    Click(u"TB_VisitorList");
    const auto view = Find<IQVListView>(list);
    view->SetScrollPos(300);
    const size_t asked = server.Count(Command::GetRoomMemberUidList);
    Bring(31);
    Turn(refreshTime);
    ASSERT_GT(server.Count(Command::GetRoomMemberUidList), asked + 1);
    EXPECT_EQ(view->GetScrollPos(), 300);
}

TEST_F(VisitorListTest, MarksTakeTheirRoomFromTheName)
{
    const struct
    {
        uint32_t flags;
        uint32_t rank;
        uint32_t peerage;
        std::string marks;
        int32_t nameWidth;
    } cases[] = {{0x6, 0, 0, " 超级管理员", 178},
                 {0x20, 11, 0, " 主持人", 178},
                 {0x10, 10, 0, " 本周财富榜第10名", 178},
                 {0xC10, 1, 0, " 场控 本周财富榜第1名", 156},
                 {0x40, 0, 8, "", 200},
                 {0x40, 0, 1, " peer", 138},
                 {0x414, 3, 7, " peer 房主 本周财富榜第3名", 94}};
    const std::string name(60, 'i');
    Enter();
    Click(u"TB_VisitorList");
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.marks);
        Server::User& user = Bring(1, name);
        Ennoble(user, each.peerage);
        Turn();
        MemberInfoListPush push;
        MemberInfo& record = *push.add_change_member_list() = serverRoom.Record(user);
        record.set_role_flags(each.flags);
        record.set_week_wealth_rank(each.rank);
        server.Push(Push::MemberInfoList, push);
        Turn();

        const auto row = Row(list, 0);
        EXPECT_EQ(Describe(*row), name + each.marks);
        EXPECT_EQ(TipOf(row->FindByName(u"name")), name);
        RECT last = row->FindByName(u"name")->GetRect();
        // The name is cut between two letters.
        EXPECT_LE(last.Width(), each.nameWidth);
        EXPECT_GT(last.Width(), each.nameWidth - 6);
        for (const auto* const mark : {u"peerage", u"role", u"wealthRank"})
            if (const auto icon = row->FindByName(mark); IsSeen(icon))
            {
                EXPECT_EQ(icon->GetRect().left, last.right + 6);
                last = icon->GetRect();
            }
    }
}

TEST_F(VisitorListTest, ARowKeepsNothingOfTheLastPerson)
{
    Server::User& first = Bring(2, "First");
    first.profile.set_avatar("woman");
    serverRoom.SetRole(first, USER_TYPE_OWNER);
    serverRoom.SetWealthRank(first, 1);
    Ennoble(first, 4);
    Enter();
    Click(u"TB_VisitorList");
    AwaitDownloads();
    const auto row = Row(list, 0);
    const auto head = [&](int32_t index)
    {
        const RECT place = Row(list, index)->FindByName(u"head")->GetRectInWindow();
        const int32_t middle = (place.top + place.bottom) / 2;
        // A pixel in the head's ring, and one in the face.
        return std::pair(person.GetPixel({place.left + 1, middle}),
                         person.GetPixel({place.left + 12, middle}));
    };
    const auto ownHead = head(1);
    EXPECT_NE(head(0).first, ownHead.first);
    EXPECT_NE(head(0).second, ownHead.second);

    room->GetVisitorMgr()->SetVisitorIllegal(2, 1);
    EXPECT_TRUE(IsSeen(row->FindByName(u"illegal_background")));
    EXPECT_FALSE(IsSeen(Row(list, 1)->FindByName(u"illegal_background")));
    EXPECT_EQ(TipOf(row->FindByName(u"head")), "非法用户");

    person.Move(POINT{1, 1});
    roomServer.Leave(first);
    Turn();
    ASSERT_EQ(Row(list, 0).Get(), row.Get());
    EXPECT_EQ(head(0), ownHead);
    EXPECT_EQ(Describe(*row), "Self");
    EXPECT_FALSE(IsSeen(row->FindByName(u"illegal_background")));
    EXPECT_EQ(TipOf(row->FindByName(u"head")), "");
    EXPECT_EQ(TipOf(row->FindByName(u"name")), "Self");
}

TEST_F(VisitorListTest, ABadgeTellsItsPriceAndTheOwnOneWhatWasSpent)
{
    Ennoble(Bring(1), 4);
    Enter();
    Ennoble(me, 4);
    Click(u"TB_VisitorList");
    for (const auto& [index, words] : {std::pair(0, "可获得"), std::pair(1, "已消费")})
    {
        person.Move(POINT{1, 1});
        Turn(1000);
        TipOf(Row(list, index)->FindByName(u"peerage"));
        ASSERT_TRUE(person.GetPopup());
        EXPECT_THAT(TextIn(*person.GetPopup(), u"payCount"), testing::HasSubstr(words));
    }
    LeavePicture("VisitorList-peerage");
}

TEST_F(VisitorListTest, TheHeadOpensTheCardAndAllOfTheRowTheMenu)
{
    Bring(1);
    Enter();
    Click(u"TB_VisitorList");
    const auto row = Row(list, 0);
    person.Click(row->FindByName(u"name"));
    EXPECT_THAT(TakeCards(), testing::IsEmpty());
    person.Click(row->FindByName(u"head"));
    EXPECT_THAT(TakeCards(), ElementsAre(1u));
    for (const auto& place : {row->FindByName(u"head"), row->FindByName(u"name"), row})
    {
        person.RightClick(place);
        ASSERT_TRUE(MenuItem(ZRUserAction::ViewProfile));
        GuiDriver(person.GetPopup()).Click(MenuItem(ZRUserAction::ViewProfile));
        Turn();
        EXPECT_THAT(TakeCards(), ElementsAre(1u));
    }
}

TEST_F(VisitorListTest, RetryAsksForThePageThatWasShownLast)
{
    for (uint64_t uid = 1; uid <= 44; ++uid)
        Bring(uid);
    Enter();
    Click(u"TB_VisitorList");
    Click(u"Backward");
    roomServer.Refuse(Command::GetRoomMemberUidList, 5);
    Click(u"Backward");
    EXPECT_EQ(Tips(), "failed");
    EXPECT_THAT(Visitors(), IsEmpty());
    LeavePicture("VisitorList-failed");

    roomServer.Refuse(Command::GetRoomMemberUidList, 0);
    ClickFailTip(false);
    EXPECT_EQ(Tips(), "failed");
    ClickFailTip(true);
    EXPECT_EQ(Tips(), "loading");
    person.LeavePicture("VisitorList-loading");
    Turn();
    ExpectServersPage(2);
}

// --- Bad answers

namespace
{
enum Mishap
{
    Error,
    TimeOut,
    NotSent,
    Rubbish,
    Empty,
    NoUids,
    UidZero,
    UidTwice,
    PageSizeZero
};

constexpr uint32_t uids = Command::GetRoomMemberUidList;
constexpr uint32_t records = Command::GetRoomMemberInfo;
constexpr uint32_t wealth = Command::GetWealthRank;
constexpr int32_t fails = -1;

// The user's own record is known since the entry, so its row needs no answer.
constexpr struct BadAnswer
{
    uint32_t command;
    Mishap mishap;
    int32_t rows;
} badAnswers[] = {
    {uids, Error, fails},      {uids, TimeOut, fails},   {uids, NotSent, fails},    {uids, Rubbish, fails},
    {uids, Empty, fails},      {uids, NoUids, 0},        {uids, UidZero, 1},        {uids, UidTwice, 1},
    {uids, PageSizeZero, 2},   {records, Error, fails},  {records, TimeOut, fails}, {records, NotSent, fails},
    {records, Rubbish, fails}, {records, Empty, 1},      {records, UidZero, 2},     {records, UidTwice, 2},
    {wealth, Error, fails},    {wealth, TimeOut, fails}, {wealth, NotSent, fails},  {wealth, Rubbish, fails},
    {wealth, Empty, 0},        {wealth, UidZero, 2},     {wealth, UidTwice, 2}};

void PrintTo(const BadAnswer& answer, std::ostream* out) { *out << answer.command << "-" << answer.mishap; }

class BadAnswerTest : public VisitorListTest, public testing::WithParamInterface<BadAnswer>
{
protected:
    // Makes the client send the request, which then waits for its answer, unless it cannot be sent.
    void Ask(const BadAnswer& answer)
    {
        server.Hold(answer.command);
        if (answer.mishap == NotSent && answer.command != records)
            server.Refuse();
        if (answer.command == wealth)
        {
            center->Uninit();
            center->Init(room, window, hostWindow);
        }
        else
            person.Click(u"TB_VisitorList");
        // The request for the uids has been sent by now.
        if (answer.mishap == NotSent && answer.command == records)
            server.Refuse();
        Turn();
    }

    std::string Body(const BadAnswer& answer)
    {
        GetRoomMemberUidListRsp page;
        page.set_total_count(3);
        page.set_role_count(0);
        page.set_page_no(1);
        page.set_page_size(answer.mishap == PageSizeZero ? 0 : 20);
        page.set_refresh_interval(10);
        GetRoomMemberInfoRsp people;
        GetWealthRankRsp ranking;
        const uint64_t second = answer.mishap == UidZero ? 0 : answer.mishap == UidTwice ? 1 : 2;
        for (const uint64_t uid :
             answer.mishap == NoUids ? std::vector<uint64_t>{} : std::vector{uint64_t(1), second})
        {
            page.add_uid_list(uid);
            *people.add_member_info_list() = serverRoom.Record({uid, "Somebody", GENDER_MALE});
            UserWealth& entry = *ranking.add_user_wealths();
            entry.set_uid(uid);
            entry.set_wealth(1);
        }
        return answer.mishap == Rubbish    ? "\x0A\x7F rubbish"
               : answer.mishap == Empty    ? ""
               : answer.command == uids    ? page.SerializeAsString()
               : answer.command == records ? people.SerializeAsString()
                                           : ranking.SerializeAsString();
    }
};
} // namespace

INSTANTIATE_TEST_SUITE_P(Of, BadAnswerTest, testing::ValuesIn(badAnswers));

TEST_P(BadAnswerTest, EndsInAListOrAFailure)
{
    const BadAnswer& answer = GetParam();
    Bring(1);
    Bring(2);
    Enter();
    Turn(2000);
    log.Clear();
    Ask(answer);
    if (answer.mishap != NotSent && answer.mishap != TimeOut)
    {
        ASSERT_TRUE(server.Reply(answer.command, Body(answer), answer.mishap == Error ? 5 : 0));
    }
    Turn(answer.mishap == TimeOut ? host.settings.channelTimeOut : 20);

    const int32_t rows = Find<IQVListView>(answer.command == wealth ? u"ListScroll" : list)->GetItemCount();
    EXPECT_EQ(rows, std::max(answer.rows, 0));
    if (answer.command == wealth)
    {
        EXPECT_EQ(log.Contains("Request WealthList Error code="), answer.rows == fails);
        EXPECT_EQ(log.Contains("WealthList Empty!"), answer.rows == 0);
        const auto tip = Find(u"WealthListCtrl")->FindByName<IQVLabel>(u"EmptyTip");
        EXPECT_EQ(IsSeen(tip), rows == 0);
        EXPECT_EQ(tip->GetText(), answer.rows == 0 ? u"暂无榜单" : u"正在加载…");
        return;
    }
    EXPECT_EQ(Tips(), answer.rows == fails ? "failed" : "");

    server.Refuse(false);
    server.LetGo(answer.command);
    if (answer.rows == fails)
        ClickFailTip(true);
    else
        Bring(3);
    Turn(answer.rows == fails ? 20 : refreshTime);
    ExpectServersPage(1);
}

// --- Looks

using AudienceLookTest = ScaledFeatureTest;
INSTANTIATE_TEST_SUITE_P(At, AudienceLookTest, bothDensities);

TEST_P(AudienceLookTest, NothingIsCutOrCovered)
{
    FillRoom();
    auto& audience = roomServer.Get<Server::AudienceFeature>();
    std::vector<Server::AudienceFeature::Wealth> ranking;
    for (uint64_t uid = 4001; uid <= 4012; ++uid)
        ranking.push_back({uid, UINT32_MAX >> (2 * (uid - 4001))});
    audience.SetWealthRanking(serverRoom, ranking);
    const std::tuple<const char*, USER_TYPE, uint32_t> people[] = {
        {"披着晚霞去看海的星星收藏家", USER_TYPE_OWNER, 7},
        {"Wolfgang Amadeus Wimmerlechner", USER_TYPE_SUPER_ADMIN, 5},
        {"Maximiliane Papadopoulos-Whitaker", USER_TYPE_USER, 0},
        {"小雨", USER_TYPE_ROOM_MANAGER, 2},
        {"弹吉他的篮球手今天也没有进球", USER_TYPE_ROOM_CONTROLLER, 0}};
    uint64_t uid = 4000;
    for (const auto& [name, role, peerage] : people)
    {
        Server::User& user = *roomServer.FindUser(++uid);
        user.profile.set_name(name);
        serverRoom.SetRole(user, role);
        Ennoble(user, peerage);
    }
    const HostVoices voices(host.audio->Room(serverRoom.Id()).av, &audience.StrayVoices(serverRoom));
    audience.AddStrayVoice(*roomServer.FindUser(4003));
    EnterAsHost();
    serverRoom.SetVoice(2001, true);
    serverRoom.SetVoice(2005, true);
    person.Click(u"TB_VisitorList");
    Turn(2000);
    room->GetVisitorMgr()->SetVisitorIllegal(4005, 1);
    LeavePicture("VisitorList-marks");

    for (int32_t index = 0; index < 8; ++index)
    {
        const auto row = Find<IQVListView>(u"VisitorListView")->GetItemFrame(index);
        int32_t taken = 0;
        for (const auto* const part : {u"head", u"name", u"peerage", u"role", u"wealthRank"})
            if (const auto element = row->FindByName(part); IsSeen(element))
            {
                EXPECT_GT(element->GetRectInWindow().left, taken);
                taken = element->GetRectInWindow().right;
            }
        EXPECT_LT(taken, row->GetRectInWindow().right);
    }
    const auto richest = Find<IQVListView>(u"ListScroll")->GetItemFrame(0);
    const auto amount = richest->FindByName<IQVLabel>(u"wealth");
    const auto whole = Make<IQVLabel>();
    whole->SetText(u"4294967295");
    whole->Create(nullptr);
    EXPECT_EQ(amount->GetText(), whole->GetText());
    EXPECT_GE(amount->GetSize().cx, whole->GetSize().cx);
    EXPECT_LT(amount->GetRectInWindow().right, Find(u"WealthList")->GetRectInWindow().right);
    EXPECT_LT(richest->FindByName(u"username")->GetRect().right, amount->GetRect().left);

    person.Click(u"TB_SpeakerList");
    Turn(1000);
    LeavePicture("SpeakerList-suspicious");
}
