#pragma once

#include <cstdint>

struct ZRReply;

// Tells what is news about one thing that answers replace: a balance, a notice, a list. Answers come late and
// in another order, so that one is news only if nothing newer has come since its question.
//
//     m_requests.Send(Command::GetBalance, request,
//                     [this](const ZRReply& reply, const GetBalanceRsp& answer)
//                     {
//                         if (m_balanceNews.Accept(reply))
//                             m_balance = answer.balance();
//                     });
class ZRNews
{
public:
    // Whether something newer has come since the question.
    bool IsOvertaken(const ZRReply& reply) const;
    // Whether the answer replaces what is there. A failure does not, nor does an answer that was overtaken:
    // whoever misses something in what came instead asks again.
    bool Accept(const ZRReply& reply);

    // A push has come, or the user has changed the thing: the answers to all earlier questions are old.
    void Renew() { m_latest = Now(); }

    // Later than every moment before, also within one turn of the loop.
    static uint64_t Now();

private:
    uint64_t m_latest = 0;
};
