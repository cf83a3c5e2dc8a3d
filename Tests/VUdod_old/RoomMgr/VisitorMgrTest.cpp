/*
 * Checks a room's visitor list against a scripted server: paging, fetching of member records,
 * pushes, searches and permissions. A page comes in two steps, first its uids through AnswerPage
 * and then the records in batches through AnswerRecords, and people are shown once their records
 * are there. Pushes, heartbeats and refusals cut in between these steps, so the order of calls in
 * a test is usually its point. The fixture logs the list's events, and Take hands them over and
 * empties the log, so an expectation sees just what came since the last call.
 */
#include "Platform/Core/EventSource.h"
#include "Tests/VUdod_old/RoomMgr/RoomTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "VUdod_old/Protocol/memberList.pb.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/user_auth.pb.h"

#include <gmock/gmock.h>

#include <numeric>

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;

namespace
{
class VisitorMgrTest : public InRoomTest
{
protected:
    using Pages = std::vector<std::pair<uint32_t, uint32_t>>;

    VisitorMgrTest()
    {
        // The room asks for its role holders.
        Clock::Advance(1000);
        // Answered before the sink is connected, so whatever this page raises stays out of m_pages
        // and a test starts with an empty log.
        AnswerPage(1, {});
        m_events->OnVisitorList = [this](IZRVisitorMgr*, uint32_t page, uint32_t code)
        { m_pages.emplace_back(page, code); };
        m_events.SetEvtSrc(visitors);
    }

    // The nick is built from the uid, as in Nick30 for 30, and the search test relies on that.
    static MemberInfo Record(uint64_t uid, uint32_t flags = 0, uint32_t rank = 0)
    {
        MemberInfo record;
        record.set_uid(uid);
        record.set_name("Nick" + std::to_string(uid));
        record.set_role_flags(flags);
        record.set_week_wealth_rank(rank);
        return record;
    }
    static std::vector<uint64_t> Numbers(uint64_t first, size_t count)
    {
        std::vector<uint64_t> uids(count);
        std::iota(uids.begin(), uids.end(), first);
        return uids;
    }

    // The first roleCount uids stand for the role holders, whatever flags their records carry.
    // With the defaults, 45 people at 20 a page make 3 pages. The refresh interval of 10 and the
    // member sequence number 1 are what later heartbeats are measured against.
    void AnswerPage(uint32_t no, const std::vector<uint64_t>& uids, uint32_t roleCount = 0,
                    uint32_t total = 45, uint32_t pageSize = 20)
    {
        GetRoomMemberUidListRsp page;
        page.set_total_count(total);
        page.set_role_count(roleCount);
        *page.mutable_uid_list() = {uids.begin(), uids.end()};
        page.set_page_no(no);
        page.set_page_size(pageSize);
        page.set_refresh_interval(10);
        page.set_member_seq(1);
        EXPECT_TRUE(server.Reply(Command::GetRoomMemberUidList, page));
        Clock::Advance(0);
    }
    // Gives the size of the batch.
    int AnswerRecords()
    {
        // The request is read before it is answered, because the reply holds one record for each
        // uid asked for. A uid without an entry in m_records gets a plain record.
        const auto request = server.Asked<GetRoomMemberInfoReq>(Command::GetRoomMemberInfo);
        GetRoomMemberInfoRsp records;
        for (const uint64_t uid : request.uid_list())
            *records.add_member_info_list() = m_records.contains(uid) ? m_records[uid] : Record(uid);
        EXPECT_TRUE(server.Reply(Command::GetRoomMemberInfo, records));
        Clock::Advance(0);
        return records.member_info_list_size();
    }
    void Push(const std::vector<MemberInfo>& added, const std::vector<MemberInfo>& removed = {},
              const std::vector<MemberInfo>& changed = {})
    {
        MemberInfoListPush push;
        *push.mutable_add_member_list() = {added.begin(), added.end()};
        *push.mutable_del_member_list() = {removed.begin(), removed.end()};
        *push.mutable_change_member_list() = {changed.begin(), changed.end()};
        // Although this method is itself called Push, the name before :: is looked up without
        // regard to functions, so it still finds the commands.
        server.Push(Push::MemberInfoList, push);
        Clock::Advance(0);
    }
    void Beat(uint32_t memberSeq)
    {
        auto news = NoNews();
        news.set_member_seq(memberSeq);
        // This Beat hides the inherited one, so the call has to name the class.
        InRoomTest::Beat(news);
    }

