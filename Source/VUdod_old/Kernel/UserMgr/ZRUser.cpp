#include "VUdod_old/Kernel/UserMgr/ZRUser.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"

bool ZRUser::Like()
{
    mavu::love::LikeReq request;
    request.set_uid(ZRUtil::Core::GetSelfUid());
    request.set_to_uid(GetUid());
    return m_requests.Send(Command::Like, request,
                           [this](const ZRReply& reply, const mavu::love::LikeRsp& response)
                           {
                               if (reply.code == ErrorCode::AlreadyLiked)
                                   SetLiked(true);
                               else if (reply.Succeeded() && response.has_user_info())
                                   OnLikeReply(response.user_info());
                               else if (reply.Succeeded())
                                   Util::Log::Write(Util::Log::Failure, u"ZRKernel|ZRUser",
                                                    u"OnRecvReply_Like, !rsp.has_user_info()");
                           });
}

// When somebody else likes the user, a newer record may come before this reply. The reply then only tells
// whether the signed-in user likes the user.
void ZRUser::OnLikeReply(const mavu::love::UserInfo& record)
{
    if (!IsOvertaken(record))
        PutData(record);
    else if (record.has_is_liked())
        SetLiked(record.is_liked());
}

void ZRUser::SetLiked(bool isLiked)
{
    m_profile.set_is_liked(isLiked);
    FireUserInfoChanged();
}
