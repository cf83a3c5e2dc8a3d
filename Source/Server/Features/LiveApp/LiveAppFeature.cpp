#include "Server/Features/LiveApp/LiveAppFeature.h"

using namespace corvane::im::bj;

namespace Server
{
LiveAppFeature::LiveAppFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::BatchGetUserFlickInfo, &LiveAppFeature::GetAccounts);
}

uint32_t LiveAppFeature::GetAccounts(Caller&, const BatchGetUserFlickInfoReq& request,
                                     BatchGetUserFlickInfoRsp& reply)
{
    reply.set_result(0);
    for (const uint64_t uid : request.user_id_list())
        if (const User* const user = m_moved.contains(uid) ? m_server.FindUser(uid) : nullptr)
        {
            FlickUserInfo& account = *reply.add_user_info_list();
            account.set_uin(user->account);
            account.set_exist(true);
            account.set_zr_uid(uid);
            account.set_flick_uid(uid);
            account.set_flick_id(user->account);
            account.set_nick_name(user->profile.name());
        }
    return ErrorCode::Success;
}

// The host, and one in ten of the others.
void LiveAppFeature::PreparePerson(Crowd& crowd, User& user)
{
    if ((user.Uid() - crowd.Host().Uid()) % 10 == 0)
        Move(user);
}
} // namespace Server
