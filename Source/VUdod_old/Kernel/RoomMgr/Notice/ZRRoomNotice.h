#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomNotice.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoomPart.h"

class ZRRoomNotice : public ComClass<IZRRoomNotice, IEventSrcImpl<IZRRoomNoticeEvt>>, public ZRRoomPart
{
public:
    static constexpr GUID clsid = "{D5A46F2E-5C3A-4FB8-A32E-718A4351A807}"_guid;

    void GetNotice() override;
    bool SetNotice(std::u16string_view text) override;
    bool DeleteNotice() override;
    HRESULT SetRead() override;

    uint64_t GetNoticeId() override { return m_noticeId; }
    std::u16string GetContent() override { return m_text; }
    bool IsRead() override { return m_isRead; }

    void OnNoticePush(const mavu::love::RoomNoticePush& push);
    void OnRoomLeft();

private:
    void Take(const mavu::love::Notice& notice, bool isRead);

    uint64_t m_noticeId = 0;
    uint32_t m_version = 0;
    std::u16string m_text;
    bool m_isRead = true;
    ZRQuestion m_question{ZRQuestion::KeptByPushes};
    ZRRequests m_requests;
};
