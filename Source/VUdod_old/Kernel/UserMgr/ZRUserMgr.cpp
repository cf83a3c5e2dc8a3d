#include "VUdod_old/Kernel/UserMgr/ZRUserMgr.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Kernel/UserMgr/ProfileFields.h"
#include "VUdod_old/Kernel/UserMgr/ZRMyUser.h"
#include "VUdod_old/Kernel/UserMgr/ZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/ZrLoveUserInfo.pb.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/room.pb.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <algorithm>

using namespace mavu::love;

namespace
{
// Whose accounts in the live-streaming app are asked for.
constexpr uint32_t flickOfOthers = 0;
constexpr uint32_t flickOfSelf = 1;

// What the room says about a new user goes into the first edit of the profile.
void TakeOver(const EssentialUserInfo& info, IZRUserModify& user)
{
    if (info.has_name())
        user.EditNick(Util::Convert::WSFromUtf8(info.name()));
    if (info.has_gender())
        user.EditGender(info.gender());
    if (info.has_avatar())
        user.EditHeadUrl(Util::Convert::WSFromUtf8(info.avatar()));
}
} // namespace

ZRUserMgr_old::ZRUserMgr_old()
{
    m_roomEvents->OnEssentialInfo = [this](uint64_t, const EnterRoomRsp& room)
    {
        TellUsers(&IZRUserInner::OnNewVisit);
        const auto user = Query<IZRUserModify>(GetUser(ZRUtil::Core::GetSelfUid(), true));
        if (user && room.need_init_user_info())
            TakeOver(room.user_info(), *user);
    };
    m_lineEvents->OnPushesMissed = [this] { TellUsers(&IZRUserInner::OnPushesMissed); };
    m_pushes.On(Push::SendGift,
                [this](const SendGiftPush& push)
                {
                    if (push.has_to_user_info())
                        PutData(push.send_gift_req().to_uid(), push.to_user_info());
                });
    for (const auto& push : {Push::Like, Push::Like2})
        m_pushes.On(push,
                    [this](const LikePush& push) { PutData(push.user_info().uid(), push.user_info()); });
}

ComPtr<IZRUser> ZRUserMgr_old::GetUser(uint64_t uid, bool create)
{
    if (const auto known = m_users.find(uid); known != m_users.end())
        return known->second;
    if (!uid || !create)
        return nullptr;
    ComPtr<IZRUser> user;
    if (ZRUtil::Core::IsSelf(uid))
        user = Make<ZRMyUser>();
    else
        user = Make<ZRUser>();
    Query<IZRUserInner>(user)->SetUid(uid);
    m_users[uid] = user;
    return user;
}

void ZRUserMgr_old::ClearUsers()
{
    const auto users = std::exchange(m_users, {});
    const uint64_t self = ZRUtil::Core::GetSelfUid();
    if (const auto user = users.find(self); user != users.end())
        m_users.insert(*user);
}

void ZRUserMgr_old::PutData(uint64_t uid, const UserInfo& record)
{
    if (const auto user = Query<IZRUserInner>(GetUser(uid, false)))
        user->PutData(record);
}

void ZRUserMgr_old::TellUsers(void (IZRUserInner::*news)())
{
    for (const auto& [uid, user] : std::unordered_map(m_users))
        (Query<IZRUserInner>(user).Get()->*news)();
}

void ZRUserMgr_old::RequestUpdate(uint64_t uid, ZRUserLevel level)
{
    if (m_updating.level >= level && std::ranges::find(m_updating.uids, uid) != m_updating.uids.end())
        return;
    m_updates.Add(uid, level);
    FetchNext();
}

// Sends the next batch once the last one has ended.
void ZRUserMgr_old::FetchNext()
{
    while (m_updating.uids.empty() && !m_updates.IsEmpty())
    {
        Util::Log::Write(Util::Log::Information, u"UserMgr", u"schedule update tobe count:%d",
                         m_updates.Count());
        m_updating = m_updates.TakeBatch();
        if (!SendBatch())
            EndBatch(std::vector(m_updating.uids));
    }
}

