#include "VUdod/Base/Util/Question.h"

ZRQuestion::ZRQuestion(Kind kind) : m_kind(kind)
{
    m_line->OnPushesMissed = [this]
    {
        if (!m_send || (m_kind != KeptByPushes && IsAnswered()))
            return;
        // An earlier answer may still be on its way, and what it brings would happen twice.
        m_requests.Forget();
        Send();
    };
}

bool ZRQuestion::Send()
{
    m_again.Erase();
    m_sentAt = ZRRequests::Now();
    if (m_send())
        return true;
    AskLater();
    return false;
}

bool ZRQuestion::Accept(const ZRReply& reply, bool isWhole)
{
    // A later question has been answered already, and that answer is newer.
    if (reply.askedAt < m_wholeAt)
        return false;
    if (!m_news.Accept(reply))
        return AskLater(), false;
    if (!isWhole)
        return true;
    m_wholeAt = reply.askedAt;
    // If the question was sent again since, that is not answered yet, and may have to be repeated.
    if (IsAnswered())
    {
        m_patience.Reset();
        m_again.Erase();
    }
    return true;
}

void ZRQuestion::AskLater()
{
    if (m_send)
        m_again.SetTimeout(uint64_t(m_patience.Wait()));
}

void ZRQuestion::Forget()
{
    m_send = nullptr;
    m_requests.Forget();
    m_again.Erase();
    m_patience.Reset();
}
