#include "Server/Handler.h"

#include "VUdod_old/Protocol/ZrLoveUserInfo.pb.h"
#include "VUdod_old/Protocol/activity.pb.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <algorithm>

using namespace mavu::love;

// Profiles, likes, account numbers, badges and wings.
namespace Server
{
namespace
{
constexpr int mostUsersAtOnce = 100;

uint32_t GetProfiles(Caller& caller, const GetUserInfoReq& request, GetUserInfoRsp& reply)
{
    if (request.id_seq_list_size() > mostUsersAtOnce)
        return Refusal::BadRequest;
    for (const UserIdSeq& wanted : request.id_seq_list())
    {
        const User* user = caller.server.FindUser(wanted.uid());
        *reply.add_user_info_list() = (user ? *user : User(wanted.uid(), "", GENDER_NONE))
                                          .ProfileFor(caller.user, request.info(), wanted.seq());
    }
    return ErrorCode::Success;
}

uint32_t EditProfile(Caller& caller, const EditUserInfoReq& request)
{
    const UserInfo& edit = request.user_info();
    User& user = caller.user;
    if (edit.uid() != user.Uid())
        return Refusal::BadRequest;
    const bool isNameTaken =
        edit.has_name() &&
        std::ranges::any_of(caller.server.Users(), [&](const auto& entry)
                            { return &entry.second != &user && entry.second.profile.name() == edit.name(); });
    if (isNameTaken)
        return ErrorCode::NameAlreadyExists;
    user.Edit(edit);
    user.isNew = false;
    if (user.room)
        user.room->TouchMember(user.Uid());
    return ErrorCode::Success;
}

uint32_t LikeUser(Caller& caller, const LikeReq& request, LikeRsp& reply)
{
    const User& fan = caller.user;
    if (request.uid() != fan.Uid() || request.to_uid() == fan.Uid())
        return Refusal::BadRequest;
    User* target = caller.server.FindUser(request.to_uid());
    if (!target)
        return Refusal::NoSuchUser;
    if (!caller.server.Like(fan, *target))
        return ErrorCode::AlreadyLiked;
    *reply.mutable_user_info() = target->Numbers();
    reply.mutable_user_info()->set_is_liked(true);
    return ErrorCode::Success;
}

uint32_t GetTags(Caller&, const GetUserTagsReq&, GetUserTagsRsp& reply)
{
    for (const char* tag : {"阳光开朗", "安静内向", "热爱运动", "文艺青年", "美食家", "工作狂"})
        reply.add_user_tags(tag);
    for (const char* trend : {"温柔体贴", "幽默风趣", "成熟稳重", "志同道合", "爱笑的人"})
        reply.add_trends(trend);
    for (const char* pastime : {"看电影", "去旅行", "做饭", "爬山", "听音乐会", "逛公园"})
        reply.add_dosomethings(pastime);
    return ErrorCode::Success;
}

uint32_t GetAccount(Caller& caller, const RelaUinUid& request, GetUinSkeyResp& reply)
{
    const User* user = caller.server.FindUser(request.uid());
    if (!user)
        return Refusal::NoSuchUser;
    reply.set_uin(user->account);
    return ErrorCode::Success;
}

uint32_t GetProperties(Caller& caller, const GetPropertyReq&, GetPropertyRsp& reply)
{
    reply = caller.server.Properties();
    return ErrorCode::Success;
}

uint32_t GetUserProperties(Caller& caller, const BatchGetUserPropertyReq& request,
                           BatchGetUserPropertyRsp& reply)
{
    if (request.uids_size() > mostUsersAtOnce)
        return Refusal::BadRequest;
    // There is no love-day ranking here.
    if (request.property_type() != PROPERTY_TYPE_GENERAL)
        return ErrorCode::Success;
    for (const uint64_t uid : request.uids())
        if (const User* user = caller.server.FindUser(uid))
            *reply.add_user_property_list() = user->properties;
    return ErrorCode::Success;
}

// Nobody has moved to the live app.
uint32_t GetLiveAppUsers(Caller&, const corvane::im::bj::BatchGetUserFlickInfoReq&,
                         corvane::im::bj::BatchGetUserFlickInfoRsp& reply)
{
    reply.set_result(0);
    return ErrorCode::Success;
}

constexpr Handler handlers[] = {Answer<GetProfiles>(Command::GetUserInfo),
                                Answer<EditProfile>(Command::EditUserInfo),
                                Answer<LikeUser>(Command::Like),
                                Answer<GetTags>(Command::GetUserTags),
                                Answer<GetAccount>(Command::GetUin),
                                Answer<GetProperties>(Command::GetProperty),
                                Answer<GetUserProperties>(Command::BatchGetUserProperty),
                                Answer<GetLiveAppUsers>(Command::BatchGetUserFlickInfo)};
} // namespace

std::span<const Handler> UserHandlers() { return handlers; }
} // namespace Server
