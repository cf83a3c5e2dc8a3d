#pragma once

#include "Server/RoomServer.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/Messages.h"
#include "VUdod_old/Protocol/room.pb.h"

#include <gtest/gtest.h>

// A client that asks and notes what it hears.
class TestClient final : public IServerClient
{
public:
    TestClient(RoomServer& server, uint64_t uid) : m_uid(uid), m_connection(server.Connect(uid, *this)) {}

    // Returns the error code. Without an error, the reply is read from the answer, unless that is empty.
    uint32_t Ask(uint32_t command, const google::protobuf::MessageLite& request,
                 google::protobuf::MessageLite* reply = nullptr)
    {
        return AskRaw(command, request.SerializePartialAsString(), reply);
    }
    uint32_t AskRaw(uint32_t command, std::string_view body, google::protobuf::MessageLite* reply = nullptr)
    {
        const size_t answers = m_answers;
        m_connection->Request(++m_request, command, Make<IKZBuffer>(body));
        EXPECT_EQ(m_answers, answers + 1) << "each request is answered once";
        EXPECT_TRUE(!m_code || !m_reply->GetSize()) << "an error carries no content";
        EXPECT_TRUE(!reply || !m_reply->GetSize() ||
                    ParseMessage(*reply, m_reply->GetData(), m_reply->GetSize()));
        return m_code;
    }

    uint32_t Enter(const Server::Room& room, mavu::love::EnterRoomRsp* reply = nullptr)
    {
        mavu::love::EnterRoomReq request;
        request.set_room_id(0);
        request.set_uid(m_uid);
        request.set_value_3(0);
        request.set_value_4(0);
        request.set_show_no(room.ShowNo());
        return Ask(Command::EnterRoom, request, reply);
    }

    // The pushes of that number since the last time.
    std::vector<ComPtr<IKZBuffer>> TakeRaw(uint32_t push)
    {
        std::vector<ComPtr<IKZBuffer>> bodies;
        std::erase_if(m_pushes,
                      [&](const auto& entry)
                      {
                          if (entry.first != push)
                              return false;
                          bodies.push_back(entry.second);
                          return true;
                      });
        return bodies;
    }
    template <class Message>
    std::vector<Message> Take(uint32_t push)
    {
        std::vector<Message> messages;
        for (const auto& body : TakeRaw(push))
            EXPECT_TRUE(ParseMessage(messages.emplace_back(), body->GetData(), body->GetSize()));
        return messages;
    }

    uint64_t Uid() const { return m_uid; }
    bool IsClosed() const { return m_isClosed; }
    void Disconnect() { m_connection.reset(); }

private:
    void OnAnswer(uint32_t request, uint32_t code, std::u16string_view, IKZBuffer* body) override
    {
        EXPECT_EQ(request, m_request);
        m_code = code;
        m_reply = body;
        ++m_answers;
    }
    void OnPush(uint32_t push, IKZBuffer* body) override { m_pushes.push_back({push, body}); }
    void OnClose() override { m_isClosed = true; }

    uint64_t m_uid;
    uint32_t m_request = 0;
    uint32_t m_code = 0;
    size_t m_answers = 0;
    ComPtr<IKZBuffer> m_reply;
    std::vector<std::pair<uint32_t, ComPtr<IKZBuffer>>> m_pushes;
    bool m_isClosed = false;
    std::unique_ptr<ServerConnection> m_connection; // the last member, as it may call this object at once
};
