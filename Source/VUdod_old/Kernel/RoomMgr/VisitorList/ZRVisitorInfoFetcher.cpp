#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitorInfoFetcher.h"

#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/memberList.pb.h"

using namespace mavu::love;

namespace
{
constexpr size_t maxBatch = 20;
}

void ZRVisitorInfoFetcher::Fetch(std::span<const uint64_t> first, std::span<const uint64_t> others)
{
    if (first.empty() && others.empty())
        return;
    m_first.insert(m_first.end(), first.begin(), first.end());
    m_others.assign(others.begin(), others.end());
    FetchNext();
}

void ZRVisitorInfoFetcher::Reset()
{
    m_first.clear();
    m_others.clear();
    m_requests.Forget();
}

void ZRVisitorInfoFetcher::FetchNext()
{
    auto& queue = m_first.empty() ? m_others : m_first;
    if (queue.empty())
        return;
    const auto end = queue.begin() + ptrdiff_t(std::min(queue.size(), maxBatch));
    GetRoomMemberInfoReq request;
    request.set_room_id(GetRoomId());
    request.mutable_uid_list()->Add(queue.begin(), end);
    queue.erase(queue.begin(), end);
    const auto onReply = [this](const ZRReply& reply, const GetRoomMemberInfoRsp& records)
    {
        // A server that does not answer is not asked further.
        if (reply.code != ErrorCode::TimeOut)
            FetchNext();
        m_onBatch(reply, records);
    };
    if (!m_requests.Send(Command::GetRoomMemberInfo, request, onReply))
        m_onBatch({.code = ErrorCode::NoResult, .askedAt = ZRRequests::Now()}, {});
}
