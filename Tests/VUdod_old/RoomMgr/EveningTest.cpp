#include "Platform/Core/Text.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Server/People.h"
#include "Tests/Fixtures/Heap.h"
#include "Tests/Fixtures/HostTest.h"
#include "Tests/Fixtures/NoisyServer.h"
#include "Tests/Server/TestClient.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomNotice.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"
#include "ZRMain_old/Module.h"

#include <google/protobuf/stubs/logging.h>
#include <sstream>

using namespace mavu::love;

namespace
{
constexpr uint64_t self = 1001;
constexpr uint64_t second = 1000;
constexpr uint64_t minute = 60 * second;

// Another evening at each repetition:
//     VUdod_oldTests --gtest_filter='EveningTest.*' --gtest_shuffle --gtest_repeat=1000
uint32_t Seed() { return 1 + uint32_t(testing::UnitTest::GetInstance()->random_seed()); }

// A room full of people, with one client in it whose model has to be the server's state.
class EveningTest : public HostTest
{
protected:
    EveningTest() : HostTest(DllGetClassObject)
    {
        server.behind = &line;
        for (uint64_t uid = 2001; uid <= 2070; ++uid)
        {
            people.push_back(&roomServer.AddUser(uid, "Nick" + std::to_string(uid),
                                                 uid % 2 ? GENDER_MALE : GENDER_FEMALE));
            if (uid % 2)
                roomServer.Enter(*people.back(), there);
        }
    }

    bool IsIn() const { return room->GetRoomState() == ZRRoomState::In; }

    void Enter()
    {
        room->Enter(0, 0, 0);
        Clock::Advance(second);
        ASSERT_TRUE(IsIn());
        room->GetRoomNotice()->GetNotice();
        room->GetVisitorMgr()->RefetchCurPage();
    }

    // Somebody comes or goes, waits, sits down, chooses …
    void Happen()
    {
        Server::User& user = *people[Roll(people.size())];
        const int32_t seatNo = int32_t(Roll(9));
        const uint64_t guest = there.Dating().vip_users(seatNo).uid();
        switch (Roll(14))
        {
        case 0:
        case 1:
        case 2: return user.room ? roomServer.Leave(user) : roomServer.Enter(user, there);
        case 3: return void(there.Wait(user.Uid(), uint32_t(Roll(2))));
        case 4: return there.StopWaiting(user.Uid());
        case 5:
        case 6:
        case 7: return void(there.Sit(Roll(9) ? user.Uid() : self, seatNo));
        case 8: return there.StandUp(guest);
        case 9: return there.SetVoice(guest, Roll(2));
        case 10: return there.SetLover(guest, user.Uid());
        case 11: return there.SetLevel(guest, ++m_growing);
        case 12: return there.SetStage(Server::NextStage(there.Dating().dating_stage()));
        default:
            there.SetRole(user, Roll(4) ? USER_TYPE_USER : USER_TYPE(1 + Roll(6)));
            roomServer.Get<Server::NoticeFeature>().Publish(there, user.Uid(), std::to_string(++m_growing));
        }
    }
    void Live(int changes, uint64_t longestPause)
    {
        for (; changes > 0; --changes)
        {
            Happen();
            Clock::Advance(Roll(longestPause));
        }
    }

    // After some quiet the client knows what the server knows.
    void ExpectSameState()
    {
        Clock::Advance(30 * second);
        ASSERT_EQ(IsIn(), there.Has(self));
        if (!IsIn())
            return;
        EXPECT_EQ(ClientState(), ServerState());
    }

    // The server only raises levels and the numbers of notices. A client that shows a lower one than before
    // has taken old news for new.
    void ExpectNoOldNews()
    {
        const auto expectGrowth = [this](uint64_t key, uint32_t value)
        {
            if (!value)
                return;
            EXPECT_GE(value, m_shown[key]);
            m_shown[key] = value;
        };
        const std::u16string notice = room->GetRoomNotice()->GetContent();
        expectGrowth(0, Util::Text::ToNumber<uint32_t>(notice).value_or(0));
        if (const auto seats = room->GetDatingList())
            for (const auto& seat : seats->GetAllSeats())
                if (const auto user = seat->GetUser())
                    expectGrowth(user->GetUid(), seat->GetDatingLevel());
    }

    size_t Roll(size_t count) { return Server::Roll(m_dice, count); }

    std::vector<Server::User*> people;

