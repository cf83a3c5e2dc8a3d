/*
 * Checks that NoisyServer really causes each mishap it offers, and only for the commands it is
 * told to disturb. For every pair of command and mishap, a fresh line carries 200 GetUserTags
 * requests, and a witness deduces from the replies what went wrong.
 */
#include "Tests/Fixtures/NoisyServer.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/RoomServer.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <gtest/gtest.h>

using namespace mavu::love;

namespace
{
// Tells from the replies which mishaps they have met.
struct Witness final : IServerClient
{
    void OnAnswer(uint32_t request, uint32_t, std::u16string_view, IKZBuffer* body) override
    {
        GetUserTagsRsp reply;
        if (!ParseMessage(reply, body->GetData(), body->GetSize()))
            seen |= NoisyServer::Unreadable;
        // Must come before the order check, which reads the largest number and so needs a set that
        // is not empty.
        if (!answered.insert(request).second)
            seen |= NoisyServer::Doubled;
        // Requests are numbered upwards, so 2 after 3 means a swap. A late reply also breaks the
        // order, so the clock decides first.
        if (request < *answered.rbegin() || Clock::Now64() > start)
            seen |= Clock::Now64() > start ? NoisyServer::Late : NoisyServer::Swapped;
    }
    void OnPush(uint32_t, IKZBuffer*) override {}
    void OnClose() override {}

    const uint64_t start = Clock::Now64();
    std::set<uint32_t> answered;
    uint32_t seen = NoisyServer::None;
};
} // namespace

// Tests on a line that did nothing would pass whatever the client does.
TEST(NoisyServerTest, BringsTheMishapsThatAreSwitchedOnToTheCommandsThatAreNamed)
{
    Clock::DriveByHand();
    AsyncTask::MessageLoop loop;
    RoomServer server;
    for (const uint32_t struck : {Command::GetUserTags.number, Command::GetUin.number})
        for (const auto mishap :
             {NoisyServer::None, NoisyServer::Lost, NoisyServer::Late, NoisyServer::Swapped,
              NoisyServer::Doubled, NoisyServer::Unreadable, NoisyServer::Unheard})
        {
            constexpr uint32_t requests = 200;
            NoisyServer line(server);
            line.only = {struck};
            Witness witness;
            const auto connection = line.Connect(1001, witness);
            for (uint32_t request = 1; request <= requests; ++request)
            {
                // The last reply meets no mishap, so that one which was swapped with it arrives.
                line.noise = request < requests ? mishap : NoisyServer::None;
                connection->Request(request, Command::GetUserTags, Make<IKZBuffer>());
            }
            // Lets the late replies arrive before the missing ones are counted.
            Clock::Advance(NoisyServer::longestDelay);
            // A lost reply and an unheard request look alike from here, so the gap is credited to
            // whichever of them is switched on.
            if (witness.answered.size() < requests)
                witness.seen |= mishap & (NoisyServer::Lost | NoisyServer::Unheard);
            EXPECT_EQ(witness.seen, struck == Command::GetUserTags ? mishap : NoisyServer::None);
        }
}
