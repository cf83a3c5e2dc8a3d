#include "VUdod_old/Kernel/UserMgr/ZRUser.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"

bool ZRUser::Like()
{
    mavu::love::LikeReq request;
    request.set_uid(ZRUtil::Core::GetSelfUid());
    request.set_to_uid(GetUid());
    return m_requests.Send<mavu::love::LikeRsp>(
        Command::Like, request,
        [this](const ZRReply& reply, const mavu::love::LikeRsp& response)
        {
            mavu::love::UserInfo liked;
            liked.set_is_liked(true);
            if (reply.code == ErrorCode::AlreadyLiked)
                PutData(liked);
            else if (reply.Succeeded() && response.has_user_info())
                PutData(response.user_info());
        });
}
