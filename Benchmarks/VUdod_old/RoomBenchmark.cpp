// What news about a room costs, with few and with many people in it, and beside the bare parsing of its
// bytes.
#include "Host/HostClient.h"
#include "Platform/Core/Clock.h"
#include "Server/RoomServer.h"
#include "VUdod/Base/Util/Protocol.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/Module.h"

#include <benchmark/benchmark.h>

using namespace mavu::love;

namespace
{
constexpr uint32_t roomId = 10888;

// A client in a room that has seen everybody come.
class FullRoom
{
public:
    explicit FullRoom(int64_t people)
    {
        // The client enters and asks for a page before anybody else comes, so the arrivals reach
        // it as news.
        room->Enter(0, 0, 0);
        Clock::Advance(2000);
        visitors->FetchNextPage();
        for (int64_t uid = 1; uid <= people; ++uid)
            m_server.Enter(m_server.AddUser(1'000'000 + uint64_t(uid), "Somebody", GENDER_FEMALE), m_there);
        Clock::Advance(20'000);
    }

private:
    struct Time
    {
        Time() { Clock::DriveByHand(); }
    };

    // Stands first because members are built in order of declaration: the clock is driven by hand
    // before the loop, the server and the client are built. A call in the constructor's body would
    // come after all of them.
    Time m_time;
    AsyncTask::MessageLoop m_loop;
    RoomServer m_server;
    Server::Room& m_there = m_server.AddRoom({.id = roomId, .showNo = 888, .name = "Room"});
    HostClient m_host{{}, DllGetClassObject, m_server};

public:
    // Both come from services of the running client, so they stand below m_host and are released
    // before it.
    const ComPtr<IZRRoom> room = Util::Core::GetService<IZRRoomMgr>()->GetRoomByShowNo(888);
    const ComPtr<IZRVisitorMgr> visitors = room->GetVisitorMgr();
};

void Receive(uint32_t push, IKZBuffer* body)
{
    // Hands the push straight to the client's extensions, past the server, so the server's work is
    // not measured.
    Util::Core::FireExtensions(&IZRSvrPush::OnSvrPush, body, push);
}

// Somebody comes, and somebody else goes.
MemberInfoListPush Members(uint64_t comes, uint64_t goes)
{
    MemberInfoListPush push;
    const auto fill = [](MemberInfo& member, uint64_t uid)
    {
        member.set_uid(uid);
        member.set_name("Somebody from here");
        member.set_gender(GENDER_FEMALE);
        member.set_avatar("0123456789abcdef0123456789abcdef");
        member.set_role_flags(0);
        member.set_week_wealth_rank(0);
    };
    fill(*push.add_add_member_list(), comes);
    fill(*push.add_del_member_list(), goes);
    return push;
}

// News of the seats, which are all taken. The sequence number always has five bytes, so it can be replaced in
// the finished message.
class Seats
{
public:
    Seats()
    {
        DatingInfoPush push;
        push.set_room_id(roomId);
        EssentialDatingInfo& info = *push.mutable_dating_info();
        info.set_seq(m_seq);
        info.set_dating_stage(STAGE_SELECT);
        for (int32_t no = 0; no <= 8; ++no)
        {
            VipUser& seat = *info.add_vip_users();
            seat.set_seat_type(no == 0   ? SEAT_TYPE_HOST
                               : no <= 4 ? SEAT_TYPE_MALE_VIP
                                         : SEAT_TYPE_FEMALE_VIP);
            seat.set_seat_no(no);
            // These are the uids that FullRoom gives to its first nine people, so the seats belong
            // to members even in a room of 20.
            seat.set_uid(1'000'001 + uint64_t(no));
            seat.set_mic_status(true);
            seat.set_video_status(true);
            seat.set_love_uid(1'000'001);
            seat.set_swf_id(SWF_ID_A);
            seat.set_dating_level_new(0);
        }
        body = ZRUtil::Protocol::SerializeMessageToBuffer(push);
        // The first match of the number's bytes is taken as its place. Next writes five bytes over
        // five, so the place stays right for the later messages.
        m_place = body->Bytes().find(Number());
    }

