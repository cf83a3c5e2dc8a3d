#pragma once

#include "Platform/Core/Timer.h"
#include "VUdod/Base/Util/Patience.h"

#include <functional>
#include <optional>

struct ZRReply;

// Tells what is news about one thing that answers replace: a balance, a notice, a list. Answers come late and
// in another order, so that one is news only if nothing newer has come since its question.
//
//     ZRNews m_listNews{[this] { RequestList(); }};
//     …
//     m_requests.Send(Command::GetGiftList, request,
//                     [this](const ZRReply& reply, const GetGiftListRsp& list)
//                     {
//                         if (m_listNews.Accept(reply))
//                             ShowList(list);
//                     });
class ZRNews
{
public:
    // Asks again, for things that nobody else asks for again. After a failure the answer is still missing,
    // and what has overtaken an answer may be only a part of the whole. There is a pause before each new
    // question: a server may refuse for an hour, and where news never ends, every answer is overtaken.
    using AskAgain = std::function<void()>;

    explicit ZRNews(AskAgain askAgain = nullptr);
    ~ZRNews();
    ZRNews(const ZRNews&) = delete;
    ZRNews& operator=(const ZRNews&) = delete;

    // Whether the answer replaces what is there. A failure never does.
    bool Accept(const ZRReply& reply);
    // To be called when the question could not be sent.
    void AskLater();
    // Whether something newer has come since the question.
    bool IsOvertaken(const ZRReply& reply) const;

    // A push has come, or the user has changed the thing: the answers to all earlier questions are old.
    void Renew() { m_latest = Now(); }
    // To be called when nobody wants the answer any more. Nothing is asked again until somebody else has
    // asked.
    void Forget();

    // To be called when a request could not be sent, or was not answered: pushes may be lost with it.
    static void MissSomething();
    // To be called when the server is heard again. If anything was missed, everything that is wanted is asked
    // for again.
    static void CatchUp();

    // Later than every moment before, also within one turn of the loop.
    static uint64_t Now();

private:
    const AskAgain m_askAgain;
    uint64_t m_latest = 0;
    bool m_isWanted = true;
    ZRPatience m_patience;
    std::optional<CKZTimerCallbackPtr> m_nextQuestion;
};