    NoisyServer line{roomServer, Seed()};
    Server::Room& there = roomServer.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
    const ComPtr<IZRRoom> room = Util::Core::GetService<IZRRoomMgr>()->GetRoomByShowNo(888);

private:
    std::mt19937 m_dice{Seed()};
    uint32_t m_growing = 0;
    std::map<uint64_t, uint32_t> m_shown;
    google::protobuf::LogSilencer m_silence; // the library reports what the noise breaks

    std::string ClientState()
    {
        std::ostringstream state;
        state << "people " << room->GetUserCount() << "\n";
        const auto seats = room->GetDatingList();
        state << "stage " << uint32_t(seats->GetDatingStageNo()) << "\n";
        for (const auto& seat : seats->GetAllSeats())
        {
            const auto user = seat->GetUser();
            state << "seat " << uint32_t(seat->GetSeatType()) << " " << seat->GetId() << ": "
                  << (user ? user->GetUid() : 0) << " voice " << seat->GetAudioAuth() << " lover "
                  << seat->GetLoverUserId() << " level " << seat->GetDatingLevel() << "\n";
        }
        for (const auto& user : room->GetWaitingList()->GetUsers(ZRWaitingType::Both))
            state << "waits " << user->GetUid() << " " << user->GetWaitingFlag() << "\n";
        state << "notice " << Util::Convert::Utf8FromWS(room->GetRoomNotice()->GetContent()) << "\n";
        std::vector<std::string> roleHolders;
        std::vector<std::string> others;
        for (const auto& visitor : room->GetVisitorMgr()->GetVisitorList())
            (visitor->GetRoleFlags() ? roleHolders : others)
                .push_back(Line(visitor->GetUid(), Util::Convert::Utf8FromWS(visitor->GetNick()),
                                visitor->GetRoleFlags()));
        return state.str() + Page(roleHolders, others);
    }

    std::string ServerState()
    {
        std::ostringstream state;
        state << "people " << there.Count() << "\n";
        state << "stage " << there.Dating().dating_stage() << "\n";
        const auto write = [&](const VipUser& seat)
        {
            state << "seat " << seat.seat_type() << " " << seat.seat_no() << ": " << seat.uid() << " voice "
                  << seat.mic_status() << " lover " << seat.love_uid() << " level " << seat.dating_level_new()
                  << "\n";
        };
        // The host comes first in the record, and last on the client.
        const auto& seats = there.Dating().vip_users();
        std::for_each(seats.begin() + 1, seats.end(), write);
        write(seats[0]);
        for (const auto* users : {&there.Waiting().male_users(), &there.Waiting().female_users()})
            for (const WaitingUser& user : *users)
                state << "waits " << user.uid() << " " << user.mic_flag() << "\n";
        state << "notice " << roomServer.Get<Server::NoticeFeature>().NoticeOf(there).content() << "\n";
        std::vector<std::string> roleHolders;
        std::vector<std::string> others;
        const size_t first = (std::max(room->GetVisitorMgr()->GetCurPageNo(), 1u) - 1) * 20;
        for (const uint64_t uid : there.List().Range(first, 20))
        {
            const MemberInfo record = there.Record(*roomServer.FindUser(uid));
            (record.role_flags() ? roleHolders : others)
                .push_back(Line(uid, record.name(), record.role_flags()));
        }
        return state.str() + Page(roleHolders, others);
    }

    static std::string Line(uint64_t uid, const std::string& name, uint32_t flags)
    {
        return "member " + std::to_string(uid) + " " + name + " " + std::to_string(flags) + "\n";
    }
    // The client has an order of its own for role holders.
    static std::string Page(std::vector<std::string>& roleHolders, const std::vector<std::string>& others)
    {
        std::ranges::sort(roleHolders);
        std::string page;
        for (const auto* lines : {&std::as_const(roleHolders), &others})
            for (const std::string& line : *lines)
                page += line;
        return page;
    }
};
} // namespace

