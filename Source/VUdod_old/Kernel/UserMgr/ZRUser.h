#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Requests.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserImpl.h"

// Any user but the signed-in one.
class ZRUser : public ComSubclass<ZRUserImpl, IEventSrcImpl<IZRUserEvt>>
{
public:
    static constexpr GUID clsid = "{9E6B0FE1-A08B-4401-9822-1958645908CB}"_guid;

    bool Like() override;

private:
    void FireUserInfoChanged() override { Fire(&IZRUserEvt::OnUserInfoChanged, this); }
    void OnLikeReply(const mavu::love::UserInfo& record);
    void SetLiked(bool isLiked);

    ZRRequests m_requests;
};
