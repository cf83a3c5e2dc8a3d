#pragma once

#include "VUdod/Base/Util/Requests.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoomPart.h"

#include <deque>
#include <span>

// Fetches the records of people in a room, a batch at a time; each answer asks for the next batch.
class ZRVisitorInfoFetcher : public ZRRoomPart
{
public:
    // Called at the end of a batch, with the records that came. A batch that cannot be sent ends at once.
    using OnBatch =
        std::function<void(const ZRReply& reply, const mavu::love::GetRoomMemberInfoRsp& records)>;

    explicit ZRVisitorInfoFetcher(OnBatch onBatch) : m_onBatch(std::move(onBatch)) {}

    // The first ones go before all others, in batches of their own. The others take the place of those from
    // earlier calls who are still waiting.
    void Fetch(std::span<const uint64_t> first, std::span<const uint64_t> others);
    void Reset();

private:
    void FetchNext();

    const OnBatch m_onBatch;
    std::deque<uint64_t> m_first;
    std::deque<uint64_t> m_others;
    ZRRequests m_requests;
};