    // 0 leaves the seat empty.
    void SeatHost(uint64_t uid, uint32_t seq)
    {
        DatingInfoPush seats;
        seats.set_room_id(roomId);
        // Welcome gave the dating info sequence number 1, so the tests count on from 2.
        seats.mutable_dating_info()->set_seq(seq);
        VipUser& seat = *seats.mutable_dating_info()->add_vip_users();
        seat.set_seat_type(SEAT_TYPE_HOST);
        seat.set_seat_no(0);
        seat.set_uid(uid);
        server.Push(Push::DatingInfo, seats);
        Clock::Advance(0);
    }

    std::vector<uint64_t> Shown()
    {
        std::vector<uint64_t> uids;
        for (const auto& visitor : visitors->GetVisitorList())
            uids.push_back(visitor->GetUid());
        return uids;
    }
    // The events of the list since the last call: page and error code.
    Pages Take() { return std::exchange(m_pages, {}); }

    const ComPtr<IZRVisitorMgr> visitors = room->GetVisitorMgr();
    std::map<uint64_t, MemberInfo> m_records;

private:
    // Stands above the sink so that it is destroyed after it, since the sink's handler writes
    // here.
    Pages m_pages;
    EventSink<IZRVisitorMgrEvt> m_events;
};
} // namespace

TEST_F(VisitorMgrTest, TurnsPagesWithinTheirNumber)
{
    const auto asked = [this]
    { return server.Asked<GetRoomMemberUidListReq>(Command::GetRoomMemberUidList).page_no(); };
    // No page is loaded yet, so there is none to go back to, while a refetch falls back to page 1.
    EXPECT_EQ(visitors->FetchPreviousPage(), E_FAIL);
    visitors->RefetchCurPage();
    EXPECT_EQ(asked(), 1u);
    server.Reply(Command::GetRoomMemberUidList, {}, 5);
    Clock::Advance(0);
    // A failure is told with page 0 and the server's code, and the current page stays 0, so the
    // loop below begins at page 1.
    EXPECT_THAT(Take(), ElementsAre(Pair(0, 5)));

    for (const uint32_t no : {1u, 2u, 3u})
    {
        EXPECT_EQ(visitors->FetchNextPage(), S_OK);
        EXPECT_EQ(asked(), no);
        AnswerPage(no, {no});
        // The number moves as soon as the uids are there; no records have been answered in this
        // loop.
        EXPECT_EQ(visitors->GetCurPageNo(), no);
    }
    EXPECT_EQ(visitors->GetPageCount(), 3u);
    // 45 people at 20 a page end with page 3, so there is no request for a fourth.
    EXPECT_EQ(visitors->FetchNextPage(), E_FAIL);
    EXPECT_EQ(visitors->FetchPreviousPage(), S_OK);
    EXPECT_EQ(asked(), 2u);

    // A page that cannot be read leaves the old one.
    Take();
    server.Reply(Command::GetRoomMemberUidList, "no message");
    Clock::Advance(0);
    EXPECT_THAT(Take(), ElementsAre(Pair(0, ErrorCode::NoResult)));
    EXPECT_EQ(visitors->GetCurPageNo(), 3u);
}

TEST_F(VisitorMgrTest, TakesThePageThatWasAskedForLast)
{
    visitors->FetchNextPage();
    AnswerPage(1, {1});
    visitors->FetchNextPage();
    visitors->RefetchCurPage();
    // Answers the older of two open requests. The refetch of page 1 came after it, so page 2 is
    // dropped and the current page stays 1.
    AnswerPage(2, {2});
    EXPECT_EQ(visitors->GetCurPageNo(), 1u);
    AnswerPage(1, {1});
    // While the user waits for a page, none is refreshed behind his back.
    visitors->FetchNextPage();
    const size_t before = server.Count(Command::GetRoomMemberUidList);
    // Page 1 holds one person out of 20, thin enough for a heartbeat to refresh it, so only the
    // open request for page 2 holds that back.
    Beat(1);
    EXPECT_EQ(server.Count(Command::GetRoomMemberUidList), before);
    AnswerPage(2, {2});
    EXPECT_EQ(visitors->GetCurPageNo(), 2u);
}

