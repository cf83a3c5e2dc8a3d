#include "Tests/Fixtures/HostTest.h"
#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Base/Util/Requests.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Notes every answer as one text.
class HostChannelTest : public HostTest
{
protected:
    HostChannelTest()
    {
        m_sink->OnRecvReply =
            [this](IKZBuffer* reply, IKZBuffer* request, uint32_t command, uint32_t code, std::u16string_view)
        { Note(request, command, std::to_string(code) + " " + std::string(reply->Bytes())); };
        m_sink->OnTimeOut = [this](IKZBuffer* request, uint32_t command)
        { Note(request, command, "time-out"); };
    }

    bool Send(uint32_t command)
    {
        m_requests.push_back(Make<IKZBuffer>(std::to_string(command)));
        return SUCCEEDED(host.channel->Send(m_requests.back(), command, 0, m_sink));
    }

    std::vector<std::string> answers;

private:
    void Note(IKZBuffer* request, uint32_t command, const std::string& what)
    {
        const bool isOurs = std::count_if(m_requests.begin(), m_requests.end(),
                                          [=](auto& sent) { return sent.Get() == request; });
        answers.push_back((isOurs ? "" : "another request: ") + std::to_string(command) + " " + what);
    }

    std::vector<ComPtr<IKZBuffer>> m_requests;
    SinkPtr<IZRNetSendSink> m_sink;
};
} // namespace

TEST_F(HostChannelTest, AnswersEachRequestOnceFromTheLoop)
{
    EXPECT_TRUE(Send(1));
    EXPECT_TRUE(Send(2));
    server.Reply(2, "two");
    server.Reply(1, "", 30014);
    EXPECT_THAT(answers, IsEmpty());

    Clock::Advance(60'000);
    EXPECT_THAT(answers, ElementsAre("2 0 two", "1 30014 "));
}
