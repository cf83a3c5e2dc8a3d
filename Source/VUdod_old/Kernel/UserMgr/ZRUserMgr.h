#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Base/Util/Requests.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Kernel/UserMgr/IZRUserInner.h"
#include "VUdod_old/Kernel/UserMgr/ZRUpdateQueue.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserProperties.h"

// Keeps one object for each user, and updates it from profiles that were asked for and from pushes. A push
// about an unknown user does not create an object.
class ZRUserMgr_old : public ComClass<IZRUserMgr, IEventSrcImpl<IZRUserMgrEvt>, IKZExtensionProvider>
{
public:
    static constexpr GUID clsid = "{20C2F73E-BB06-4DEF-BC6C-524715D235E1}"_guid;

    ZRUserMgr_old();

    ComPtr<IZRUser> GetUser(uint64_t uid, bool create) override;
    void ClearUsers() override;
    void RequestUpdate(uint64_t uid, ZRUserLevel level) override;

    void GetPropertyList() override { m_properties.GetPropertyList(); }
    ComPtr<IZRBadgeInfo> GetBadgeInfoById(uint32_t id, uint32_t level) override
    {
        return m_properties.GetBadgeInfoById(id, level);
    }
    bool GetUserProperties(uint64_t uid, ZRPropertyType type) override
    {
        return m_properties.GetUserProperties(uid, type);
    }
    void ApplyUserProperties(const mavu::love::UserPropertyList& properties) override
    {
        m_properties.ApplyUserProperties(properties);
    }

    bool IsMigratedToFlick(uint64_t uid) override { return GetFlickAppUserInfo(uid).exist; }
    FlickAppUserInfo GetFlickAppUserInfo(uint64_t uid) override;
    FlickFrequencies GetFlickFrequencies() override { return m_flickFrequencies; }

    ComPtr<IUnknown> GetExtension(const GUID& pointId) override;

private:
    void PutData(uint64_t uid, const mavu::love::UserInfo& record);
    void TellUsers(void (IZRUserInner::*news)());

    void FetchNext();
    bool SendBatch();
    void OnUserInfo(const ZRReply& reply, const mavu::love::GetUserInfoRsp& response);
    void EndBatch(const std::vector<uint64_t>& missing);
    void RequestFlickInfo(uint32_t type, const std::vector<uint64_t>& uids);
    void OnFlickInfo(const ZRReply& reply, const corvane::im::bj::BatchGetUserFlickInfoRsp& response);

    std::unordered_map<uint64_t, ComPtr<IZRUser>> m_users;
    ZRUpdateQueue m_updates;
    ZRUpdateQueue::Batch m_updating; // asked for, and not answered yet
    struct FlickUser
    {
        FlickAppUserInfo info;
        ZRNews news;
    };
    std::unordered_map<uint64_t, FlickUser> m_flickUsers;
    FlickFrequencies m_flickFrequencies;

    ZRUserProperties m_properties{*this, [this] { TellUsers(&IZRUserInner::OnBadgesKnown); }};
    ZRRequests m_requests;
    ZRPushes m_pushes;
    ExtensionPtr<IZRRoomEvt> m_roomEvents;
    ExtensionPtr<IZRLineEvt> m_lineEvents;
};
