/*
 * Asks for the guide data of users in the demo's two rooms and checks what the client's role and
 * the room change in the reply. One client goes through both rooms: it is an admin with an
 * interval of 86400 in the side room, then the owner with an interval of 0 in the main room.
 */
#include "Platform/Core/MessageLoop.h"
#include "Server/Demo.h"
#include "Tests/Server/TestClient.h"
#include "VUdod_old/Protocol/ZrLoveUserInfo.pb.h"

#include <gtest/gtest.h>

using namespace mavu::love;
using namespace Server;

TEST(ServerGuidesTest, TheMainRoomIsTheLeadersOwnAndTheSideRoomAdvertisesTheLiveApp)
{
    AsyncTask::MessageLoop loop;
    RoomServer server({.isHost = true, .hasGuides = true});
    const Demo demo(server, 1001, false);
    TestClient client(server, 1001);
    const std::tuple<uint32_t, USER_TYPE, uint64_t> rooms[] = {{Demo::sideRoom, USER_TYPE_ADMIN, 86400},
                                                               {Demo::mainRoom, USER_TYPE_OWNER, 0}};
    for (const auto& [showNo, role, interval] : rooms)
    {
        Room& room = *server.FindRoomByShowNo(showNo);
        server.Enter(*server.FindUser(1001), room);
        EXPECT_EQ(room.Role(1001), role);

        corvane::im::bj::BatchGetUserFlickInfoReq request;
        for (const uint64_t uid : {uint64_t(1001), uint64_t(5), room.crowd->Host().Uid()})
            request.add_user_id_list(uid);
        corvane::im::bj::BatchGetUserFlickInfoRsp reply;
        ASSERT_EQ(client.Ask(Command::BatchGetUserFlickInfo, request, &reply), 0u);
        // Presence is checked apart from the value, since a field left out would also read as 0,
        // the main room's interval.
        EXPECT_TRUE(reply.has_guide_frequency() && reply.has_privilege_frequency())
            << "a client keeps the last";
        EXPECT_EQ(reply.guide_frequency(), interval);
        EXPECT_EQ(reply.privilege_frequency(), interval);
        // Three users are asked about, but two entries come back.
        ASSERT_EQ(reply.user_info_list_size(), 2);
        EXPECT_TRUE(reply.user_info_list(0).in_white_list() && !reply.user_info_list(0).exist());
        EXPECT_TRUE(reply.user_info_list(1).exist());
    }
}
