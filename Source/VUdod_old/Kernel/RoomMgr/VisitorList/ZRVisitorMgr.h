#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod/Base/Util/Patience.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRRoleVisitorMgr.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitor.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitorPage.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoomPart.h"
#include "VUdod_old/Protocol/push.pb.h"

class ZRDatingList;

// The server keeps the list of members. Here is one page of it, and the records of those on the page and of
// others whom the server has told of.
class ZRVisitorMgr : public ComClass<IZRVisitorMgr, IEventSrcImpl<IZRVisitorMgrEvt>>, public ZRRoomPart
{
public:
    static constexpr GUID clsid = "{2CF7BC70-35C1-4979-88D3-ABC9FFDA6ABE}"_guid;

    ZRVisitorMgr();

    void SetRoom(IZRRoom* room);
    void SetDatingList(ZRDatingList* seats);

    HRESULT FetchNextPage() override;
    HRESULT FetchPreviousPage() override;
    void RefetchCurPage() override;
    uint32_t GetCurPageNo() override { return m_page.no; }
    uint32_t GetPageCount() override { return m_page.Count(); }
    uint32_t GetVisitorCount() override;
    ZRVisitors GetVisitorList() override;

    ComPtr<IZRVisitor> FindVisitor(uint64_t uid) override { return Find(uid); }
    ZRVisitors SearchVisitorsByNick(std::u16string_view key) override;
    ZRVisitors FindVisitorsByUids(std::span<const uint64_t> uids) override;
    HRESULT SetVisitorIllegal(uint64_t uid, uint32_t illegal) override;

    void FetchRoleVisitors() override;
    bool CheckPermission(ZRUserAction action, uint64_t operatorUid, uint64_t targetUid) override;

    void OnHeartBeatInfo(const mavu::love::HeartbeatRsp& news);
    void OnMemberInfoListPush(const mavu::love::MemberInfoListPush& push);
    // Call this when the user leaves the room. Forgets the page and all records.
    void Clear();

    ZRVisitor* Find(uint64_t uid);
    void UpdateVisitors(const ZRReply& reply, const mavu::love::GetRoomMemberInfoRsp& records);

private:
    void FetchPage(uint32_t no);
    void OnPage(const mavu::love::GetRoomMemberUidListRsp& page);
    void UpdatePage(const mavu::love::MemberInfoListPush& push);
    void OnRecords(const ZRReply& reply, const mavu::love::GetRoomMemberInfoRsp& records);
    bool IsComplete();
    // Puts the role holders in order, and tells everybody. A page that lacks records which could not be had
    // is a failure.
    void ShowPage();
    void TellFailure(uint32_t code);
    ComPtr<ZRVisitor> UpdateVisitor(const mavu::love::MemberInfo& record, bool isNew);
    void ClearVisitors();

    std::unordered_map<uint64_t, ComPtr<ZRVisitor>> m_visitors;
    uint64_t m_lastClear;
    ZRVisitorPage m_page;
    ZRNews m_pageNews;
    ZRPatience m_patience; // before a heartbeat asks again for what did not come
    uint32_t m_askedPages = 0;
    uint32_t m_askedNo = 0;  // the page that is under way
    uint32_t m_missedNo = 0; // the page that did not come; a heartbeat asks again
    // Pushes that came while a page is under way: the server may have sent them before it read the page, or
    // after.
    std::vector<mavu::love::MemberInfoListPush> m_pushesSinceAsked;

    ZRRoleVisitorMgr m_roles;
    ZRQuestion m_roleHolders{ZRQuestion::KeptByPushes};
    ZRVisitorInfoFetcher m_fetcher;
    ZRRequests m_requests;
    AsyncTask::ScopedRunnableMethodFactory<ZRVisitorMgr> m_tasks{this};
    ComPtr<ZRDatingList> m_seats;
    EventSink<IZRDatingListEvt> m_seatEvents;
};
