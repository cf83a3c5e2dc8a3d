#include "ZRMain_old/App/Include/IZRUinGetter.h"

#include "Tests/Fixtures/HostTest.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"
#include "ZRMain_old/Module.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace
{
constexpr uint64_t timeOut = 3000;

class UinGetterTest : public HostTest
{
protected:
    // Somebody who asks for account numbers, and the answers so far.
    struct Caller
    {
        Caller()
        {
            sink->OnUinReadyNotify = [this](uint64_t uid, uint32_t uin) { heard.emplace_back(uid, uin); };
        }

        SinkPtr<IKZZRUinGetterSink> sink;
        std::vector<std::pair<uint64_t, uint32_t>> heard;
    };

    UinGetterTest() : HostTest(DllGetClassObject) {}

    uint64_t AskedUid() const { return server.Asked<mavu::love::RelaUinUid>(Command::GetUin).uid(); }
    void Reply(uint64_t uin)
    {
        mavu::love::GetUinSkeyResp reply;
        reply.set_uin(uin);
        server.Reply(Command::GetUin, reply);
        Clock::Advance(0);
    }

    const ComPtr<IZRUinGetter> accounts = Util::Core::GetService<IZRUinGetter>();
    Caller a;
    Caller b;
};
} // namespace

TEST_F(UinGetterTest, AsksOnceForEverybodyAndRemembers)
{
    EXPECT_EQ(accounts->GetUin(7, a.sink), 0u);
    EXPECT_EQ(accounts->GetUin(7, a.sink), 0u);
    EXPECT_EQ(accounts->GetUin(7, b.sink), 0u);
    EXPECT_EQ(accounts->GetUin(8, b.sink), 0u);
    EXPECT_EQ(server.Count(Command::GetUin), 1u);

    Reply(0x1'0000'0070);
    EXPECT_THAT(a.heard, ElementsAre(Pair(7, 0x70)));
    EXPECT_THAT(b.heard, ElementsAre(Pair(7, 0x70)));
    EXPECT_EQ(AskedUid(), 8u);
    accounts->CancelGetUin(b.sink);
    Reply(80);
    EXPECT_EQ(b.heard.size(), 1u);

    EXPECT_EQ(accounts->GetUin(7, a.sink), 0x70u);
    EXPECT_EQ(accounts->GetUin(8, a.sink), 80u);
    EXPECT_EQ(server.Count(Command::GetUin), 2u);
}

TEST_F(UinGetterTest, GoesOnAfterTheTimeOutOfALookupThatFailed)
{
    const std::function<void()> failures[] = {
        [] {},
        [this] { server.Reply(Command::GetUin, {}, 30000); },
        [this] { server.Reply(Command::GetUin, {}, ErrorCode::SignInExpired); },
        [this] { server.Reply(Command::GetUin, "\x08"); }, // cut off
        [this] { server.Reply(Command::GetUin); },         // no account number
    };
    uint64_t uid = 100;
    for (const auto& fail : failures)
    {
        accounts->GetUin(++uid, a.sink);
        accounts->GetUin(uid + 1000, b.sink);
        fail();
        Clock::Advance(timeOut - 1);
        EXPECT_EQ(AskedUid(), uid);
        Clock::Advance(1);
        EXPECT_EQ(AskedUid(), uid + 1000);
        EXPECT_EQ(accounts->GetUin(uid, a.sink), 0u);
        Clock::Advance(2 * timeOut);
    }
    EXPECT_THAT(a.heard, IsEmpty());
    EXPECT_THAT(b.heard, IsEmpty());
}

TEST_F(UinGetterTest, ALateReplyAnswersItsOwnLookupAlone)
{
    accounts->GetUin(7, a.sink);
    accounts->GetUin(8, b.sink);
    Clock::Advance(timeOut);
    accounts->GetUin(7, a.sink);
    ASSERT_EQ(AskedUid(), 8u);

    Reply(70); // of the first request
    EXPECT_THAT(a.heard, ElementsAre(Pair(7, 70)));
    EXPECT_THAT(b.heard, IsEmpty());
    Reply(80);
    EXPECT_THAT(b.heard, ElementsAre(Pair(8, 80)));
    EXPECT_EQ(server.Count(Command::GetUin), 2u);
}