TEST_F(VisitorMgrTest, ShowsAPageStepByStep)
{
    visitors->FetchNextPage();
    AnswerPage(1, Numbers(1, 53), 3, 53, 60);
    // The uids alone raise no event, since there is nobody to show yet.
    EXPECT_THAT(Take(), IsEmpty());
    std::vector<int> batches;
    std::vector<size_t> shown;
    for (int i = 0; i < 4; ++i)
    {
        batches.push_back(AnswerRecords());
        shown.push_back(Shown().size());
        EXPECT_THAT(Take(), ElementsAre(Pair(1, 0)));
    }
    // Role holders go first in a batch of their own, then the rest at up to 20 at a time: 53
    // people with 3 role holders make 3, 20, 20 and 10. The list grows with each answer, to 3, 23,
    // 43 and 53.
    EXPECT_THAT(batches, ElementsAre(3, 20, 20, 10));
    EXPECT_THAT(shown, ElementsAre(3, 23, 43, 53));
    EXPECT_FALSE(server.IsAsked(Command::GetRoomMemberInfo));

    // The role holders are known by now, and so are the others who stay.
    visitors->RefetchCurPage();
    AnswerPage(1, Numbers(1, 50), 3, 50, 60);
    // Nobody new is on the page, so the event comes without a round of records. Uid 51 is no
    // longer listed and is forgotten.
    EXPECT_THAT(Take(), ElementsAre(Pair(1, 0)));
    EXPECT_THAT(Shown(), SizeIs(50));
    EXPECT_EQ(visitors->FindVisitor(51), nullptr);
}

TEST_F(VisitorMgrTest, FetchesTheRecordsOfMoreThanABatchOfRoleHolders)
{
    visitors->FetchNextPage();
    AnswerPage(1, Numbers(1, 25), 25, 25, 60);
    // The limit of 20 holds for role holders as well, so 25 of them take two requests.
    EXPECT_EQ(AnswerRecords(), 20);
    EXPECT_EQ(AnswerRecords(), 5);
    EXPECT_THAT(Shown(), SizeIs(25));
}

TEST_F(VisitorMgrTest, FetchesAPageAgainWhenABatchWasLost)
{
    visitors->FetchNextPage();
    AnswerPage(1, {1, 2}, 0, 2);
    // One millisecond past ten seconds the client has given the request up. The server can still
    // answer it, but the records are ignored.
    Clock::Advance(10001);
    AnswerRecords(); // too late
    EXPECT_THAT(Shown(), IsEmpty());
    Clock::Advance(1000);
    // The member sequence number is still 1, so it is the missing records, not news, that bring
    // the page back.
    Beat(1);
    AnswerPage(1, {1, 2}, 0, 2);
    AnswerRecords();
    EXPECT_THAT(Shown(), ElementsAre(1, 2));
}

TEST_F(VisitorMgrTest, AsksAgainForTheRecordOfAHostThatWasRefused)
{
    SeatHost(7, 2);
    server.Reply(Command::GetRoomMemberInfo, {}, 5);
    // Time alone does not repeat the refused request; the next heartbeat does. Once the record is
    // there, a further heartbeat asks for nothing.
    Clock::Advance(1000);
    EXPECT_FALSE(server.IsAsked(Command::GetRoomMemberInfo));
    Beat(1);
    AnswerRecords();
    EXPECT_NE(visitors->FindVisitor(7), nullptr);
    Beat(1);
    EXPECT_FALSE(server.IsAsked(Command::GetRoomMemberInfo));
}

