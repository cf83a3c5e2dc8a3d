/*
 * Checks which commands the server allows to whom, and with which code it refuses the others. The
 * fixture fills one room with a person of each kind, and Ask sends a single command as one of
 * them. A table of cases goes through the roles, each case in a room of its own. The tests after
 * it follow effects that last longer than one answer: a removed user kept out, a silenced one,
 * full seats and lists, and a code forced on a command.
 */
#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Handler.h"
#include "Server/RoomChat.h"
#include "Tests/Server/TestClient.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/user.pb.h"

using namespace mavu::love;

namespace
{
// The values are the uids themselves. They run without a gap from Visitor to Stranger, because the
// fixture loops over them, and Stranger has to stay last. 0 is nobody. The fixed type also lets a
// test cast other uids, such as 100, to Person.
enum Person : uint64_t
{
    Visitor = 1, // without a role
    Controller,
    Host, // on the host seat
    OtherHost,
    Manager,
    Owner,
    SuperAdmin,
    Man, // on the first seats of their rows
    Woman,
    WaitingMan,
    WaitingWoman,
    Stranger // in no room
};

// A room with somebody of each kind, in the stage of choosing.
class RightsTest : public testing::Test
{
protected:
    RightsTest()
    {
        Clock::DriveByHand();
        // Host and OtherHost have the same role, so the cases can tell what comes from the role
        // and what from sitting on the host seat.
        constexpr std::pair<Person, USER_TYPE> roles[] = {{Controller, USER_TYPE_ROOM_CONTROLLER},
                                                          {Host, USER_TYPE_ADMIN},
                                                          {OtherHost, USER_TYPE_ADMIN},
                                                          {Manager, USER_TYPE_ROOM_MANAGER},
                                                          {Owner, USER_TYPE_OWNER},
                                                          {SuperAdmin, USER_TYPE_SUPER_ADMIN}};
        for (uint64_t uid = Visitor; uid <= Stranger; ++uid)
        {
            const bool isWoman = uid == Woman || uid == WaitingWoman;
            Server::User& user =
                server.AddUser(uid, std::to_string(uid), isWoman ? GENDER_FEMALE : GENDER_MALE);
            if (uid != Stranger)
                server.Enter(user, room);
        }
        for (const auto& [uid, role] : roles)
            room.SetRole(*server.FindUser(uid), role);
        // With two seats per row, 1 and 2 are the men's and 3 and 4 the women's. Seat 2 stays
        // free, which leaves room for WaitingMan to be brought up.
        room.Sit(Host, 0);
        room.Sit(Man, 1);
        room.Sit(Woman, 3);
        room.Wait(WaitingMan, 1);
        room.Wait(WaitingWoman, 1);
        room.SetStage(STAGE_SELECT);
    }

