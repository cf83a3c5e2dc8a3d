#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/LinkMgrEx.h"

#include <utility>

uint32_t CLinkMgrEx::Add(TRICHLINK link)
{
    link.id = m_lastId = m_lastId % (UINT32_MAX - 1) + 1;
    m_links[m_lastId] = std::move(link);
    return m_lastId;
}

const TRICHLINK* CLinkMgrEx::Find(uint32_t id) const
{
    const auto found = m_links.find(id);
    return found == m_links.end() ? nullptr : &found->second;
}

void CLinkMgrEx::Remove(uint32_t id)
{
    if (const auto removed = m_links.extract(id); removed && onLinkRemove)
        onLinkRemove(removed.mapped());
}

void CLinkMgrEx::Clear()
{
    while (!m_links.empty())
        Remove(m_links.begin()->first);
    m_lastId = 0;
}
