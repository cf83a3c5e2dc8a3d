#include "VUdod/Base/Util/News.h"

#include "VUdod/Base/Util/Requests.h"

#include <vector>

namespace
{
// All that can ask again, in the order in which they were made.
std::vector<ZRNews*> askers;
bool hasMissed = false;
} // namespace

ZRNews::ZRNews(AskAgain askAgain) : m_askAgain(std::move(askAgain))
{
    if (m_askAgain)
        askers.push_back(this);
}

ZRNews::~ZRNews()
{
    std::erase(askers, this);
    hasMissed &= !askers.empty();
}

bool ZRNews::Accept(const ZRReply& reply)
{
    m_isWanted = true;
    if (reply.Succeeded() && !IsOvertaken(reply))
    {
        m_latest = reply.askedAt;
        m_patience.Reset();
        m_nextQuestion.reset();
        return true;
    }
    AskLater();
    return false;
}

void ZRNews::AskLater()
{
    if (!m_askAgain)
        return;
    m_isWanted = true;
    if (!m_nextQuestion)
        m_nextQuestion.emplace([this](uint32_t) { m_askAgain(); });
    m_nextQuestion->SetTimeout(uint64_t(m_patience.Wait()));
}

void ZRNews::Forget()
{
    m_isWanted = false;
    m_nextQuestion.reset();
}

bool ZRNews::IsOvertaken(const ZRReply& reply) const { return reply.askedAt < m_latest; }

void ZRNews::MissSomething() { hasMissed = true; }

void ZRNews::CatchUp()
{
    if (!std::exchange(hasMissed, false))
        return;
    for (ZRNews* const asker : askers)
        if (asker->m_isWanted)
        {
            asker->m_patience.Reset();
            asker->AskLater();
        }
}

uint64_t ZRNews::Now()
{
    static uint64_t last = 0;
    return ++last;
}