    // The code with which the server answers the command about the target, which for a stage command is the
    // stage.
    uint32_t Ask(Person asker, uint32_t command, uint64_t target)
    {
        // Fills whichever fields the request type has, chosen at compile time. The order of the
        // branches matters: a love request has a uid as well, but there it is the asker's, and the
        // target belongs in love_uid. So love_uid is tested before the plain uid. A request with
        // none of these fields gets only the room.
        const auto fill = [&](auto request)
        {
            request.set_room_id(room.Id());
            if constexpr (requires { request.set_dating_stage({}); })
                request.set_dating_stage(DATING_STAGE(target));
            else if constexpr (requires { request.set_love_uid(0); })
                request.set_love_uid(target), request.set_uid(asker);
            else if constexpr (requires { request.set_uid(0); })
                request.set_uid(target);
            if constexpr (requires { request.set_mic_status(true); })
                request.set_mic_status(true);
            // A client for this one question. It does not enter, as the server has already brought
            // the asker in, and pushes that reach it are gone with it.
            return TestClient(server, asker).Ask(command, request);
        };
        switch (command)
        {
        case Command::KickOutRoom:
        case Command::ForbidSpeak: return fill(AdminOperationReq());
        case Command::JoinHost:
        case Command::QuitHost: return fill(EditHostReq());
        case Command::AddVip:
        case Command::RemoveVip:
        case Command::QuitVip: return fill(EditVipReq());
        case Command::JoinWaiting:
        case Command::QuitWaiting: return fill(EditWaitingReq());
        case Command::SetMicStatus: return fill(SetMicStatusReq());
        case Command::SetDatingStage: return fill(SetDatingStageReq());
        case Command::Love: return fill(LoveReq());
        case Command::SetRoomNotice: return fill(SetRoomNoticeReq());
        case Command::DelRoomNotice: return fill(DelRoomNoticeReq());
        }
        // Marks the test as failed but does not end the function, so a value must still be
        // returned. A new command in the table needs its request type above.
        ADD_FAILURE() << "no request for command " << command;
        return 0;
    }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    Server::Room& room = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room", .seatsPerRow = 2});
};

// One row of the table. The target is a uid, a stage for SetDatingStage, or 0 where the command
// concerns nobody.
struct Case
{
    Person asker;
    uint32_t command;
    uint64_t target;
    uint32_t code;
};

// Each case gets a newly built room, so a removal in one row cannot change the answer of the next.
class RightsCaseTest : public RightsTest, public testing::WithParamInterface<Case>
{
};

constexpr uint32_t ok = ErrorCode::Success;

// Removing asks two things in turn. Without the right the code is NoAuth, or VipNoAdmAuth for a
// guest on a seat. With it, the target must rank lower, or the code is AuthTooLow: Host may remove
// Man, but not OtherHost, whose rank is equal.
constexpr Case cases[] = {
    // Removing and silencing: with the right, and a higher rank
    {Visitor, Command::KickOutRoom, Man, ErrorCode::NoAuth},
    {Controller, Command::KickOutRoom, Visitor, ok},
    {Controller, Command::KickOutRoom, Host, ErrorCode::AuthTooLow},
    {Host, Command::KickOutRoom, Man, ok},
    {OtherHost, Command::KickOutRoom, Visitor, ErrorCode::NoAuth}, // not on the host seat
    {Host, Command::KickOutRoom, OtherHost, ErrorCode::AuthTooLow},
    {Man, Command::KickOutRoom, Visitor, ErrorCode::VipNoAdmAuth},
    {Owner, Command::KickOutRoom, Manager, ok},
    {Owner, Command::KickOutRoom, SuperAdmin, ErrorCode::AuthTooLow},
    {Owner, Command::KickOutRoom, Stranger, Server::Refusal::NotInRoom},
    {Stranger, Command::KickOutRoom, Visitor, Server::Refusal::NotInRoom},
    {Manager, Command::ForbidSpeak, Host, ok},
    {Host, Command::ForbidSpeak, Manager, ErrorCode::AuthTooLow},

    // The host seat
    {OtherHost, Command::JoinHost, OtherHost, Server::Refusal::NotNow}, // taken
    {Controller, Command::JoinHost, Controller, ErrorCode::NoAuth},
    {Manager, Command::JoinHost, Host, Server::Refusal::BadRequest},
    {Host, Command::QuitHost, Host, ok},
    {Manager, Command::QuitHost, Host, ok},
    {Controller, Command::QuitHost, Host, ErrorCode::NoAuth},
    {OtherHost, Command::QuitHost, Host, ErrorCode::NoAuth},

    // Guests come up and go
    {Host, Command::AddVip, WaitingMan, ok},
    {Host, Command::AddVip, Visitor, Server::Refusal::NotNow}, // does not wait
    {Owner, Command::AddVip, WaitingMan, ErrorCode::NoAuth},   // not the host
    {Host, Command::RemoveVip, Man, ok},
    {Manager, Command::RemoveVip, Woman, ok},
    {Woman, Command::RemoveVip, Man, ErrorCode::VipNoAdmAuth},
    {Manager, Command::RemoveVip, Host, Server::Refusal::NotNow}, // the host seat has its own command
    {Man, Command::QuitVip, Man, ok},
    {Man, Command::QuitVip, Woman, Server::Refusal::BadRequest},
    {Host, Command::QuitVip, Host, Server::Refusal::NotNow},

    // Waiting lists
    {Visitor, Command::JoinWaiting, Visitor, ok},
    {Visitor, Command::JoinWaiting, Manager, Server::Refusal::BadRequest},
    {Man, Command::JoinWaiting, Man, Server::Refusal::NotNow},
    {WaitingMan, Command::QuitWaiting, WaitingMan, ok},
    {Visitor, Command::QuitWaiting, WaitingMan, ErrorCode::NoAuth},
    {Controller, Command::QuitWaiting, WaitingMan, ok},

    // What the host alone does
    {Host, Command::SetMicStatus, Man, ok},
    {Host, Command::SetMicStatus, Host, ok},
    {Host, Command::SetMicStatus, Visitor, Server::Refusal::NotNow},
    {Host, Command::SetMicStatus, 0, Server::Refusal::NotNow},
    {SuperAdmin, Command::SetMicStatus, Man, ErrorCode::NoAuth},
    {Host, Command::SetDatingStage, STAGE_RESULT, ok},
    {Host, Command::SetDatingStage, STAGE_INTRO, Server::Refusal::NotNow},
    {Man, Command::SetDatingStage, STAGE_RESULT, ErrorCode::NoAuth},

    // Choosing: a guest, somebody of the other row
    {Man, Command::Love, Woman, ok},
    {Man, Command::Love, Man, Server::Refusal::NotNow},
    {Man, Command::Love, Host, Server::Refusal::NotNow},
    {Visitor, Command::Love, Woman, Server::Refusal::NotNow},

    {Owner, Command::SetRoomNotice, 0, ok},
    {Manager, Command::SetRoomNotice, 0, ErrorCode::NoAuth},
    {SuperAdmin, Command::DelRoomNotice, 0, ok},
    {Host, Command::DelRoomNotice, 0, ErrorCode::NoAuth},
};
} // namespace