TEST_F(EveningTest, EndsWithTheServersState)
{
    constexpr uint64_t admin = 1999;
    Server::User& administrator = roomServer.AddUser(admin, "Admin", GENDER_FEMALE);
    there.SetRole(administrator, USER_TYPE_SUPER_ADMIN);
    roomServer.Enter(administrator, there);
    TestClient adminClient(roomServer, admin);

    const std::function<void()> mishaps[] = {
        [&] // removed, and not let in again for a while
        {
            AdminOperationReq request;
            request.set_room_id(there.Id());
            request.set_uid(self);
            EXPECT_EQ(adminClient.Ask(Command::KickOutRoom, request), 0u);
            ExpectSameState();
            room->Enter(0, 0, 0);
            Clock::Advance(second);
            EXPECT_EQ(room->GetRequestResult(ZRRoomRequest::Enter), ErrorCode::KickedOut);
            Clock::Advance(20 * minute);
            Enter();
        },
        [&] // out of reach for longer than the server waits
        {
            server.Refuse();
            Live(40, 2 * second);
            server.Refuse(false);
        },
        [&] { server.Close(); },
        [&] // answers that never come
        {
            constexpr uint32_t commands[] = {Command::GetRoomMemberInfo, Command::GetRoomMemberUidList,
                                             Command::GetWaitingList, Command::GetEssentialDatingInfo};
            for (const uint32_t command : commands)
                server.Hold(command);
            room->GetVisitorMgr()->RefetchCurPage();
            Live(40, 2 * second);
            for (const uint32_t command : commands)
                server.LetGo(command);
        },
        [&] // away for a while
        {
            room->Exit();
            Live(20, 3 * second);
            ExpectSameState();
            Enter();
        },
        [&] { room->GetVisitorMgr()->FetchNextPage(); },
    };

    Enter();
    for (int i = 0; i < 12 && !HasFailure(); ++i)
    {
        Live(200, 3 * second);
        ExpectSameState();
        mishaps[Roll(std::size(mishaps))]();
    }
    room->Exit();
    ExpectSameState();
}

TEST_F(EveningTest, RecoversFromANoisyLine)
{
    for (int i = 0; i < 12 && !HasFailure(); ++i)
    {
        line.noise = NoisyServer::Bad;
        for (int changes = 0; changes < 200; ++changes)
        {
            if (room->GetRoomState() == ZRRoomState::Out)
                room->Enter(0, 0, 0);
            else if (!Roll(100))
                room->Exit();
            if (!Roll(10))
                room->GetVisitorMgr()->FetchNextPage();
            Live(1, 3 * second);
            ExpectNoOldNews();
        }
        line.noise = NoisyServer::None;
        // What is under way ends by itself.
        Clock::Advance(30 * second);
        if (!IsIn())
            Enter();
        room->GetRoomNotice()->GetNotice();
        room->GetVisitorMgr()->RefetchCurPage();
        ExpectSameState();
    }
}

TEST_F(EveningTest, OutlivesDamagedMessages)
{
    for (int i = 0; i < 12 && !HasFailure(); ++i)
    {
        Enter();
        line.noise = NoisyServer::Damaged | NoisyServer::Lost | NoisyServer::Late | NoisyServer::Doubled;
        Live(200, 3 * second);
        line.noise = NoisyServer::None;
        Clock::Advance(30 * second);
        room->Exit();
        Clock::Advance(second);
        EXPECT_EQ(room->GetRoomState(), ZRRoomState::Out);
    }
}

TEST(DayTest, LeavesMemoryWhereItWasAfterAnHour)
{
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizer has a heap of its own";
#endif
    Clock::DriveByHand();
    const OwnFolder folder;
    AsyncTask::MessageLoop loop;
    RoomServer server;
    HostClient host({}, DllGetClassObject, server);
    Server::Room& there = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
    std::vector<Server::User*> people;
    for (uint64_t uid = 2001; uid <= 2100; ++uid)
        people.push_back(&server.AddUser(uid, "Nick", uid % 2 ? GENDER_MALE : GENDER_FEMALE));
    const auto room = Util::Core::GetService<IZRRoomMgr>()->GetRoomByShowNo(888);
    room->Enter(0, 0, 0);
    Clock::Advance(second);
    room->GetVisitorMgr()->FetchNextPage();

    // Everybody comes, waits, sits down and goes, over and over.
    const auto memoryAfter = [&](int hours)
    {
        for (int seconds = hours * 3600; seconds > 0; --seconds)
        {
            Server::User& user = *people[size_t(seconds) % people.size()];
            if (!user.room)
                server.Enter(user, there);
            else if (there.SeatOf(user.Uid()))
                server.Leave(user);
            else if (there.IsWaiting(user.Uid()))
                there.Sit(user.Uid(), seconds % 9);
            else
                there.Wait(user.Uid(), 0);
            Clock::Advance(second);
        }
        return HeapInUse();
    };
    const size_t afterAnHour = memoryAfter(1);
    const size_t afterADay = memoryAfter(23);
    EXPECT_EQ(room->GetRoomState(), ZRRoomState::In);
    EXPECT_LT(afterADay, afterAnHour + afterAnHour / 100);
}
