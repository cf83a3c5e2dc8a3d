#include "ZRMain_old/App/Plugin/WealthList/CZRWealthListRequester.h"

#include "Platform/Core/Log.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/gift.pb.h"

using namespace mavu::love;

namespace
{
void LogFailure(uint32_t code)
{
    Util::Log::Write(Util::Log::Failure, u"WealthList", u"Request WealthList Error code=%d!", code);
}
} // namespace

void CZRWealthListRequester::RequestWealthList(uint64_t roomId)
{
    m_roomId = roomId;
    GetWealthRankReq request;
    request.set_room_id(uint32_t(roomId));
    const auto onReply = [this](const ZRReply& reply, const GetWealthRankRsp& ranking)
    {
        if (!reply.Succeeded())
            LogFailure(reply.code);
        if (!m_news.Accept(reply))
            return;
        m_entries.resize(size_t(ranking.user_wealths_size()));
        std::ranges::transform(ranking.user_wealths(), m_entries.begin(),
                               [](const UserWealth& entry) {
                                   return ZRWealth{entry.uid(), entry.wealth()};
                               });
        m_onReady();
    };
    if (m_requests.Send(Command::GetWealthRank, request, onReply))
        return;
    LogFailure(ErrorCode::NoResult);
    m_news.AskLater();
}
