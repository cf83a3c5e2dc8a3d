#include "VUdod/Base/Util/News.h"

#include "VUdod/Base/Util/Requests.h"

bool ZRNews::Accept(const ZRReply& reply)
{
    if (!reply.Succeeded())
        return false;
    if (!IsOvertaken(reply))
    {
        m_latest = reply.askedAt;
        m_patience.Reset();
        m_nextQuestion.reset();
        return true;
    }
    if (m_askAgain)
    {
        if (!m_nextQuestion)
            m_nextQuestion.emplace([this](uint32_t) { m_askAgain(); });
        m_nextQuestion->SetTimeout(uint64_t(m_patience.Wait()));
    }
    return false;
}

bool ZRNews::IsOvertaken(const ZRReply& reply) const { return reply.askedAt < m_latest; }

uint64_t ZRNews::Now()
{
    static uint64_t last = 0;
    return ++last;
}
