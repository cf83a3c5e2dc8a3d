#pragma once

#include "VUdod/Base/Util/News.h"
#include "VUdod/Base/Util/Requests.h"

struct ZRWealth
{
    uint64_t uid;
    uint32_t wealth;
};

// Fetches the wealth ranking of a room. A failure is logged, keeps the entries, and is tried again.
class CZRWealthListRequester
{
public:
    // The handler runs when the entries are new.
    explicit CZRWealthListRequester(std::function<void()> onReady) : m_onReady(std::move(onReady)) {}

    void RequestWealthList(uint64_t roomId);
    // The givers in the server's order.
    const std::vector<ZRWealth>& GetWealthList() const { return m_entries; }

private:
    const std::function<void()> m_onReady;
    uint64_t m_roomId = 0;
    std::vector<ZRWealth> m_entries;
    ZRNews m_news{[this] { RequestWealthList(m_roomId); }};
    ZRRequests m_requests;
};
