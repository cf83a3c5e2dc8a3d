#include "VUdod/Base/Util/News.h"

#include "VUdod/Base/Util/Requests.h"

bool ZRNews::IsOvertaken(const ZRReply& reply) const { return reply.askedAt < m_latest; }

bool ZRNews::Accept(const ZRReply& reply)
{
    if (!reply.Succeeded() || IsOvertaken(reply))
        return false;
    m_latest = reply.askedAt;
    return true;
}

uint64_t ZRNews::Now()
{
    static uint64_t last = 0;
    return ++last;
}
