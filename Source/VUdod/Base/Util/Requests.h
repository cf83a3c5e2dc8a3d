#pragma once

#include "VUdod/Base/Util/Protocol.h"
#include "VUdod_old/Protocol/Commands.h"

#include <functional>
#include <source_location>

// How a request ended.
struct ZRReply
{
    uint32_t code; // 0: success; else the server's code, ErrorCode::TimeOut, or ErrorCode::NoResult for a
                   // successful reply that cannot be read
    std::u16string_view text;  // the server's, often empty
    bool isUnreadable = false; // the server reported success, and the code says NoResult
    uint64_t askedAt = 0;      // by the count of ZRRequests::Now

    bool Succeeded() const { return code == 0; }
    // For a request whose outcome does not depend on the content of the reply.
    uint32_t ServerCode() const { return isUnreadable ? 0 : code; }
};

// Sends requests for the object that has it as a member. All requests are sent, answered, read and failed in
// the same way:
//
//     EnterRoomReq request;
//     request.set_room_id(…);
//     m_requests.Send(Command::EnterRoom, request,
//                     [this](const ZRReply& reply, const EnterRoomRsp& room) { … });
//
// The handler runs once, from the loop, unless the owner has gone by then. It gets as much of the message as
// could be read, also with an error code: some failed replies tell the state that made them fail. A handler
// that needs only the code leaves the message out.
//
// Use this class to get something done. To find something out, use a ZRQuestion.
class ZRRequests
{
public:
    ZRRequests();

    // False when the request could not be sent: it is logged, and the handler never runs.
    template <class Request, class Response, class Handler>
    bool Send(const CommandOf<Request, Response>& command, const std::type_identity_t<Request>& request,
              Handler handler, std::source_location place = std::source_location::current())
    {
        const auto answer = [handler = std::move(handler)](ZRReply reply, const IKZBuffer* body)
        {
            if constexpr (std::invocable<const Handler&, const ZRReply&>)
                handler(reply);
            else
            {
                Response response;
                if (body && !Read(response, *body, reply))
                    response.Clear();
                handler(reply, response);
            }
        };
        return SendRaw(command, request, answer, place);
    }

    // Drops the requests that are under way: their handlers will not run.
    void Forget() { m_pending.clear(); }

    // A count that is greater at each call, also within one turn of the loop.
    static uint64_t Now();

private:
    // The body is null after a time-out.
    using Answer = std::function<void(const ZRReply& reply, const IKZBuffer* body)>;
    struct Pending
    {
        ComPtr<IKZBuffer> request;
        uint64_t sentAt;
        Answer answer;
    };

    bool SendRaw(uint32_t command, const google::protobuf::MessageLite& request, Answer answer,
                 const std::source_location& place);
    void Finish(IKZBuffer* request, uint32_t command, ZRReply reply, const IKZBuffer* body);
    static bool Read(google::protobuf::MessageLite& response, const IKZBuffer& body, ZRReply& reply);

    std::vector<Pending> m_pending;
    SinkPtr<IZRNetSendSink> m_sink;
};
