#include "VUdod_old/Kernel/UserMgr/ZRUpdateQueue.h"

void ZRUpdateQueue::Add(uint64_t uid, ZRUserLevel level)
{
    const auto [entry, isNew] = m_places.try_emplace(uid, Place{m_lastNumber + 1, level});
    Place& place = entry->second;
    if (isNew)
    {
        LineOf(level)[++m_lastNumber] = uid;
    }
    else if (place.level < level)
    {
        LineOf(level).insert(LineOf(place.level).extract(place.number));
        place.level = level;
    }
}

ZRUpdateQueue::Batch ZRUpdateQueue::TakeBatch()
{
    const bool isFull =
        m_brief.empty() || (!m_full.empty() && m_full.begin()->first < m_brief.begin()->first);
    Batch batch{.level = isFull ? ZRUserLevel::Full : ZRUserLevel::Brief};
    const size_t most = isFull ? 1 : 5;
    Line& line = LineOf(batch.level);
    while (batch.uids.size() < most && !line.empty())
    {
        const uint64_t uid = line.extract(line.begin()).mapped();
        m_places.erase(uid);
        batch.uids.push_back(uid);
    }
    return batch;
}
