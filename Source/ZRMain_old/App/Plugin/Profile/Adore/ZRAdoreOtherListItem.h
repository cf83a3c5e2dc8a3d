#pragma once

#include "VUdod/Base/Util/Requests.h"
#include "ZRMain_old/App/Plugin/Profile/Adore/ZRAdoreListItem.h"
#include "ZRMain_old/App/Plugin/Profile/ZRFollowButtonLogic.h"

// A user whom the signed-in user adores. If that user is also followed, a button opens his or her room.
class ZRAdoreOtherListItem : public ZRAdoreListItem
{
public:
    static constexpr GUID clsid = "{B8AA8274-058D-4A8E-A481-C5B613F9416F}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetInfo(const ZRAdoreInfo& entry) override;

protected:
    void OnDestroy() override { m_requests.Forget(); }

private:
    void OnFollowChange();
    void OnRoomClick();

    uint64_t m_uid = 0;
    ComPtr<IQVButton> m_room;
    ZRFollowButtonLogic m_follow;
    ZRRequests m_requests;
};
