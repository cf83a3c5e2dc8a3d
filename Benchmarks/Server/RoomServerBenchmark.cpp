// What one change costs in a small room and in a large one.
#include "Platform/Core/MessageLoop.h"
#include "Server/RoomServer.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/memberList.pb.h"
#include "VUdod_old/Protocol/room.pb.h"

#include <benchmark/benchmark.h>

using namespace mavu::love;

namespace
{
// Keeps the code of the latest answer, by which ReadPage sees a refusal, and drops the pushes.
struct SilentClient final : IServerClient
{
    void OnAnswer(uint32_t, uint32_t code, std::u16string_view, IKZBuffer*) override { lastCode = code; }
    void OnPush(uint32_t, IKZBuffer*) override {}
    void OnClose() override {}

    uint32_t lastCode = 0;
};

struct FullRoom
{
    explicit FullRoom(int64_t people)
    {
        // The uids run from 1 to people, at most 20,000 here, and so stay clear of the listener's
        // 1,000,000 and the newcomer's 2,000,000.
        for (int64_t uid = 1; uid <= people; ++uid)
            server.Enter(server.AddUser(uint64_t(uid), std::to_string(uid), GENDER_MALE), room);
        EnterRoomReq request;
        request.set_room_id(room.Id());
        request.set_uid(listenerUid);
        request.set_value_3(0);
        request.set_value_4(0);
        listener->Request(0, Command::EnterRoom, Server::ToBuffer(request));
    }

    static constexpr uint64_t listenerUid = 1'000'000;
    // Members are built in this order and destroyed in reverse. The room and the listener come
    // from server, and the listener is given client, so both must stand above it.
    AsyncTask::MessageLoop loop;
    RoomServer server;
    Server::Room& room = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
    SilentClient client;
    std::unique_ptr<ServerConnection> listener = server.Connect(listenerUid, client);
};

void EnterAndLeave(benchmark::State& state)
{
    FullRoom full(state.range(0));
    Server::User& newcomer = full.server.AddUser(2'000'000, "newcomer", GENDER_FEMALE);
    for (auto _ : state)
    {
        // Each round undoes its own entry, so the room is equally full at the start of the next.
        full.server.Enter(newcomer, full.room);
        full.server.Leave(newcomer);
    }
}

void ReadPage(benchmark::State& state)
{
    FullRoom full(state.range(0));
    GetRoomMemberUidListReq request;
    request.set_room_id(full.room.Id());
    request.set_need_type(0);
    // 20 / 40 + 1 is page 1, and 20'000 / 40 + 1 is page 501.
    request.set_page_no(uint32_t(state.range(0) / 40 + 1)); // in the middle
    const auto body = Server::ToBuffer(request);
    for (auto _ : state)
        full.listener->Request(0, Command::GetRoomMemberUidList, body);
    if (full.client.lastCode)
        state.SkipWithError("refused");
}

BENCHMARK(EnterAndLeave)->Arg(20)->Arg(20'000);
BENCHMARK(ReadPage)->Arg(20)->Arg(20'000);
} // namespace