TEST_F(VisitorMgrTest, AsksAFewTimesForEverybodyIfSomeAreRefusedForAnHour)
{
    visitors->FetchRoleVisitors();
    AnswerPage(1, Numbers(1, 30), 30);
    visitors->FetchNextPage();
    size_t asked = 0;
    // 720 heartbeats, 5 seconds apart, make the hour.
    for (int beat = 0; beat < 720; ++beat)
    {
        if (server.IsAsked(Command::GetRoomMemberUidList))
            AnswerPage(1, Numbers(31, 60), 0, 60);
        // Code 0 with an empty message is a success that brings no records, so both ways of
        // getting nothing take turns.
        for (const uint32_t code : {0u, 5u, 0u, 5u})
        {
            // Reply gives true only if a request was waiting, so the sum counts the requests for
            // records. One for each heartbeat would already make 720, far over the limit of 50.
            asked += server.Reply(Command::GetRoomMemberInfo, {}, code);
            Clock::Advance(0);
        }
        Clock::Advance(5000);
        Beat(1);
    }
    EXPECT_LE(asked, 50u);
}

TEST_F(VisitorMgrTest, TellsNothingOfAPageBeforeItsRecordsHaveCome)
{
    visitors->FetchNextPage();
    AnswerPage(1, {1, 2, 3}, 0, 23, 3);
    Push({}, {Record(3)});
    EXPECT_THAT(Take(), IsEmpty()) << "the list would be empty";
    server.Reply(Command::GetRoomMemberInfo, {}, 5);
    Clock::Advance(0);
    // The refusal ends the wait, so now the user is told, with page 0 and the code.
    EXPECT_THAT(Take(), ElementsAre(Pair(0, 5)));

    // Somebody leaves while the user tries again, and then turns the page.
    visitors->RefetchCurPage();
    Push({}, {Record(2)});
    EXPECT_THAT(Take(), IsEmpty());
    AnswerPage(1, {1}, 0, 21, 3);
    visitors->FetchNextPage();
    AnswerPage(2, {4, 5}, 0, 21, 3);
    // Two requests for records are open, one for uid 1 of page 1 and one for uids 4 and 5 of page
    // 2. The refusal goes to the older one, whose page has been left, so it must not be reported
    // as a failure of page 2.
    server.Reply(Command::GetRoomMemberInfo, {}, 5);
    Clock::Advance(0);
    EXPECT_THAT(Take(), IsEmpty()) << "that was the page before";
    AnswerRecords();
    EXPECT_THAT(Take(), ElementsAre(Pair(2, 0)));
    EXPECT_THAT(Shown(), ElementsAre(4, 5));
}

TEST_F(VisitorMgrTest, AsksAServerThatRefusesForAnHourAFewTimes)
{
    visitors->FetchNextPage();
    AnswerPage(1, {1, 2}, 0, 2);
    const size_t before = server.Count(Command::GetRoomMemberUidList);
    for (int second = 0; second < 3600; second += 5, Clock::Advance(5000))
    {
        // Refuses until no request is left, so the heartbeat below does not find one still open
        // that would hold back a refresh.
        while (server.Reply(Command::GetRoomMemberUidList, {}, 5))
            ;
        while (server.Reply(Command::GetRoomMemberInfo, {}, 5))
            ;
        // Sequence number 2 is newer than the page's 1, so each heartbeat gives a reason to
        // refresh.
        Beat(2);
    }
    // Allows 3 to 8 requests in the hour: the client must keep trying, but ever more rarely than
    // the 720 heartbeats would let it.
    EXPECT_THAT(server.Count(Command::GetRoomMemberUidList) - before,
                testing::AllOf(testing::Gt(2), testing::Lt(9)));
}

