#include "Tests/Fixtures/HostTest.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Notes every answer as one text: the request's body, then how it ended.
class HostChannelTest : public HostTest
{
protected:
    HostChannelTest()
    {
        m_sink->OnRecvReply =
            [this](IKZBuffer* reply, IKZBuffer* request, uint32_t, uint32_t code, std::u16string_view)
        { Note(request, std::to_string(code) + ":" + std::string(reply->Bytes())); };
        m_sink->OnTimeOut = [this](IKZBuffer* request, uint32_t) { Note(request, "time-out"); };
    }

    bool Send(uint32_t command, const char* body)
    {
        m_requests.push_back(Make<IKZBuffer>(body));
        return SUCCEEDED(host.channel->Send(m_requests.back(), command, 0, m_sink));
    }
    std::vector<std::string> Answers() { return std::exchange(m_answers, {}); }

private:
    void Note(IKZBuffer* request, const std::string& end)
    {
        EXPECT_TRUE(std::any_of(m_requests.begin(), m_requests.end(),
                                [=](auto& sent) { return sent.Get() == request; }))
            << "not the buffer that was sent";
        m_answers.push_back(std::string(request->Bytes()) + " " + end);
    }

    std::vector<ComPtr<IKZBuffer>> m_requests;
    std::vector<std::string> m_answers;
    SinkPtr<IZRNetSendSink> m_sink;
};
} // namespace

TEST_F(HostChannelTest, AnswersEachRequestOnceAndFromTheLoop)
{
    EXPECT_TRUE(Send(1, "first"));
    EXPECT_TRUE(Send(1, "second"));
    EXPECT_TRUE(Send(2, "third"));
    server.Reply(2, "x");
    server.Reply(1, "", 30014);
    EXPECT_THAT(Answers(), IsEmpty());

    Clock::Advance(9'999);
    EXPECT_THAT(Answers(), ElementsAre("third 0:x", "first 30014:"));
    Clock::Advance(1);
    EXPECT_THAT(Answers(), ElementsAre("second time-out"));
    server.Reply(1, "late");
    Clock::Advance(60'000);
    EXPECT_THAT(Answers(), IsEmpty());
}

TEST_F(HostChannelTest, TimesOutWhatIsOpenWhenTheConnectionEnds)
{
    for (const auto& close :
         std::vector<std::function<void()>>{[&] { server.Close(); }, [&] { host.channel->Close(); }})
    {
        Send(1, "answered");
        Send(2, "open");
        server.Reply(1);
        close();
        EXPECT_TRUE(Send(3, "on a new connection"));
        Clock::Advance(0);
        EXPECT_THAT(Answers(), ElementsAre("answered 0:", "open time-out"));
        server.Reply(3);
        Clock::Advance(60'000);
        EXPECT_THAT(Answers(), ElementsAre("on a new connection 0:"));
    }
}

TEST_F(HostChannelTest, RefusesRequestsWhileTheServerTakesNobody)
{
    server.Refuse();
    EXPECT_FALSE(Send(1, "refused"));
    server.Refuse(false);
    EXPECT_TRUE(Send(1, "taken"));
    server.Reply(1);
    Clock::Advance(60'000);
    EXPECT_THAT(Answers(), ElementsAre("taken 0:"));
}

TEST_F(HostChannelTest, GivesEveryPushToAllExtensionsInOrder)
{
    std::vector<std::string> heard;
    const auto listen = [&](ExtensionPtr<IZRSvrPush>& sink, std::string name)
    {
        sink->OnSvrPush = [&heard, name](IKZBuffer* body, uint32_t push)
        {
            heard.push_back(name + std::to_string(push) + std::string(body->Bytes()));
            return E_FAIL;
        };
    };
    ExtensionPtr<IZRSvrPush> a;
    auto gone = std::make_unique<ExtensionPtr<IZRSvrPush>>();
    ExtensionPtr<IZRSvrPush> b;
    listen(a, "a");
    listen(*gone, "gone");
    listen(b, "b");
    Send(1, "connects");
    gone.reset();

    server.Push(4001, "x");
    server.Push(4002, "y");
    EXPECT_THAT(heard, IsEmpty());
    Clock::Advance(0);
    EXPECT_THAT(heard, ElementsAre("a4001x", "b4001x", "a4002y", "b4002y"));
}