bool ZRUserMgr_old::SendBatch()
{
    const uint64_t self = ZRUtil::Core::GetSelfUid();
    GetUserInfoReq request;
    std::vector<uint64_t> others;
    for (const uint64_t uid : m_updating.uids)
    {
        Util::Log::Write(Util::Log::Information, u"UserMgr", u"launch update userId:%llu, mask: %u", uid,
                         m_updating.level);
        auto& wanted = *request.add_id_seq_list();
        wanted.set_uid(uid);
        const auto user = GetUser(uid, true);
        wanted.set_seq(user ? user->GetSeq(m_updating.level) : 0);
        if (const auto inner = Query<IZRUserInner>(user))
            inner->OnUpdateSent(m_updating.level);
        if (uid != self)
            others.push_back(uid);
    }
    *request.mutable_info() = ProfileFields::Wanted(m_updating.level);

    RequestFlickInfo(flickOfOthers, others);
    RequestFlickInfo(flickOfSelf, {self});
    return m_requests.Send(Command::GetUserInfo, request,
                           [this](const ZRReply& reply, const GetUserInfoRsp& response)
                           { OnUserInfo(reply, response); });
}

void ZRUserMgr_old::OnUserInfo(const ZRReply& reply, const GetUserInfoRsp& response)
{
    const ComPtr<IZRUserMgr> held = this;
    auto missing = m_updating.uids;
    if (reply.Succeeded())
        for (const UserInfo& info : response.user_info_list())
            if (const auto user = Query<IZRUserInner>(GetUser(info.uid(), false)))
            {
                user->OnUpdateReply(info, m_updating.level, reply);
                std::erase(missing, info.uid());
            }
    EndBatch(missing);
    FetchNext();
}

void ZRUserMgr_old::EndBatch(const std::vector<uint64_t>& missing)
{
    m_updating.uids.clear();
    for (const uint64_t uid : missing)
    {
        Util::Log::Write(Util::Log::Failure, u"UserMgr", u"GetUserInfo Fail, user id: %llu", uid);
        if (const auto user = Query<IZRUserInner>(GetUser(uid, false)))
            user->OnUpdateFailed(m_updating.level);
    }
}

void ZRUserMgr_old::RequestFlickInfo(uint32_t type, const std::vector<uint64_t>& uids)
{
    constexpr uint32_t byUid = 1;
    corvane::im::bj::BatchGetUserFlickInfoReq request;
    request.set_id_type(byUid);
    request.mutable_user_id_list()->Assign(uids.begin(), uids.end());
    request.set_type(type);
    m_requests.Send(Command::BatchGetUserFlickInfo, request,
                    [this](const ZRReply& reply, const corvane::im::bj::BatchGetUserFlickInfoRsp& response)
                    {
                        if (reply.Succeeded() && response.result() == 0)
                            OnFlickInfo(reply, response);
                        else if (reply.Succeeded())
                            Util::Log::Write(Util::Log::Failure, u"UserMgr",
                                             u"error! BatchGetUserFlickInfoRsp result = %u",
                                             response.result());
                    });
}

void ZRUserMgr_old::OnFlickInfo(const ZRReply& reply,
                                const corvane::im::bj::BatchGetUserFlickInfoRsp& response)
{
    if (response.has_privilege_frequency())
        m_flickFrequencies.privilege = response.privilege_frequency();
    if (response.has_guide_frequency())
        m_flickFrequencies.guide = response.guide_frequency();
    const ComPtr<IZRUserMgr> held = this;
    for (const auto& user : response.user_info_list())
    {
        const FlickAppUserInfo info{.uin = user.uin(),
                                    .exist = user.exist(),
                                    .zr_uid = user.zr_uid(),
                                    .flick_uid = user.flick_uid(),
                                    .flick_id = user.flick_id(),
                                    .nick_name = Util::Convert::WSFromUtf8(user.nick_name()),
                                    .gender = user.gender(),
                                    .logo_url = Util::Convert::WSFromUtf8(user.logo_url()),
                                    .full_logo = Util::Convert::WSFromUtf8(user.full_logo()),
                                    .in_white_list = user.in_white_list() != 0};
        FlickUser& known = m_flickUsers[info.zr_uid];
        if (!known.news.Accept(reply))
            continue;
        known.info = info;
        Fire(&IZRUserMgrEvt::OnFlickAppUserInfo, info);
    }
}

FlickAppUserInfo ZRUserMgr_old::GetFlickAppUserInfo(uint64_t uid)
{
    const auto known = m_flickUsers.find(uid);
    return known == m_flickUsers.end() ? FlickAppUserInfo() : known->second.info;
}

ComPtr<IUnknown> ZRUserMgr_old::GetExtension(const GUID& pointId)
{
    return pointId == IZRRoomEvt::iid ? static_cast<IUnknown*>(m_roomEvents.Get()) : nullptr;
}
