// A request's whole way - fill, send, answer, parse - against bare protobuf work on the same messages.
#include "Host/HostClient.h"
#include "Platform/Core/Clock.h"
#include "VUdod/Base/Util/Requests.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/room.pb.h"

#include <QCoreApplication>
#include <benchmark/benchmark.h>

using namespace mavu::love;

namespace
{
void FillSeats(EssentialDatingInfo& dating)
{
    dating.set_seq(1700000001);
    dating.set_dating_stage(STAGE_INTRO);
    dating.set_game_model(MODEL_DEFAULT);
    // Seat 0 is the host's, 1 to 6 are the men's and 7 to 12 the women's. The check at the end of
    // WholeWay counts on these 13.
    for (int32_t number = 0; number < 13; ++number)
    {
        VipUser& seat = *dating.add_vip_users();
        seat.set_seat_type(number == 0  ? SEAT_TYPE_HOST
                           : number < 7 ? SEAT_TYPE_MALE_VIP
                                        : SEAT_TYPE_FEMALE_VIP);
        seat.set_seat_no(number);
        seat.set_uid(10'000'000 + number);
        seat.set_mic_status(true);
        seat.set_video_status(true);
        seat.set_love_uid(0);
        seat.set_swf_id(SWF_ID_A);
        seat.set_dating_level_new(305);
    }
}

EnterRoomRsp Entry()
{
    EnterRoomRsp reply;
    reply.mutable_user_info()->set_name("Ann");
    reply.mutable_user_info()->set_avatar("http://pictures/head/1001");
    reply.mutable_room_info()->set_name("A room with a longer name");
    reply.mutable_room_info()->set_show_no(888);
    reply.mutable_room_info()->set_room_id(10888);
    FillSeats(*reply.mutable_dating_info());
    reply.set_server_time(1700000001000);
    return reply;
}

// Seats and waiting lists, as every action of host and guests gets them.
AdminOperationRsp FullRoom()
{
    AdminOperationRsp reply;
    FillSeats(*reply.mutable_dating_info());
    WaitingInfo& waiting = *reply.mutable_waiting_info();
    waiting.set_male_seq(1700000001);
    waiting.set_female_seq(1700000001);
    // The two lists get 150 entries each, 300 in all, and entry i has the same uid in both.
    for (int i = 0; i < 150; ++i)
        for (WaitingUser* user : {waiting.add_male_users(), waiting.add_female_users()})
        {
            user->set_uid(20'000'000 + i);
            user->set_mic_flag(1);
        }
    return reply;
}

EnterRoomReq EntryRequest()
{
    EnterRoomReq request;
    request.set_room_id(10888);
    request.set_uid(1001);
    request.set_value_3(0);
    request.set_value_4(0);
    request.set_show_no(888);
    return request;
}

AdminOperationReq Removal()
{
    AdminOperationReq request;
    request.set_room_id(10888);
    request.set_uid(1001);
    return request;
}

// Answers every request with one and the same reply.
class EchoServer final : public IRoomServer
{
public:
    // One buffer is made here and handed to the connections as a plain pointer, so the server must
    // outlive them.
    explicit EchoServer(std::string_view reply) : m_reply(Make<IKZBuffer>(reply)) {}

    std::unique_ptr<ServerConnection> Connect(uint64_t, IServerClient& client) override
    {
        return std::make_unique<Connection>(client, m_reply);
    }

private:
    struct Connection final : ServerConnection
    {
        Connection(IServerClient& client, IKZBuffer* reply) : client(client), reply(reply) {}
        void Request(uint32_t request, uint32_t, IKZBuffer*) override
        {
            // The answer is given before Request returns, with code 0 and the number of the
            // request.
            client.OnAnswer(request, 0, u"", reply);
        }
        IServerClient& client;
        IKZBuffer* reply;
    };

    ComPtr<IKZBuffer> m_reply;
};

// The reply type is taken from what MakeReply returns, so one argument fixes both the bytes the
// server sends and the type the handler gets.
template <auto command, auto MakeRequest, auto MakeReply>
void WholeWay(benchmark::State& state)
{
    using Reply = decltype(MakeReply());
    Clock::DriveByHand();
    // QCoreApplication keeps a reference to count, so count is declared first and outlives it.
    int count = 0;
    const QCoreApplication application(count, nullptr);
    AsyncTask::MessageLoop loop;
    // HostClient is given this server, so server stands above it and is destroyed after it.
    EchoServer server(MakeReply().SerializeAsString());
    HostClient host({}, nullptr, server);
    ZRRequests requests;
    size_t seats = 0;
    for (auto _ : state)
    {
        requests.Send(command, MakeRequest(),
                      [&](const ZRReply&, const Reply& reply)
                      { seats += reply.dating_info().vip_users_size(); });
        Clock::Advance(0);
    }
    // A reply adds its 13 seats, so 1,000 rounds must give 13,000. A reply that was lost, or whose
    // handler had not run, makes the sum too small.
    if (seats != 13 * size_t(state.iterations()))
        state.SkipWithError("a reply is missing");
}

// Makes and serialises the request and parses the reply with plain protobuf calls, with no client,
// server or loop between. The reply's bytes are made once, outside the measured part.
template <auto MakeRequest, auto MakeReply>
void BareProtobuf(benchmark::State& state)
{
    using Reply = decltype(MakeReply());
    const std::string bytes = MakeReply().SerializeAsString();
    for (auto _ : state)
    {
        const auto request = MakeRequest();
        // SerializeWithCachedSizesToArray relies on the sizes that ByteSizeLong stores in the
        // message, so this call must come first and the request must not change in between.
        const size_t size = request.ByteSizeLong();
        // The bytes are left uninitialised, as the serialising fills all of them.
        const auto sent = std::make_unique_for_overwrite<uint8_t[]>(size);
        request.SerializeWithCachedSizesToArray(sent.get());
        benchmark::DoNotOptimize(sent.get());

        Reply reply;
        reply.ParseFromArray(bytes.data(), int(bytes.size()));
        benchmark::DoNotOptimize(reply);
    }
}
} // namespace

BENCHMARK(BareProtobuf<Removal, FullRoom>);
BENCHMARK(WholeWay<Command::KickOutRoom, Removal, FullRoom>);
BENCHMARK(BareProtobuf<EntryRequest, Entry>);
BENCHMARK(WholeWay<Command::EnterRoom, EntryRequest, Entry>);