TEST_P(RightsCaseTest, AllowsWhatTheRoleMayDo)
{
    const Case& given = GetParam();
    const uint32_t seqBefore = room.Dating().seq();
    EXPECT_EQ(Ask(given.asker, given.command, given.target), given.code);
    // Compares the sequence number only when the code is a refusal. A command that succeeds may
    // raise it or not.
    EXPECT_TRUE(!given.code || room.Dating().seq() == seqBefore) << "a refused command changes nothing";
}
INSTANTIATE_TEST_SUITE_P(, RightsCaseTest, testing::ValuesIn(cases),
                         [](const auto& info)
                         {
                             // Test names must be unique, and the index makes them so. The first
                             // row starts with "0_1_asks_" and ends with "_about_8", Visitor about
                             // Man. A row inserted in the middle renumbers those after it.
                             return std::to_string(info.index) + "_" + std::to_string(info.param.asker) +
                                    "_asks_" + std::to_string(info.param.command) + "_about_" +
                                    std::to_string(info.param.target);
                         });

TEST_F(RightsTest, KeepsARemovedUserOutForAWhile)
{
    // Connected before the removal, as the push goes out while the command is carried out.
    TestClient removed(server, Man);
    EXPECT_EQ(Ask(Host, Command::KickOutRoom, Man), ok);
    const auto pushes = removed.Take<AdminOperationPush>(Push::AdminOperation);
    ASSERT_EQ(pushes.size(), 1u);
    EXPECT_EQ(pushes[0].uid(), Man);
    EXPECT_EQ(pushes[0].op_type(), OP_TYPE_KICK_OUT_ROOM);
    EXPECT_EQ(room.SeatOf(Man), nullptr);

    // Refused right after the removal, admitted again once ten minutes have passed.
    EXPECT_EQ(removed.Enter(room), ErrorCode::KickedOut);
    Clock::Advance(600'000);
    EXPECT_EQ(removed.Enter(room), ok);
}

TEST_F(RightsTest, CarriesChatExceptOfSilencedUsers)
{
    TestClient listener(server, Woman);
    TestClient speaker(server, Visitor);
    // Always speaks through Visitor's client, while the message may name another sender. The first
    // line claims to be from Host and still reaches the listener as Visitor's.
    const auto say = [&](uint64_t pretended)
    {
        const auto line = RoomChat::Write(RoomChat::Line(room.Id(), pretended, u"nick", u"hello"));
        return speaker.AskRaw(RoomChat::Say, line->Bytes());
    };
    EXPECT_EQ(say(Host), ok);
    const auto heard = listener.TakeRaw(RoomChat::Said);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(RoomChat::Read(*heard[0])->sender, Visitor) << "whoever the message names";

    // Built by hand and not with Ask, because the prompt has to be read from the client that gave
    // the command.
    TestClient host(server, Host);
    AdminOperationReq silence;
    silence.set_room_id(room.Id());
    silence.set_uid(Visitor);
    EXPECT_EQ(host.Ask(Command::ForbidSpeak, silence), ok);
    Clock::Advance(0);
    EXPECT_EQ(host.TakeRaw(Push::ChatPrompt).size(), 1u) << "the host's client shows nothing else";
    EXPECT_EQ(say(Visitor), ErrorCode::ChatMuted);
    EXPECT_TRUE(listener.TakeRaw(RoomChat::Said).empty());
    // The speaker is still silenced, yet the code is BadRequest: a message that cannot be read is
    // refused before the silence is looked at.
    EXPECT_EQ(speaker.AskRaw(RoomChat::Say, "broken"), Server::Refusal::BadRequest);
}

TEST_F(RightsTest, RefusesWhatIsFull)
{
    // Takes the last free seat of the men's row.
    room.Sit(Visitor, 2);
    EXPECT_EQ(Ask(Host, Command::AddVip, WaitingMan), ErrorCode::VipSeatsFull);
    room.StandUp(Host);
    // The row is still full, but the missing host is reported first.
    EXPECT_EQ(Ask(Host, Command::AddVip, WaitingMan), ErrorCode::NoHost);

    // 99 men with uids 100 to 198, well clear of the persons above. Together with WaitingMan they
    // make 100 waiting men, and the next one is refused.
    for (uint64_t uid = 100; uid < 199; ++uid)
    {
        server.Enter(server.AddUser(uid, std::to_string(uid), GENDER_MALE), room);
        EXPECT_EQ(Ask(Person(uid), Command::JoinWaiting, uid), ok);
    }
    EXPECT_EQ(Ask(Controller, Command::JoinWaiting, Controller), ErrorCode::WaitingListFull);
}

TEST_F(RightsTest, AnswersWithTheCodeThatATestWants)
{
    // The forced code replaces the answer to a command that would succeed, as the same question
    // shows after code 0 has lifted it.
    server.Refuse(Command::SetMicStatus, ErrorCode::TooManyMicOn);
    EXPECT_EQ(Ask(Host, Command::SetMicStatus, Man), ErrorCode::TooManyMicOn);
    server.Refuse(Command::SetMicStatus, 0);
    EXPECT_EQ(Ask(Host, Command::SetMicStatus, Man), ok);
}
