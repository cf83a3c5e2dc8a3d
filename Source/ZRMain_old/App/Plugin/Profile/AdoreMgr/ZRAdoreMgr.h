#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRAdoreMgr.h"

class ZRAdoreMgr : public ComClass<IZRAdoreMgr, IEventSrcImpl<IZRAdoreMgrEvt>>
{
public:
    ~ZRAdoreMgr() override;

    void SetNeedType(ZRAdoreNeedType type) override { m_needType = type; }
    ZRAdoreNeedType GetNeedType() override { return m_needType; }
    HRESULT FetchNextPage() override;
    HRESULT FetchPreviousPage() override;
    void Refresh() override { FetchOnePage(m_pageNo); }
    const std::vector<ZRAdoreInfo>& GetAdoreList() override { return m_entries; }
    uint32_t GetPageCount() override { return m_pageCount; }
    uint32_t GetCurPageNo() override { return m_pageNo; }

    void AddAdore(ZRAdoreType type, uint64_t uid) override;
    void CheckMakeFriendsPermission(uint64_t uid) override;

private:
    void FetchOnePage(uint32_t pageNo);
    void OnPage(uint32_t pageNo, const mavu::love::GetUserAdoreListRsp& page);
    void OnPageFailed(uint32_t code);
    void OnAdoreSent(ZRAdoreType type, uint64_t uid, uint32_t code);

    ZRAdoreNeedType m_needType = ZRAdoreNeedType::None;
    uint32_t m_pageCount = 0;
    uint32_t m_pageNo = 0;
    std::vector<ZRAdoreInfo> m_entries;

    // Only the latest request for a page counts; a new one drops the one before.
    ZRRequests m_pageRequest;
    AsyncTask::ScopedRunnableMethodFactory<ZRAdoreMgr> m_unsentPage{this};
    ZRQuestion m_permission;
    ZRRequests m_likes;
    uint32_t m_openPayments = 0;
    AsyncTask::ScopedRunnableMethodFactory<ZRAdoreMgr> m_unsentLikes{this};
};