    // The new buffer is held by body, which lets go of the old one, so a returned pointer must not
    // be used after the next call without a reference of its own.
    IKZBuffer* Next()
    {
        ++m_seq;
        return body = Make<IKZBuffer>(std::string(body->Bytes()).replace(m_place, 5, Number()));
    }

    ComPtr<IKZBuffer> body;

private:
    // Writes m_seq as a protobuf varint, the low seven bits first and the high bit set on all but
    // the last byte. 4,000,000,000 becomes 80 D0 AC F3 0E in hexadecimal.
    std::string Number() const
    {
        std::string bytes;
        for (uint32_t rest = m_seq; bytes.size() < 5; rest >>= 7)
            bytes += char((rest & 127) | (bytes.size() < 4 ? 128 : 0));
        return bytes;
    }

    // A number needs five bytes from 2^28 up, and this start leaves nearly 295 million steps
    // before 32 bits overflow.
    uint32_t m_seq = 4'000'000'000;
    size_t m_place;
};

HeartbeatPush Beat()
{
    HeartbeatPush push;
    HeartbeatRsp& news = *push.mutable_heartbeat_rsp();
    news.set_user_count(20'000);
    news.set_male_waiting_seq(1);
    news.set_female_waiting_seq(1);
    news.set_dating_seq(1);
    news.set_state(HEARTBEAT_STATE_0);
    news.set_heartbeat_time(5);
    news.set_member_seq(1);
    return push;
}

template <class Message>
void Parse(benchmark::State& state, const IKZBuffer* body)
{
    for (auto _ : state)
    {
        Message message;
        benchmark::DoNotOptimize(ZRUtil::Protocol::ParseBufferToMessage(message, body));
    }
}

void ParseMembers(benchmark::State& state)
{
    // The temporary buffer lives until the call to Parse is over, so the plain pointer stays good
    // through the loop.
    Parse<MemberInfoListPush>(state, ZRUtil::Protocol::SerializeMessageToBuffer(Members(5, 6)));
}
void ParseSeats(benchmark::State& state) { Parse<DatingInfoPush>(state, Seats().body); }
void ParseHeartbeat(benchmark::State& state)
{
    Parse<HeartbeatPush>(state, ZRUtil::Protocol::SerializeMessageToBuffer(Beat()));
}

void PushMembers(benchmark::State& state)
{
    const FullRoom room(state.range(0));
    const ComPtr<IKZBuffer> pushes[] = {ZRUtil::Protocol::SerializeMessageToBuffer(Members(5, 6)),
                                        ZRUtil::Protocol::SerializeMessageToBuffer(Members(6, 5))};
    size_t i = 0;
    // The first push brings 6 and takes 5 away, and the next does the opposite. The two keep
    // replacing each other, so the room does not grow with the rounds.
    for (auto _ : state)
        Receive(Push::MemberInfoList, pushes[++i % 2]);
}
void PushSeats(benchmark::State& state)
{
    const FullRoom room(state.range(0));
    Seats seats;
    // Next makes its new buffer inside the loop, so that copying counts too.
    for (auto _ : state)
        Receive(Push::DatingInfo, seats.Next());
}
void PushHeartbeat(benchmark::State& state)
{
    const FullRoom room(state.range(0));
    const auto body = ZRUtil::Protocol::SerializeMessageToBuffer(Beat());
    for (auto _ : state)
        Receive(Push::Heartbeat, body);
}

// From the question to the last record, the server's part included.
void ChangePage(benchmark::State& state)
{
    const FullRoom room(state.range(0));
    for (auto _ : state)
    {
        room.visitors->RefetchCurPage();
        Clock::Advance(0);
    }
}
} // namespace

BENCHMARK(ParseMembers);
BENCHMARK(PushMembers)->Arg(20)->Arg(20'000);
BENCHMARK(ParseSeats);
BENCHMARK(PushSeats)->Arg(20)->Arg(20'000);
BENCHMARK(ParseHeartbeat);
BENCHMARK(PushHeartbeat)->Arg(20)->Arg(20'000);
BENCHMARK(ChangePage)->Arg(20)->Arg(20'000);
