#include "Server/RoomServer.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Tests/Server/TestClient.h"
#include "VUdod_old/Protocol/favor.pb.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"
#include "VUdod_old/Protocol/memberList.pb.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::ElementsAre;

namespace
{
class RoomServerTest : public testing::Test
{
protected:
    static constexpr uint64_t ann = 1001, bob = 1002, host = 2001;

    RoomServerTest() { Clock::DriveByHand(); }

    uint32_t Heartbeat(TestClient& client, HeartbeatRsp* reply = nullptr)
    {
        HeartbeatReq request;
        request.set_room_id(room.Id());
        return client.Ask(Command::Heartbeat, request, reply);
    }

    GetRoomMemberUidListRsp Members(TestClient& client, uint32_t needType, uint32_t page)
    {
        GetRoomMemberUidListReq request;
        request.set_room_id(room.Id());
        request.set_need_type(needType);
        request.set_page_no(page);
        GetRoomMemberUidListRsp reply;
        EXPECT_EQ(client.Ask(Command::GetRoomMemberUidList, request, &reply), 0u);
        return reply;
    }

    template <class Change>
    static uint32_t Edit(TestClient& client, Change change)
    {
        EditUserInfoReq request;
        request.mutable_user_info()->set_seq(0);
        request.mutable_user_info()->set_uid(client.Uid());
        change(*request.mutable_user_info());
        return client.Ask(Command::EditUserInfo, request);
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    Server::Room& room = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
};
} // namespace

TEST_F(RoomServerTest, TellsNewcomersTheRoomAndTheOthersOfThem)
{
    TestClient first(server, ann);
    TestClient second(server, bob);
    ASSERT_EQ(first.Enter(room), 0u);
    const auto own = first.Take<MemberInfoListPush>(Push::MemberInfoList);
    ASSERT_EQ(own.size(), 1u) << "the answer has no record of the newcomer";
    ASSERT_EQ(own[0].change_member_list_size(), 1);
    EXPECT_EQ(own[0].change_member_list(0).uid(), ann);
    EnterRoomRsp reply;
    ASSERT_EQ(second.Enter(room, &reply), 0u);
    EXPECT_EQ(reply.room_info().room_id(), room.Id());
    EXPECT_EQ(reply.room_info().show_no(), 888u);
    EXPECT_EQ(reply.room_info().value_2(), 2u);
    EXPECT_EQ(reply.dating_info().vip_users_size(), 9);

    Clock::Advance(0);
    const auto toFirst = first.Take<MemberInfoListPush>(Push::MemberInfoList);
    ASSERT_EQ(toFirst.size(), 2u);
    ASSERT_EQ(toFirst[0].add_member_list_size(), 1);
    EXPECT_EQ(toFirst[0].add_member_list(0).uid(), bob);
    EXPECT_EQ(second.Take<MemberInfoListPush>(Push::MemberInfoList).size(), 1u);

    ExitRoomReq exit;
    exit.set_room_id(room.Id());
    exit.set_uid(bob);
    EXPECT_EQ(second.Ask(Command::ExitRoom, exit), 0u);
    EXPECT_EQ(first.Take<MemberInfoListPush>(Push::MemberInfoList)[0].del_member_list(0).uid(), bob);
    EXPECT_TRUE(second.Take<MemberInfoListPush>(Push::MemberInfoList).empty());

    EnterRoomReq byId;
    byId.set_room_id(room.Id());
    byId.set_uid(bob);
    byId.set_value_3(0);
    byId.set_value_4(0);
    ASSERT_EQ(second.Ask(Command::EnterRoom, byId, &reply), 0u);
    EXPECT_EQ(reply.room_info().show_no(), 888u) << "the client does not know it yet";
}

TEST_F(RoomServerTest, ListsRoleHoldersFirstPageByPage)
{
    for (uint64_t uid = 1; uid <= 44; ++uid)
        server.Enter(server.AddUser(uid, std::to_string(uid), GENDER_FEMALE), room);
    TestClient client(server, ann);
    ASSERT_EQ(client.Enter(room), 0u);
    room.Sit(44, 5);
    room.SetRole(*server.FindUser(7), USER_TYPE_OWNER);

    const auto first = Members(client, 0, 0);
    EXPECT_EQ(first.page_no(), 1u);
    EXPECT_EQ(first.total_count(), 45u);
    EXPECT_EQ(first.role_count(), 2u);
    EXPECT_EQ(first.uid_list_size(), 20);
    EXPECT_EQ(first.uid_list(0), 7u);
    EXPECT_EQ(first.uid_list(1), 44u);
    EXPECT_EQ(first.uid_list(2), 1u);
    const auto last = Members(client, 0, 9);
    EXPECT_EQ(last.page_no(), 3u);
    EXPECT_EQ(last.role_count(), 0u);
    EXPECT_THAT(last.uid_list(), ElementsAre(40, 41, 42, 43, ann));
    EXPECT_THAT(Members(client, 1, 0).uid_list(), ElementsAre(7, 44));

    HeartbeatRsp before, after;
    Heartbeat(client, &before);
    server.Leave(*server.FindUser(44));
    Heartbeat(client, &after);
    EXPECT_GT(after.member_seq(), before.member_seq());
    EXPECT_GT(after.dating_seq(), before.dating_seq());
    EXPECT_EQ(after.male_waiting_seq(), before.male_waiting_seq());
    EXPECT_THAT(Members(client, 1, 0).uid_list(), ElementsAre(7));
}

TEST_F(RoomServerTest, KeepsThePlaceOfASilentClientForThreeHeartbeats)
{
    auto client = std::make_unique<TestClient>(server, ann);
    ASSERT_EQ(client->Enter(room), 0u);
    Clock::Advance(14000);
    EXPECT_EQ(Heartbeat(*client), 0u);
    client->Disconnect();
    Clock::Advance(14000);
    EXPECT_TRUE(room.Has(ann));
    Clock::Advance(10000);
    EXPECT_FALSE(room.Has(ann));

    // The connection is back, and the client knows nothing of all this.
    client = std::make_unique<TestClient>(server, ann);
    EXPECT_EQ(Heartbeat(*client), 0u);
    EXPECT_TRUE(room.Has(ann));
}

TEST_F(RoomServerTest, ClosesTheOlderConnectionOfAUser)
{
    TestClient old(server, ann);
    TestClient young(server, ann);
    EXPECT_TRUE(old.IsClosed());
    EXPECT_FALSE(young.IsClosed());
    EXPECT_EQ(young.Enter(room), 0u);
}

TEST_F(RoomServerTest, GivesNobodyANameThatIsTakenButNewcomersKeepTheirs)
{
    server.AddUser(bob, "Bob", GENDER_MALE);
    server.AddUser(ann, "", GENDER_FEMALE).isNew = true;
    TestClient client(server, ann);
    const auto rename = [&](const char* name)
    { return Edit(client, [=](UserInfo& profile) { profile.set_name(name); }); };
    EXPECT_EQ(rename("Bob"), 0u);
    EXPECT_EQ(rename("Bob"), 0u) << "each edit of the profile has the name";
    EXPECT_EQ(rename("Ann"), 0u);
    EXPECT_EQ(rename("Bob"), ErrorCode::NameAlreadyExists);
}

TEST_F(RoomServerTest, LetsWhoeverChangesGenderWaitOnTheOtherList)
{
    TestClient client(server, ann);
    ASSERT_EQ(client.Enter(room), 0u);
    ASSERT_TRUE(room.Wait(ann, 1));
    ASSERT_EQ(room.Waiting(GENDER_MALE).size(), 1);
    EXPECT_EQ(Edit(client, [](UserInfo& profile) { profile.set_gender(GENDER_FEMALE); }), 0u);
    EXPECT_EQ(room.Waiting(GENDER_MALE).size(), 0);
    ASSERT_EQ(room.Waiting(GENDER_FEMALE).size(), 1);
    EXPECT_EQ(room.Waiting(GENDER_FEMALE)[0].mic_flag(), 1u);
}

// Clients leave a required field of these requests out.
TEST_F(RoomServerTest, KeepsEachUsersFavouriteRooms)
{
    TestClient first(server, ann), second(server, bob);
    const auto favourites = [](TestClient& client)
    {
        FavoriteRoomListReq request;
        request.set_uid(client.Uid());
        FavoriteRoomListRsp reply;
        EXPECT_EQ(client.Ask(Command::GetFavoriteRooms, request, &reply), 0u);
        return reply.room_id_list();
    };
    FavorRoomReq request;
    request.set_uid(ann);
    request.set_room_id(room.Id());
    EXPECT_EQ(first.Ask(Command::FavorRoom, request), 0u);
    EXPECT_EQ(first.Ask(Command::FavorRoom, request), 0u);
    EXPECT_EQ(second.Ask(Command::UnfavorRoom, request), Server::Refusal::BadRequest);
    EXPECT_THAT(favourites(first), ElementsAre(room.Id()));
    EXPECT_THAT(favourites(second), ElementsAre());
    EXPECT_EQ(first.Ask(Command::UnfavorRoom, request), 0u);
    EXPECT_THAT(favourites(first), ElementsAre());
}
