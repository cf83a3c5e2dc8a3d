#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Patience.h"
#include "VUdod/Base/Util/Requests.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoomPart.h"

namespace google::protobuf
{
template <class T>
class RepeatedPtrField;
}

// Each list comes whole, under a number that grows, and replaces an older one.
class ZRWaitingList : public ComClass<IZRWaitingList, IZRWaitingListModify, IEventSrcImpl<IZRWaitingListEvt>>,
                      public ZRRoomPart
{
public:
    static constexpr GUID clsid = "{BF399F4C-B5FF-47B0-88D6-1DC8E38AF5F2}"_guid;

    HRESULT RequestWaitingList() override { return Request(true, true); }
    bool IsKnown() override { return m_isKnown; }
    std::vector<ComPtr<IZRUser>> GetUsers(ZRWaitingType type) override;
    uint32_t GetCount(ZRWaitingType type) override;

    void ApplyWaitingInfo(const mavu::love::WaitingInfo& info) override;
    void NotifyWaitingListChanged() override;
    // Fetches the lists that the server has in a newer version.
    void OnHeartBeatInfo(const mavu::love::HeartbeatRsp& news);

private:
    struct List
    {
        std::vector<ComPtr<IZRUser>> users;
        uint32_t seq = 0;
        bool isUpdating = false;
    };
    using Entries = google::protobuf::RepeatedPtrField<mavu::love::WaitingUser>;

    HRESULT Request(bool male, bool female);
    static bool Replace(List& list, uint32_t seq, const Entries& entries, uint32_t gender);

    List m_male;
    List m_female;
    bool m_isKnown = false;
    ZRPatience m_patience; // before a heartbeat asks again, when no answer came
    ZRRequests m_requests;
};
