// What news about one user costs, among few and among many.
#include "Host/HostClient.h"
#include "Server/RoomServer.h"
#include "VUdod/Base/Util/Protocol.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Kernel/UserMgr/ZRUpdateQueue.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/Module.h"

#include <benchmark/benchmark.h>

namespace
{
// The push is the same each time, sequence number included, so in PushAboutAUser only the first
// one can bring a change.
ComPtr<IKZBuffer> LikeOf(uint64_t uid)
{
    mavu::love::LikePush push;
    push.mutable_user_info()->set_seq(1);
    push.mutable_user_info()->set_uid(uid);
    push.mutable_user_info()->set_popularity(7);
    return ZRUtil::Protocol::SerializeMessageToBuffer(push);
}

void BareParsing(benchmark::State& state)
{
    const auto body = LikeOf(5);
    for (auto _ : state)
    {
        mavu::love::LikePush push;
        benchmark::DoNotOptimize(ZRUtil::Protocol::ParseBufferToMessage(push, body));
    }
}

void PushAboutAUser(benchmark::State& state)
{
    AsyncTask::MessageLoop loop;
    RoomServer server;
    HostClient host({}, DllGetClassObject, server);
    const auto users = Util::Core::GetService<IZRUserMgr>();
    // The users from 1 up to the range are asked for beforehand, so uid 5, which the push is
    // about, is among them even when there are 20.
    for (int64_t uid = 1; uid <= state.range(0); ++uid)
        users->GetUser(uint64_t(uid), true);
    const auto body = LikeOf(5);
    for (auto _ : state)
        Util::Core::FireExtensions(&IZRSvrPush::OnSvrPush, body.Get(), Push::Like);
}

void FiveUsersThroughTheQueue(benchmark::State& state)
{
    ZRUpdateQueue queue;
    uint64_t uid = 0;
    // Fills the queue up to the wanted length, judged by its own count rather than by the number
    // of calls.
    while (int64_t(queue.Count()) < state.range(0))
        queue.Add(++uid, ZRUserLevel::Brief);
    for (auto _ : state)
    {
        // uid goes on from where the filling stopped, so none of the five repeats one that was
        // added before.
        for (int i = 0; i < 5; ++i)
            queue.Add(++uid, ZRUserLevel::Brief);
        benchmark::DoNotOptimize(queue.TakeBatch());
    }
}
} // namespace

BENCHMARK(BareParsing);
BENCHMARK(PushAboutAUser)->Arg(20)->Arg(20'000);
BENCHMARK(FiveUsersThroughTheQueue)->Arg(20)->Arg(20'000);
