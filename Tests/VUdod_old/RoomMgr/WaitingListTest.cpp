/*
 * Checks the male and female waiting lists of a room, which the client gets by pushes, by its own
 * requests and after heartbeats that announce a newer one. Each list has its own sequence number
 * and is replaced or asked for independently of the other. The fixture logs one flag for each
 * event, true for success, and Take lets the client work before it empties that log.
 */
#include "Platform/Core/EventSource.h"
#include "Tests/VUdod_old/RoomMgr/RoomTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "VUdod_old/Protocol/push.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class WaitingListTest : public InRoomTest
{
protected:
    WaitingListTest()
    {
        m_events->OnWaitingList = [this](bool succeeded) { m_ends.push_back(succeeded); };
        m_events.SetEvtSrc(list);
    }

    static WaitingInfo Lists(uint32_t maleSeq, const std::vector<uint64_t>& male, uint32_t femaleSeq,
                             const std::vector<uint64_t>& female)
    {
        WaitingInfo info;
        info.set_male_seq(maleSeq);
        info.set_female_seq(femaleSeq);
        for (const uint64_t uid : male)
            info.add_male_users()->set_uid(uid);
        for (const uint64_t uid : female)
            info.add_female_users()->set_uid(uid);
        return info;
    }
    // Gives back the events that this push caused, along with those not yet taken.
    std::vector<bool> Push(const WaitingInfo& info)
    {
        DatingInfoPush push;
        push.set_room_id(roomId);
        *push.mutable_waiting_info() = info;
        server.Push(Push::DatingInfo2, push);
        return Take();
    }
    std::vector<bool> Take()
    {
        Clock::Advance(0);
        return std::exchange(m_ends, {});
    }
    std::vector<uint64_t> Uids(ZRWaitingType type)
    {
        std::vector<uint64_t> uids;
        for (const auto& user : list->GetUsers(type))
            uids.push_back(user->GetUid());
        // Each look at a list also checks that the count agrees with it.
        EXPECT_EQ(list->GetCount(type), uids.size());
        return uids;
    }

    const ComPtr<IZRWaitingList> list = room->GetWaitingList();

private:
    // Above the sink, whose handler writes here, so that it is destroyed later.
    std::vector<bool> m_ends;
    EventSink<IZRWaitingListEvt> m_events;
};
} // namespace

TEST_F(WaitingListTest, ReplacesEachListByANewerOne)
{
    // Uid 0 is nobody and is skipped.
    EXPECT_THAT(Push(Lists(5, {1, 0, 2}, 5, {3})), ElementsAre(true));
    EXPECT_THAT(Uids(ZRWaitingType::Male), ElementsAre(1, 2));
    EXPECT_THAT(Uids(ZRWaitingType::Both), ElementsAre(1, 2, 3));
    EXPECT_EQ(list->GetUsers(ZRWaitingType::Female)[0]->GetGender(), ZRGender::Female);
    // Male 5 is not newer than 5, and female 4 is older, so nothing changes and there is no event.
    EXPECT_THAT(Push(Lists(5, {9}, 4, {9})), IsEmpty());
    // Only the male number rises, so 2 replaces 1 and 2, while female 3 stays despite the 9 sent
    // along.
    EXPECT_THAT(Push(Lists(6, {2}, 5, {9})), ElementsAre(true));
    EXPECT_THAT(Uids(ZRWaitingType::Both), ElementsAre(2, 3));
    // An empty list with a newer number clears the old one: 3 goes, and male 2 stays because 6 was
    // already known.
    EXPECT_THAT(Push(Lists(6, {}, 6, {})), ElementsAre(true));
    EXPECT_THAT(Uids(ZRWaitingType::Both), ElementsAre(2));
}

TEST_F(WaitingListTest, AsksOnceAndTellsOfFailures)
{
    // The first request is the room's own.
    EXPECT_EQ(list->RequestWaitingList(), E_FAIL);
    server.Reply(Command::GetWaitingList, {}, 5);
    EXPECT_THAT(Take(), ElementsAre(false));
    EXPECT_EQ(list->RequestWaitingList(), S_OK);
    // At exactly ten seconds the request has failed, so a new one is allowed and the late answer
    // is ignored.
    Clock::Advance(10000);
    EXPECT_THAT(Take(), ElementsAre(false));
    server.Reply(Command::GetWaitingList); // too late
    EXPECT_THAT(Take(), IsEmpty());

    EXPECT_EQ(list->RequestWaitingList(), S_OK);
    GetWaitingListRsp reply;
    *reply.mutable_waiting_info() = Lists(1, {1}, 1, {});
    server.Reply(Command::GetWaitingList, reply);
    EXPECT_THAT(Take(), ElementsAre(true));
    EXPECT_THAT(Uids(ZRWaitingType::Male), ElementsAre(1));
}

TEST_F(WaitingListTest, FetchesTheListThatIsNew)
{
    Push(Lists(5, {}, 5, {}));
    // Closes the room's own request, which would otherwise block the ones below.
    server.Reply(Command::GetWaitingList);
    auto news = NoNews();
    news.set_male_waiting_seq(5);
    news.set_female_waiting_seq(6);
    Beat(news);
    const auto request = server.Asked<GetWaitingListReq>(Command::GetWaitingList);
    // The client has 5 for both lists, so of the announced 5 and 6 only the female one is new.
    EXPECT_EQ(request.need_male(), 0u);
    EXPECT_EQ(request.need_female(), 1u);
    // The other list is still free to be asked for.
    EXPECT_EQ(list->RequestWaitingList(), S_OK);
    // Now both lists are being asked for, and nothing is left to request.
    EXPECT_EQ(list->RequestWaitingList(), E_FAIL);
}
