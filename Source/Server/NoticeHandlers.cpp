#include "Server/Handler.h"

#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/room.pb.h"

using namespace mavu::love;

// The notice of a room, which its owner writes.
namespace Server
{
namespace
{
uint32_t CheckIsEditor(const Visitor& visitor)
{
    const USER_TYPE role = visitor.room.Role(visitor.user.Uid());
    return role == USER_TYPE_OWNER || role == USER_TYPE_SUPER_ADMIN ? ErrorCode::Success : ErrorCode::NoAuth;
}

uint32_t GetNotice(Visitor& visitor, const GetRoomNoticeReq&, GetRoomNoticeRsp& reply)
{
    const Notice& notice = visitor.room.Notice();
    reply.set_value_1(0);
    if (notice.notice_id())
        *reply.mutable_notice() = notice;
    reply.set_has_read(!notice.notice_id() || visitor.room.HasReadNotice(visitor.user.Uid()));
    return ErrorCode::Success;
}

uint32_t SetNotice(Visitor& visitor, const SetRoomNoticeReq& request)
{
    if (const uint32_t refusal = CheckIsEditor(visitor))
        return refusal;
    visitor.room.SetNotice(visitor.user.Uid(), request.content());
    return ErrorCode::Success;
}

uint32_t DeleteNotice(Visitor& visitor, const DelRoomNoticeReq&)
{
    if (const uint32_t refusal = CheckIsEditor(visitor))
        return refusal;
    visitor.room.DeleteNotice();
    return ErrorCode::Success;
}

uint32_t ReadNotice(Visitor& visitor, const SetRoomNoticeReadReq&)
{
    visitor.room.ReadNotice(visitor.user.Uid());
    return ErrorCode::Success;
}

constexpr Handler handlers[] = {
    Answer<GetNotice>(Command::GetRoomNotice), Answer<SetNotice>(Command::SetRoomNotice),
    Answer<DeleteNotice>(Command::DelRoomNotice), Answer<ReadNotice>(Command::SetRoomNoticeRead)};
} // namespace

std::span<const Handler> NoticeHandlers() { return handlers; }
} // namespace Server