TEST_F(VisitorMgrTest, OrdersRoleHoldersByPeerageRoleAndWealth)
{
    const auto peerage = [this](uint64_t uid, uint32_t since, uint32_t level)
    {
        auto& privilege = *m_records[uid].mutable_user_privilege()->mutable_user_privilege();
        privilege.set_privilege_type(2);
        privilege.set_privilege_effective(1);
        privilege.set_privilege_level(level);
        privilege.set_privilege_time_effective(since);
    };
    constexpr uint32_t ranked = ZRRoleFlag::WealthRank;
    m_records = {{1, Record(1, ZRRoleFlag::Controller)},
                 {2, Record(2, ranked)},
                 {3, Record(3, ranked, 3)},
                 {4, Record(4, ZRRoleFlag::Host)},
                 {5, Record(5, ZRRoleFlag::SuperAdmin)},
                 {6, Record(6, ranked, 9)},
                 {7, Record(7, ranked, 2)},
                 {8, Record(8, ZRRoleFlag::Owner, 1)}};
    peerage(6, 1, 7);
    peerage(7, 1, 2);
    peerage(1, 2, 1);
    peerage(8, 5, 0);
    visitors->FetchNextPage();
    AnswerPage(1, {2, 1, 3, 4, 5, 6, 7, 8, 9}, 8);
    AnswerRecords();
    AnswerRecords();
    // A peerage comes first, the later one ahead: 1 with time 2 stands before 6 and 7 with time 1,
    // and there level 7 beats level 2, although 7 has the better wealth rank. Level 0 is no
    // peerage, so 8 is placed as owner, between the super admin 5 and the host 4. Of those with
    // wealth alone, 3 has a rank and 2 has none. 9 is no role holder and comes last.
    EXPECT_THAT(Shown(), ElementsAre(1, 6, 7, 5, 8, 4, 3, 2, 9));
}

TEST_F(VisitorMgrTest, FollowsWhoComesGoesAndChanges)
{
    visitors->FetchNextPage();
    AnswerPage(1, {1, 2, 3}, 1, 3, 4);
    AnswerRecords();
    AnswerRecords();
    Take();

    // The page has room for four people, but role holders are always added.
    Push({Record(4), Record(5), Record(6, ZRRoleFlag::Host), Record(2)});
    EXPECT_THAT(Take(), ElementsAre(Pair(1, 0)));
    // Host 6 takes the fourth place, ahead of 1, 2 and 3. The plain visitors 4 and 5 find no room
    // but can still be looked up, and 2, who is there already, is not added twice.
    EXPECT_THAT(Shown(), ElementsAre(6, 1, 2, 3));
    EXPECT_NE(visitors->FindVisitor(5), nullptr);
    Push({}, {Record(1), Record(5)});
    EXPECT_THAT(Shown(), ElementsAre(6, 2, 3));
    EXPECT_EQ(visitors->FindVisitor(5), nullptr);
    Push({}, {}, {Record(6), Record(3, ZRRoleFlag::Owner), Record(4)});
    // A change sorts the page anew: 3 rises as owner, and 6 falls behind 2 without the host role.
    // 4 changes too but is not brought onto the page, though a place is free.
    EXPECT_THAT(Shown(), ElementsAre(3, 2, 6));
    // The same news again.
    Push({Record(2), Record(3, ZRRoleFlag::Owner)}, {Record(1)});
    EXPECT_THAT(Shown(), ElementsAre(3, 2, 6));

    room->Exit();
    EXPECT_EQ(visitors->GetCurPageNo(), 0u);
    EXPECT_EQ(visitors->FindVisitor(3), nullptr);
}

TEST_F(VisitorMgrTest, PrefersAPushToAReplyThatItOvertook)
{
    visitors->FetchNextPage();
    AnswerPage(1, {1}, 0, 1);
    auto changed = Record(1);
    changed.set_name("New");
    Push({}, {}, {changed});
    // This reply still carries Nick1. It must not overwrite the pushed record, which is newer.
    AnswerRecords();
    EXPECT_EQ(visitors->FindVisitor(1)->GetNick(), u"New");
}

TEST_F(VisitorMgrTest, FindsNobodyWhoLeftBeforeTheRecordCame)
{
    visitors->FetchNextPage();
    AnswerPage(1, {1, 2}, 0, 2);
    Push({}, {Record(2)});
    // The batch was asked for before 2 left, so the reply still holds a record for 2, and that one
    // has to be dropped.
    AnswerRecords();
    EXPECT_NE(visitors->FindVisitor(1), nullptr);
    EXPECT_EQ(visitors->FindVisitor(2), nullptr);
}

TEST_F(VisitorMgrTest, KnowsAHostWhoGotUpBeforeTheRecordCame)
{
    m_records[7] = Record(7, ZRRoleFlag::Host);
    SeatHost(7, 2);
    // Leaving the seat is not leaving the room, so unlike somebody in the removed list, 7 is kept
    // when the record comes.
    SeatHost(0, 3);
    AnswerRecords();
    EXPECT_NE(visitors->FindVisitor(7), nullptr);
}

