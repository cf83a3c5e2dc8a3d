#pragma once

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Timer.h"
#include "VUdod/Base/Util/News.h"
#include "VUdod/Base/Util/Patience.h"
#include "VUdod/Base/Util/Requests.h"

// Tells everybody that the server is heard again after a gap, in which pushes may have been lost.
struct IZRLineEvt final : EventSet<IZRLineEvt>
{
    static constexpr GUID iid = "{7B0C2B5E-6C1D-4E0B-9E5C-2F4D1A7C3E61}"_guid;

    Event<> OnPushesMissed{"OnPushesMissed ()"};
};

// One thing that the room asks the server for, and that each answer replaces: a balance, a notice, a list.
// It is asked for like any request, but until an answer has come:
//
//     m_stock.Ask(Command::GetGiftList, GetGiftListReq(), [this](const GetGiftListRsp& list) { … });
//
// The same question is sent again, after pauses that grow, when it could not be sent, was refused or lost, or
// when something newer has overtaken its answer. For requests that change something there is ZRRequests.
class ZRQuestion
{
public:
    enum Kind
    {
        AskedOnce,    // until there is an answer
        KeptByPushes, // and after each gap in which pushes may have been lost
    };

    explicit ZRQuestion(Kind kind = AskedOnce);

    // Sends the question at once, and from now on this one alone. The request is a message, or a function
    // that makes it, for one with keys that change. The handler gets the answer, and only if it is news; or
    // (const ZRReply& reply, const Response& answer), and each failure, too. It may ask anew, or destroy the
    // question. False when the question could not be sent yet.
    template <class Request, class Response, class Handler>
    bool Ask(const CommandOf<Request, Response>& command,
             const std::type_identity_t<std::function<Request()>>& request, Handler handler,
             std::source_location place = std::source_location::current())
    {
        const auto onReply =
            [this, handler = std::move(handler)](const ZRReply& reply, const Response& answer)
        {
            const bool isNews = Accept(reply, true);
            if constexpr (std::invocable<const Handler&, const ZRReply&, const Response&>)
            {
                if (isNews || !reply.Succeeded())
                    handler(reply, answer);
            }
            else if (isNews)
                handler(answer);
        };
        m_send = [=, this] { return m_requests.Send(command, request(), onReply, place); };
        return Send();
    }
    template <class Request, class Response, class Handler>
    bool Ask(const CommandOf<Request, Response>& command, const std::type_identity_t<Request>& request,
             Handler handler, std::source_location place = std::source_location::current())
    {
        return Ask(
            command, [=] { return request; }, std::move(handler), place);
    }

    // False while the answer is on its way.
    bool IsAnswered() const { return m_wholeAt > m_sentAt; }
    // Somebody has asked, and waits for the answer.
    bool IsOpen() const { return m_send && !IsAnswered(); }

    // For the answer to another request that tells about the same thing. If that request failed, it may have
    // changed the thing all the same, so the question is asked again.
    bool Accept(const ZRReply& reply) { return Accept(reply, false); }
    // Asks again after a pause. Call this when a request that should have changed the thing could not be
    // sent.
    void AskLater();
    // A push has come, or the user has changed the thing: the answers to all earlier questions are old.
    void Renew() { m_news.Renew(); }
    bool IsOvertaken(const ZRReply& reply) const { return m_news.IsOvertaken(reply); }
    // Nobody wants the answer any more.
    void Forget();

private:
    bool Accept(const ZRReply& reply, bool isWhole);
    bool Send();

    const Kind m_kind;
    std::function<bool()> m_send; // empty while nobody has asked
    // Both are by the count of ZRRequests::Now.
    uint64_t m_sentAt = 0;  // when the question was sent last
    uint64_t m_wholeAt = 0; // when that question was sent whose answer is the latest
    ZRNews m_news;
    ZRPatience m_patience;
    CKZTimerCallbackPtr m_again{[this](uint32_t) { Send(); }};
    ZRRequests m_requests;
    ExtensionPtr<IZRLineEvt> m_line;
};
