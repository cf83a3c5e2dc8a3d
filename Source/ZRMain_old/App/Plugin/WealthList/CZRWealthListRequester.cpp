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
    GetWealthRankReq request;
    request.set_room_id(uint32_t(roomId));
    const auto onReply = [this](const ZRReply& reply, const GetWealthRankRsp& ranking)
    {
        if (!reply.Succeeded())
            return LogFailure(reply.code);
        m_entries.resize(size_t(ranking.user_wealths_size()));
        std::ranges::transform(ranking.user_wealths(), m_entries.begin(),
                               [](const UserWealth& entry) {
                                   return ZRWealth{entry.uid(), entry.wealth()};
                               });
        m_onReady();
    };
    if (!m_question.Ask(Command::GetWealthRank, request, onReply))
        LogFailure(ErrorCode::NoResult);
}
