#pragma once

#include "VUdod/Base/Util/Requests.h"

// Tells what is news about one thing. Answers come late and in another order, so that one is news only if
// nothing newer has come since its question.
class ZRNews
{
public:
    // Whether the answer replaces what is there. A failure never does.
    bool Accept(const ZRReply& reply)
    {
        const bool isNews = reply.Succeeded() && !IsOvertaken(reply);
        if (isNews)
            m_latest = reply.askedAt;
        return isNews;
    }
    // Whether something newer has come since the question.
    bool IsOvertaken(const ZRReply& reply) const { return reply.askedAt < m_latest; }
    // A push has come, or the user has changed the thing: the answers to all earlier questions are old.
    void Renew() { m_latest = ZRRequests::Now(); }

private:
    uint64_t m_latest = 0;
};
