#include "VUdod/Base/Util/Requests.h"

#include "Platform/Core/Log.h"

#include <algorithm>

ZRRequests::ZRRequests()
{
    m_sink->OnRecvReply = [this](IKZBuffer* reply, IKZBuffer* request, uint32_t command, uint32_t code,
                                 std::u16string_view text) {
        Finish(request, command, {code, text}, reply);
    };
    m_sink->OnTimeOut = [this](IKZBuffer* request, uint32_t command) {
        Finish(request, command, {ErrorCode::TimeOut, u""}, nullptr);
    };
}

bool ZRRequests::SendRaw(uint32_t command, const google::protobuf::MessageLite& request, Answer answer,
                         const std::source_location& place)
{
    const auto buffer = ZRUtil::Protocol::SerializeMessageToBuffer(request);
    if (!ZRUtil::Protocol::SendRequest(buffer, command, m_sink))
    {
        Util::Log::Write(Util::Log::Failure, {u"ZRProtoBase", place}, u"%s Send Fail!",
                         Command::NameOf(command));
        return false;
    }
    m_pending.push_back({buffer, Now(), std::move(answer)});
    return true;
}

// The channel hands the request back with its answer, so that several requests of one command can be told
// apart.
void ZRRequests::Finish(IKZBuffer* request, uint32_t command, ZRReply reply, const IKZBuffer* body)
{
    const auto found = std::find_if(m_pending.begin(), m_pending.end(),
                                    [=](const Pending& pending) { return pending.request.Get() == request; });
    if (found == m_pending.end())
        return;
    const Pending done = std::move(*found);
    m_pending.erase(found);
    if (!reply.Succeeded())
        Util::Log::Write(Util::Log::Failure, u"ZRProtoBase", u"%s Recv Error=%u", Command::NameOf(command),
                         reply.code);
    reply.askedAt = done.sentAt;
    done.answer(reply, body);
}

uint64_t ZRRequests::Now()
{
    static uint64_t last = 0;
    return ++last;
}

bool ZRRequests::Read(google::protobuf::MessageLite& response, const IKZBuffer& body, ZRReply& reply)
{
    if (!reply.Succeeded() && body.GetSize() == 0)
        return false;
    if (ZRUtil::Protocol::ParseBufferToMessage(response, &body))
        return true;
    if (reply.Succeeded())
    {
        reply.code = ErrorCode::NoResult;
        reply.isUnreadable = true;
    }
    return false;
}
