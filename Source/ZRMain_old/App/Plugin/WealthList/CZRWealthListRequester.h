#pragma once

#include "VUdod/Base/Util/Requests.h"

struct ZRWealth
{
    uint64_t uid;
    uint32_t wealth;
};

// Fetches the wealth ranking of a room. A failure is logged, and keeps the entries.
class CZRWealthListRequester
{
public:
    // The handler runs when the entries are new.
    void RequestWealthList(uint64_t roomId, std::function<void()> onReady);
    // In the server's order.
    const std::vector<ZRWealth>& GetWealthList() const { return m_entries; }

private:
    std::vector<ZRWealth> m_entries;
    ZRRequests m_requests;
};
