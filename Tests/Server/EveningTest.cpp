#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Crowd.h"
#include "Tests/Server/TestClient.h"
#include "VUdod_old/Protocol/AllMessages.h"

#include <deque>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <set>

using namespace mavu::love;
using google::protobuf::LogSilencer;
using Server::NextStage;

namespace
{
struct AnyCommand
{
    template <class Request, class Reply>
    AnyCommand(const CommandOf<Request, Reply>& command) : number(command)
    {
        if constexpr (!std::is_void_v<Reply>)
            reply = std::make_shared<Reply>();
    }

    uint32_t number;
    std::shared_ptr<google::protobuf::MessageLite> reply; // into which replies are read
};
const AnyCommand allCommands[] = {
#define COMMAND(name, ...) Command::name,
#include "VUdod_old/Protocol/Commands.inc"
};

class EveningTest : public testing::Test
{
protected:
    EveningTest() { Clock::DriveByHand(); }

    // What holds at every moment, whoever does what.
    void CheckRoom()
    {
        std::set<uint64_t> placed;
        const auto place = [&](uint64_t uid)
        {
            EXPECT_TRUE(placed.insert(uid).second) << uid << " is in two places";
            EXPECT_TRUE(room.Has(uid)) << uid << " has a place and is not in the room";
        };
        const EssentialDatingInfo& dating = room.Dating();
        EXPECT_EQ(dating.vip_users_size(), 9);
        for (const VipUser& seat : dating.vip_users())
            if (seat.uid())
                place(seat.uid());
            else
                EXPECT_FALSE(seat.mic_status() || seat.video_status() || seat.love_uid() ||
                             seat.dating_level_new())
                    << "an empty seat keeps something";
        for (const VipUser& seat : dating.vip_users())
            EXPECT_TRUE(!seat.love_uid() || room.IsGuest(seat.love_uid()))
                << "somebody loves an absent guest";
        EXPECT_TRUE(room.Host() || dating.dating_stage() == STAGE_UNSTARTED) << "a date without a host";

        for (const WaitingUser& entry : room.Waiting().male_users())
            place(entry.uid());
        for (const WaitingUser& entry : room.Waiting().female_users())
            place(entry.uid());

        const auto members = room.List().Range(0, room.Count());
        EXPECT_EQ(members.size(), room.Count());
        size_t roleHolders = 0;
        for (const uint64_t uid : members)
            roleHolders += room.Record(*server.FindUser(uid)).role_flags() != 0;
        EXPECT_EQ(room.List().RoleHolders(), roleHolders);
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    Server::Room& room = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
};
} // namespace

TEST_F(EveningTest, KeepsTheRoomWholeWhileTheCrowdPlays)
{
    const Server::Crowd crowd(server, room, {.people = 40, .seed = 7});
    std::map<DATING_STAGE, int> secondsIn;
    std::set<std::pair<uint64_t, uint64_t>> choices;
    std::set<uint64_t> guests;
    double personSeconds = 0;
    for (int second = 0; second < 3 * 3600; ++second)
    {
        Clock::Advance(1000);
        CheckRoom();
        ASSERT_FALSE(HasFailure()) << "in second " << second;
        ++secondsIn[room.Dating().dating_stage()];
        personSeconds += room.Count();
        for (const VipUser& seat : room.Dating().vip_users())
        {
            guests.insert(seat.uid());
            if (seat.love_uid())
                choices.insert({seat.uid(), seat.love_uid()});
        }
    }
    EXPECT_GT(secondsIn[STAGE_INTRO], 3600);
    constexpr int rounds = 50; // of a good three minutes, with introductions and a truth game
    EXPECT_GT(secondsIn[STAGE_SELECT], rounds * Server::Rhythm::choosing);
    EXPECT_GT(secondsIn[STAGE_RESULT], rounds * Server::Rhythm::result);
    EXPECT_GT(guests.size(), 50u);
    EXPECT_GT(choices.size(), 100u);
    EXPECT_NEAR(personSeconds / (3 * 3600), 40, 15);
    EXPECT_LT(server.Users().size(), 125u) << "the same people come back";
}

TEST_F(EveningTest, GoesOnWithFewPeopleOrNoneWhileTheyAreRemoved)
{
    for (size_t people = 0; people <= 5; ++people)
    {
        const Server::Crowd crowd(server, room, {.people = people});
        bool hasDate = false;
        for (int second = 1; second <= 3600; ++second)
        {
            Clock::Advance(1000);
            hasDate |= room.Stage() == STAGE_RESULT;
            if (second % 900 == 0)
                for (const uint64_t uid : room.List().Range(0, room.Count()))
                {
                    room.Ban(uid);
                    server.Leave(*server.FindUser(uid));
                }
            CheckRoom();
            ASSERT_FALSE(HasFailure()) << people << " people, in second " << second;
            ASSERT_LE(room.Count(), 1 + 3 * people);
        }
        EXPECT_TRUE(hasDate || people < 5) << people << " people";
    }
}

// Requests of plausible and of impossible content, whole and damaged, from people of all roles.
TEST_F(EveningTest, KeepsTheRoomWholeWhateverItIsAsked)
{
    for (uint64_t uid = 1; uid <= 10; ++uid)
        server.Enter(server.AddUser(uid, std::to_string(uid), GENDER_FEMALE), room);
    std::mt19937 dice(20);
    const auto roll = [&](size_t count) { return Server::Roll(dice, count); };

    constexpr USER_TYPE roles[] = {USER_TYPE_USER,         USER_TYPE_USER,           USER_TYPE_ADMIN,
                                   USER_TYPE_ROOM_MANAGER, USER_TYPE_SUPER_ADMIN,    USER_TYPE_OWNER,
                                   USER_TYPE_USER,         USER_TYPE_ROOM_CONTROLLER};
    std::deque<TestClient> clients;
    for (const USER_TYPE role : roles)
    {
        TestClient& client = clients.emplace_back(server, 1001 + clients.size());
        room.SetRole(*server.FindUser(client.Uid()), role);
        server.FindUser(client.Uid())->profile.set_gender(roll(2) ? GENDER_MALE : GENDER_FEMALE);
    }

    const auto number = [&](const TestClient& asker) -> uint64_t
    {
        const uint64_t member = room.List().Range(roll(room.Count()), 1)[0];
        const uint64_t seated = Server::Pick(dice, room.Dating().vip_users()).uid();
        const auto& waiting = roll(2) ? room.Waiting().male_users() : room.Waiting().female_users();
        const uint64_t choices[] = {
            asker.Uid(), asker.Uid(), member, seated, waiting.empty() ? 0 : Server::Pick(dice, waiting).uid(),
            roll(4),     888,         dice(), ~0ull};
        return Server::Pick(dice, choices);
    };
    // Half of the requests that move a date on make sense.
    const auto subject = [&](uint32_t command, const TestClient& asker) -> uint64_t
    {
        if (roll(2))
            return number(asker);
        if (command == Command::SetDatingStage)
            return NextStage(room.Dating().dating_stage());
        const auto& waiting = room.Waiting().male_users();
        return command == Command::AddVip && !waiting.empty() ? waiting[0].uid() : asker.Uid();
    };
    const auto body = [&](uint32_t command, const TestClient& asker)
    {
        std::string bytes;
        google::protobuf::io::StringOutputStream stream(&bytes);
        google::protobuf::io::CodedOutputStream out(&stream);
        for (uint32_t field = 1; field <= 8; ++field)
            if (field == 1 || roll(4))
            {
                out.WriteTag(field << 3);
                out.WriteVarint64(field == 1 && roll(8) ? room.Id()
                                  : field == 2          ? subject(command, asker)
                                                        : number(asker));
            }
        out.Trim();
        if (roll(5) == 0)
            bytes.resize(roll(bytes.size()));
        for (size_t damage = roll(3) ? 0 : roll(5); damage > 0 && !bytes.empty(); --damage)
            bytes[roll(bytes.size())] = char(dice());
        return bytes;
    };

    // The commands that move a date on come more often than the others.
    const AnyCommand moves[] = {Command::JoinHost, Command::JoinWaiting, Command::AddVip,
                                Command::SetDatingStage, Command::Love};
    const LogSilencer silence; // the library reports each damaged message
    std::map<uint32_t, int> done;
    for (int step = 0; step < 60'000; ++step)
    {
        const AnyCommand& command = roll(3) ? Server::Pick(dice, moves) : Server::Pick(dice, allCommands);
        TestClient& client = clients[roll(clients.size())];
        if (!server.FindUser(client.Uid())->room)
            client.Enter(room);
        done[command.number] +=
            client.AskRaw(command.number, body(command.number, client), command.reply.get()) == 0;
        if (step % 20 == 0)
            Clock::Advance(roll(2000));
        CheckRoom();
        ASSERT_FALSE(HasFailure()) << "in step " << step << " after command " << command.number;
    }
    EXPECT_GT(done[Command::AddVip], 50) << "not much has happened";
    EXPECT_GT(done[Command::SetDatingStage], 50) << "not much has happened";
}
