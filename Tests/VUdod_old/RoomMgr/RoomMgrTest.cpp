#include "Platform/Core/EventSource.h"
#include "Tests/VUdod_old/RoomMgr/RoomTest.h"
#include "VUdod_old/Protocol/favor.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::ElementsAre;

TEST_F(RoomTest, IsOneObjectUnderBothItsNumbers)
{
    EXPECT_EQ(rooms->GetRoomByShowNo(showNo).Get(), room.Get());
    EXPECT_EQ(rooms->FindRoom(roomId), nullptr);
    const auto other = rooms->GetRoom(777);
    EXPECT_EQ(rooms->GetRoom(777).Get(), other.Get());
    const auto forgotten = rooms->GetRoom(roomId);
    EXPECT_NE(forgotten.Get(), room.Get());
    Enter();
    EXPECT_EQ(rooms->GetRoom(roomId).Get(), room.Get());
    EXPECT_EQ(rooms->FindRoomByShowNo(showNo).Get(), room.Get());
    EXPECT_EQ(rooms->FindRoomByShowNo(777), nullptr);
}

TEST_F(RoomTest, FollowsTheFavouritesOnTheServer)
{
    std::vector<std::pair<char, uint32_t>> ends;
    EventSink<IZRRoomMgrEvt> events;
    events->OnRequestFavorListCallback = [&](IZRRoomMgr*, uint32_t code) { ends.emplace_back('?', code); };
    events->OnFavorRoomCallback = [&](IZRRoomMgr*, uint32_t code) { ends.emplace_back('+', code); };
    events->OnUnFavorRoomCallback = [&](IZRRoomMgr*, uint32_t code) { ends.emplace_back('-', code); };
    events.SetEvtSrc(rooms);
    const auto finish = [&](uint32_t command, std::string_view bytes = {}, uint32_t code = 0)
    {
        EXPECT_TRUE(server.Reply(command, bytes, code));
        Clock::Advance(0);
        return std::exchange(ends, {});
    };
    constexpr uint64_t big = 1ull << 40;

    FavoriteRoomListRsp list;
    list.set_value_1(0);
    list.add_room_id_list(big);
    list.add_room_id_list(big);
    list.add_room_id_list(2);
    rooms->RequestFavorList();
    EXPECT_THAT(finish(Command::GetFavoriteRooms, list.SerializeAsString()), ElementsAre(std::pair('?', 0)));
    EXPECT_TRUE(rooms->IsFavorRoom(big));

    // A list that is refused or cannot be read leaves the old one.
    rooms->RequestFavorList();
    EXPECT_THAT(finish(Command::GetFavoriteRooms, {}, 5), ElementsAre(std::pair('?', 5)));
    rooms->RequestFavorList();
    EXPECT_THAT(finish(Command::GetFavoriteRooms, "no message"),
                ElementsAre(std::pair('?', ErrorCode::NoResult)));
    EXPECT_TRUE(rooms->IsFavorRoom(2));

    rooms->UnFavorRoom(big);
    EXPECT_TRUE(rooms->IsFavorRoom(big));
    EXPECT_THAT(finish(Command::UnfavorRoom), ElementsAre(std::pair('-', 0)));
    EXPECT_FALSE(rooms->IsFavorRoom(big));
    rooms->FavorRoom(big);
    EXPECT_THAT(finish(Command::FavorRoom, {}, 5), ElementsAre(std::pair('+', 5)));
    EXPECT_FALSE(rooms->IsFavorRoom(big));
    rooms->FavorRoom(big);
    EXPECT_THAT(finish(Command::FavorRoom), ElementsAre(std::pair('+', 0)));
    EXPECT_TRUE(rooms->IsFavorRoom(big));

    // Of two at a time, the first is answered last.
    rooms->FavorRoom(3);
    rooms->UnFavorRoom(2);
    finish(Command::UnfavorRoom);
    finish(Command::FavorRoom);
    Clock::Advance(1000);
    list.set_room_id_list(2, 3);
    finish(Command::GetFavoriteRooms, list.SerializeAsString());
    EXPECT_TRUE(rooms->IsFavorRoom(3));
    EXPECT_FALSE(rooms->IsFavorRoom(2));
}
