#include "Server/RoomChat.h"
#include "Tests/Fixtures/HostTest.h"
#include "VUdod/Include/ZR/Core/IZRConversationMgr.h"
#include "VUdod_old/Protocol/Commands.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{
class HostChatTest : public HostTest
{
protected:
    HostChatTest()
    {
        server.behind = &roomServer;
        m_received->OnMessageRecv = [this](IZRMessage* message) { heard.push_back(Describe(message)); };
        host.core->GetConversationMgr()->AddNewMessageSink(m_received);
        m_sent->OnCallback = [this](uint32_t code, IZRMessage* message)
        { heard.push_back("sent " + std::to_string(code) + " " + Describe(message)); };
    }

    void Say(uint64_t roomId, std::u16string_view text)
    {
        const auto message = Util::Core::CreateObject<IZRMessage>();
        const auto tag = Util::Core::CreateObject<IZRCustomElement>();
        tag->SetTag("MIF");
        tag->SetData(std::string("\0\xFF", 2));
        const auto words = Util::Core::CreateObject<IZRTextElement>();
        words->SetText(text);
        const auto face = Util::Core::CreateObject<IZRFaceElement>();
        face->SetFaceIndex(84);
        message->AddElement(tag);
        message->AddElement(words);
        message->AddElement(face);
        host.core->GetConversationMgr()
            ->GetConversation(roomId, IZRConversationMgr::RoomChat)
            ->Send(message, m_sent);
    }

    std::vector<std::string> heard;

private:
    static std::string Describe(IZRMessage* message)
    {
        std::string text = message->GetSender() + ":";
        for (uint32_t i = 0; i < message->GetElementCount(); ++i)
        {
            const auto element = message->GetElement(i);
            if (const auto words = Query<IZRTextElement>(element))
                text += " " + Util::Convert::Utf8FromWS(words->GetText());
            else if (const auto face = Query<IZRFaceElement>(element))
                text += " face" + std::to_string(face->GetFaceIndex());
            else if (const auto custom = Query<IZRCustomElement>(element))
                text += " " + custom->GetTag() + std::to_string(custom->GetData().size());
        }
        return text;
    }

    SinkPtr<IZRNewMessageSink> m_received;
    SinkPtr<IZRSendCallback> m_sent;
};
} // namespace

TEST_F(HostChatTest, CarriesWhatPeopleSayInTheRoom)
{
    Server::Room& room = roomServer.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
    Server::User& self = roomServer.AddUser(1001, "Ann", mavu::love::GENDER_FEMALE);
    Say(10888, u"outside");
    Clock::Advance(0);
    EXPECT_THAT(heard, ElementsAre("sent 6012 : MIF2 outside face84"));

    heard.clear();
    roomServer.Enter(self, room);
    Say(10888, u"你好");
    roomServer.Push(room, RoomChat::Said, RoomChat::Write(RoomChat::Line(10888, 2001, u"Bob", u"hello")));
    roomServer.Push(room, RoomChat::Said, Make<IKZBuffer>("rubbish"));
    Clock::Advance(0);
    EXPECT_THAT(heard,
                ElementsAre("sent 0 : MIF2 你好 face84", "1001: MIF2 你好 face84", "2001: MIF12 hello"));

    heard.clear();
    room.Silence(1001);
    Say(10888, u"muted");
    Clock::Advance(0);
    server.Refuse();
    Say(10888, u"cut off");
    Clock::Advance(0);
    EXPECT_THAT(heard, ElementsAre("sent 10017 : MIF2 muted face84", "sent 6012 : MIF2 cut off face84"));
}