TEST_F(VisitorMgrTest, RefreshesAPageWhenItIsThinOrOld)
{
    struct Case
    {
        std::string_view what;
        uint32_t no;
        size_t uids;
        uint32_t total;
        uint64_t age;
        uint32_t stamp;
        bool isRefreshed;
    };
    // Of 20 places, 5 taken are few enough for a refresh at once and 6 are not. A full page needs
    // both a newer sequence number than its 1 and an age above the 10 second interval: 10000 ms is
    // not enough, 10001 ms is.
    const Case cases[] = {
        {"a third of a page", 1, 5, 60, 0, 1, true},           {"a little more", 1, 6, 60, 0, 1, false},
        {"an empty last page", 3, 0, 60, 0, 1, true},          {"nothing new", 1, 20, 60, 60000, 1, false},
        {"new, but just fetched", 1, 20, 60, 10000, 2, false}, {"new and old", 1, 20, 60, 10001, 2, true},
    };
    for (const Case& c : cases)
    {
        visitors->RefetchCurPage();
        AnswerPage(c.no, Numbers(1, c.uids), 0, c.total);
        if (c.uids)
            AnswerRecords();
        Clock::Advance(c.age);
        const size_t before = server.Count(Command::GetRoomMemberUidList);
        Beat(c.stamp);
        // The flag counts as 0 or 1, so a refresh must also be a single request.
        EXPECT_EQ(server.Count(Command::GetRoomMemberUidList) - before, c.isRefreshed) << c.what;
        // Closes the refresh, so that no open request is carried into the next case.
        if (c.isRefreshed)
            AnswerPage(1, {});
    }
}

TEST_F(VisitorMgrTest, FindsPeopleByNickAndUid)
{
    Push({Record(30), Record(3), Record(13), Record(self)});
    const auto uids = [](const ZRVisitors& found)
    {
        std::vector<uint64_t> uids;
        for (const auto& visitor : found)
            uids.push_back(visitor->GetUid());
        return uids;
    };
    // Nick13 has k1, not k3. The results come in order of uid, not of arrival, and the search is
    // case-sensitive.
    EXPECT_THAT(uids(visitors->SearchVisitorsByNick(u"k3")), ElementsAre(3, 30));
    // The user's own nick, Nick1001, would match as well but is left out.
    EXPECT_THAT(uids(visitors->SearchVisitorsByNick(u"Nick")), ElementsAre(3, 13, 30));
    EXPECT_THAT(uids(visitors->SearchVisitorsByNick(u"nick")), IsEmpty());
    EXPECT_THAT(uids(visitors->SearchVisitorsByNick(u"")), IsEmpty());
    // The user, the unknown 99 and the second 3 fall away.
    EXPECT_THAT(uids(visitors->FindVisitorsByUids(std::vector<uint64_t>{30, self, 3, 99, 3})),
                ElementsAre(3, 30));
}

TEST_F(VisitorMgrTest, ShowsBadgesForAsLongAsTheyLast)
{
    constexpr uint32_t sixtyDays = 60 * 86400;
    auto record = Record(1);
    auto& badges = *record.mutable_user_property_list()->mutable_badge_list();
    record.mutable_user_property_list()->set_uid(1);
    // This badge has no survival time and so does not run out.
    badges.add_infos()->set_badge_id(7);
    badges.add_infos()->set_survival_time(sixtyDays);
    Push({record});
    const auto visitor = visitors->FindVisitor(1);
    room->Exit();
    // 60 days are 5,184,000,000 ms, more than 32 bits hold, so the product is made in 64 bits. The
    // visitor is kept by the test's own pointer, and its badges still expire after the room has
    // been left.
    Clock::Advance(sixtyDays * 1000ull - 1);
    EXPECT_THAT(visitor->GetBadges(), SizeIs(2));
    Clock::Advance(1);
    ASSERT_THAT(visitor->GetBadges(), SizeIs(1));
    EXPECT_EQ(visitor->GetBadges()[0]->GetBadgeId(), 7u);
}

