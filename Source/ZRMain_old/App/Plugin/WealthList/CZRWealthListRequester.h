#pragma once

#include "VUdod/Base/Util/Question.h"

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
    std::vector<ZRWealth> m_entries;
    ZRQuestion m_question{ZRQuestion::KeptByPushes};
};