TEST_F(VisitorMgrTest, ForgetsThoseWhoAreNotShown)
{
    visitors->FetchNextPage();
    AnswerPage(1, {1}, 0, 1, 1);
    AnswerRecords();
    Push({Record(2), Record(3, ZRRoleFlag::Controller), Record(4)});
    Beat(1);
    EXPECT_NE(visitors->FindVisitor(2), nullptr);
    // Just over ten minutes. Uid 2 had no place on the page of one and is dropped, while 1 is
    // shown and 3 has a role.
    Clock::Advance(600'001);
    Beat(1);
    EXPECT_EQ(visitors->FindVisitor(2), nullptr);
    EXPECT_NE(visitors->FindVisitor(1), nullptr);
    EXPECT_NE(visitors->FindVisitor(3), nullptr);
}

TEST_F(VisitorMgrTest, AllowsWhatTheRolesAllow)
{
    constexpr uint64_t member = 10, controller = 11, host = 12, manager = 13, owner = 14, admin = 15,
                       stranger = 16;
    Push({Record(member), Record(controller, ZRRoleFlag::Controller), Record(host, ZRRoleFlag::Host),
          Record(manager, ZRRoleFlag::Manager), Record(owner, ZRRoleFlag::Owner),
          Record(admin, ZRRoleFlag::SuperAdmin)});
    const auto allows = [this](ZRUserAction action, uint64_t who, uint64_t whom)
    { return visitors->CheckPermission(action, who, whom); };
    using enum ZRUserAction;

    // Before the rights are known.
    EXPECT_TRUE(allows(KickOutRoom, member, owner));
    EXPECT_FALSE(allows(PrivateChat, member, member));
    GetRoomAuthInfoRsp rights;
    for (const ZRRoomRole role : {ZRRoomRole::Host, ZRRoomRole::Manager, ZRRoomRole::Controller})
    {
        AuthInfo& auth = *rights.add_auth_info_list();
        auth.set_role(uint32_t(role));
        auth.add_right_list(1);
        auth.add_right_list(5);
    }
    ASSERT_TRUE(server.Reply(Command::GetRoomAuthInfo, rights));
    Clock::Advance(0);

    struct Case
    {
        ZRUserAction action;
        uint64_t who;
        uint64_t whom;
        bool isAllowed;
    };
    // An actor needs the right and a target of lower standing: the manager may kick a host but not
    // another manager or the owner. The owner has no entry in the rights above and so may not
    // kick, while the super admin may without one. A stranger, of whom there is no record, is
    // refused nothing on either side. Uid 0 stands for no target.
    const Case cases[] = {
        {ViewProfile, member, member, true},      {PrivateChat, member, owner, true},
        {KickOutRoom, member, controller, false}, {KickOutRoom, manager, member, true},
        {KickOutRoom, manager, host, true},       {KickOutRoom, manager, manager, false},
        {KickOutRoom, manager, owner, false},     {ForbidSpeak, manager, member, false},
        {KickOutRoom, admin, owner, true},        {KickOutRoom, owner, member, false},
        {KickOutRoom, manager, stranger, true},   {KickOutRoom, stranger, owner, true},
        {ManageWaiting, controller, 0, true},     {ManageWaiting, member, 0, false},
        {KickOutRoom, host, member, false}, // not on the host seat
    };
    for (const Case& c : cases)
        EXPECT_EQ(allows(c.action, c.who, c.whom), c.isAllowed)
            << uint32_t(c.action) << " by " << c.who << " on " << c.whom;

    // The host role counts only on the host seat: the kick refused in the table is now allowed.
    SeatHost(host, 2);
    EXPECT_TRUE(allows(KickOutRoom, host, member));
    EXPECT_TRUE(allows(StartTruthGame, host, owner));
    EXPECT_EQ(visitors->FindVisitor(host)->GetRoleFlags(), ZRRoleFlag::Host | ZRRoleFlag::HostSeat);
    // Taking the seat asks for the host's record, although a push has already brought one.
    EXPECT_TRUE(server.IsAsked(Command::GetRoomMemberInfo));
}
