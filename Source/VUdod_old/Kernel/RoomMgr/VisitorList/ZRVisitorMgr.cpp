#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitorMgr.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Kernel/RoomMgr/ZRDatingList.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"
#include "VUdod_old/Protocol/memberList.pb.h"
#include "VUdod_old/Protocol/push.pb.h"

using namespace mavu::love;

namespace
{
constexpr uint32_t needPage = 0;
constexpr uint32_t needRoleHolders = 1;
constexpr uint64_t clearInterval = 600'000;
constexpr uint64_t fullPageInterval = 10'000;

// The order of the role holders, the smallest first: by peerage, then by role, then by wealth.
using Precedence = std::tuple<bool, uint32_t, uint32_t, uint32_t, uint32_t>;

Precedence GetPrecedence(ZRVisitor* visitor)
{
    constexpr uint32_t last = UINT32_MAX;
    if (!visitor)
        return {true, last, last, last, last};
    const ZRPeeragesInfo& peerage = visitor->Peerage();
    const bool hasPeerage = peerage.effective && peerage.level;
    const uint32_t rank = visitor->GetWeekWealthRank();
    return {!hasPeerage, hasPeerage ? last - peerage.timeEffective : last,
            hasPeerage ? last - peerage.level : last,
            last - ZRRoleVisitorMgr::Rank(ZRRoleVisitorMgr::RoleFromFlags(visitor->GetRoleFlags())),
            rank ? rank : last};
}
} // namespace

ZRVisitorMgr::ZRVisitorMgr()
    : m_lastClear(Clock::Now64()),
      m_roles(*this),
      m_fetcher(std::bind_front(&ZRVisitorMgr::OnRecords, this))
{
    m_seatEvents->OnDatingListChange = [this](IZRDatingList*) { m_roles.UpdateSeatUsers(*m_seats); };
}

void ZRVisitorMgr::SetRoom(IZRRoom* room)
{
    ZRRoomPart::SetRoom(room);
    m_fetcher.SetRoom(room);
    m_roles.SetRoom(room);
}

void ZRVisitorMgr::SetDatingList(ZRDatingList* seats)
{
    m_seats = seats;
    m_seatEvents.SetEvtSrc(static_cast<IZRDatingList*>(seats));
}

HRESULT ZRVisitorMgr::FetchNextPage()
{
    if (m_page.no && m_page.no >= m_page.Count())
        return E_FAIL;
    FetchPage(m_page.no + 1);
    return S_OK;
}

HRESULT ZRVisitorMgr::FetchPreviousPage()
{
    if (m_page.no <= 1)
        return E_FAIL;
    FetchPage(m_page.no - 1);
    return S_OK;
}

void ZRVisitorMgr::RefetchCurPage() { FetchPage(std::max(m_page.no, 1u)); }

// The page that was asked for last is the one that counts.
void ZRVisitorMgr::FetchPage(uint32_t no)
{
    GetRoomMemberUidListReq request;
    request.set_room_id(GetRoomId());
    request.set_need_type(needPage);
    request.set_page_no(no);
    const uint32_t asked = m_askedPages + 1;
    const auto onReply = [=, this](const ZRReply& reply, const GetRoomMemberUidListRsp& page)
    {
        if (asked != m_askedPages)
            return;
        m_askedNo = 0;
        if (reply.Succeeded())
            return OnPage(page);
        m_patience.WaitUntilCalm();
        m_missedNo = no;
        TellFailure(reply.code);
    };
    m_missedNo = no;
    if (!m_requests.Send(Command::GetRoomMemberUidList, request, onReply))
        return m_tasks.Post(0, &ZRVisitorMgr::TellFailure, ErrorCode::NoResult);
    m_missedNo = 0;
    m_askedPages = asked;
    m_askedNo = no;
    m_pushesSinceAsked.clear();
}

// Shows the page at once if it has role holders and all their records are known, and else when records come.
void ZRVisitorMgr::OnPage(const GetRoomMemberUidListRsp& page)
{
    ZRVisitorPage before = std::move(m_page);
    m_page = {.no = page.page_no(),
              .totalCount = page.total_count(),
              .pageSize = page.page_size(),
              .refreshInterval = page.refresh_interval(),
              .stamp = page.member_seq(),
              .arrived = Clock::Now64()};
    m_page.Fill({page.uid_list().data(), size_t(page.uid_list_size())}, page.role_count());
    for (const MemberInfoListPush& push : std::exchange(m_pushesSinceAsked, {}))
        UpdatePage(push);
    // People who are still on the page keep their records, or the list would shrink and grow again with every
    // refresh.
    for (const uint64_t uid : before.Others())
        if (!m_page.Contains(uid))
            m_visitors.erase(uid);

    std::vector<uint64_t> unknown;
    for (const uint64_t uid : m_page.RoleHolders())
        if (!Find(uid))
            unknown.push_back(uid);
    const ComPtr<IZRVisitorMgr> held = this;
    m_pageNews.Renew();
    if (unknown.empty() && (m_page.roleCount || m_page.uids.empty()))
        ShowPage();
    // Records that are known may be old, too: pushes get lost with a connection.
    auto others = m_page.uids;
    std::erase_if(others, [&](uint64_t uid) { return std::ranges::find(unknown, uid) != unknown.end(); });
    m_fetcher.Fetch(unknown, others);
}

void ZRVisitorMgr::OnRecords(const ZRReply& reply, const GetRoomMemberInfoRsp& records)
{
    const ComPtr<IZRVisitorMgr> held = this;
    UpdateVisitors(reply, records);
    // The records may have been requested for an earlier page. Then they count only if they happen to
    // complete the current page, and a failure does not count at all.
    if (m_pageNews.IsOvertaken(reply) && !(reply.Succeeded() && IsComplete()))
        return;
    if (!reply.Succeeded())
    {
        m_patience.WaitUntilCalm();
        m_page.recordsError = reply.code;
        // A heartbeat will find the page outdated, and fetch it again.
        m_page.stamp = 0;
    }
    ShowPage();
}

bool ZRVisitorMgr::IsComplete() { return GetVisitorList().size() == m_page.uids.size(); }

void ZRVisitorMgr::TellFailure(uint32_t code) { Fire(&IZRVisitorMgrEvt::OnVisitorList, this, 0, code); }

void ZRVisitorMgr::ShowPage()
{
    // The user has turned the page and waits for the next one. News of the old page would bring that back.
    const uint32_t awaited = m_askedNo ? m_askedNo : m_missedNo;
    if (awaited && awaited != m_page.no)
        return;
    m_page.isShown = !m_page.recordsError || IsComplete();
    if (!m_page.isShown)
        return TellFailure(m_page.recordsError);
    std::vector<std::pair<Precedence, uint64_t>> roleHolders;
    for (const uint64_t uid : m_page.RoleHolders())
        roleHolders.emplace_back(GetPrecedence(Find(uid)), uid);
    // People of equal rank are sorted by uid, so that the order does not depend on whose record came first.
    std::ranges::sort(roleHolders);
    std::ranges::transform(roleHolders, m_page.uids.begin(), &std::pair<Precedence, uint64_t>::second);
    Fire(&IZRVisitorMgrEvt::OnVisitorList, this, m_page.no, 0);
}

// Ignores the records of people who have left since the request.
void ZRVisitorMgr::UpdateVisitors(const ZRReply& reply, const GetRoomMemberInfoRsp& records)
{
    if (!reply.Succeeded())
        return;
    const ComPtr<IZRVisitorMgr> held = this;
    for (const MemberInfo& record : records.member_info_list())
    {
        ZRVisitor* visitor = Find(record.uid());
        const bool isWanted = visitor ? visitor->news.Accept(reply)
                                      : m_page.Contains(record.uid()) || m_roles.Contains(record.uid());
        if (isWanted)
            UpdateVisitor(record, false);
    }
}

ComPtr<ZRVisitor> ZRVisitorMgr::UpdateVisitor(const MemberInfo& record, bool isNew)
{
    auto& known = m_visitors[record.uid()];
    if (!known)
        known = Make<ZRVisitor>();
    const ComPtr<ZRVisitor> visitor = known;
    const bool hasPeerage = visitor->Update(record);
    if (record.has_user_property_list())
        if (const auto users = Util::Core::GetService<IZRUserMgr>())
            users->ApplyUserProperties(record.user_property_list());
    if (hasPeerage)
        Fire(&IZRVisitorMgrEvt::OnVisitorPeeragesChange, visitor.Get(), isNew);
    const bool isRanked = record.role_flags() & ZRRoleFlag::WealthRank;
    Fire(&IZRVisitorMgrEvt::OnVisitorWealthRankChange, record.uid(),
         isRanked ? record.week_wealth_rank() : 0);
    return visitor;
}

void ZRVisitorMgr::OnMemberInfoListPush(const MemberInfoListPush& push)
{
    const ComPtr<IZRVisitorMgr> held = this;
    m_roles.OnMemberInfoListPush(push);
    if (m_askedNo)
        m_pushesSinceAsked.push_back(push);
    if (m_page.no)
        UpdatePage(push);
    for (const MemberInfo& record : push.add_member_list())
        UpdateVisitor(record, true)->news.Renew();
    for (const MemberInfo& record : push.del_member_list())
        m_visitors.erase(record.uid());
    for (const MemberInfo& record : push.change_member_list())
        UpdateVisitor(record, false)->news.Renew();
    if (m_page.isShown)
        ShowPage();
}

void ZRVisitorMgr::UpdatePage(const MemberInfoListPush& push)
{
    for (const bool hasRole : {true, false})
        for (const MemberInfo& record : push.add_member_list())
            if (hasRole == (record.role_flags() != 0))
                m_page.Add(record.uid(), hasRole);
    for (const MemberInfo& record : push.del_member_list())
        m_page.Remove(record.uid());
    for (const MemberInfo& record : push.change_member_list())
        m_page.Change(record.uid(), record.role_flags() != 0);
}

void ZRVisitorMgr::OnHeartBeatInfo(const HeartbeatRsp& news)
{
    ClearVisitors();
    m_roles.OnHeartBeat();
    if (m_askedNo || m_patience.Left())
        return;
    if (m_missedNo)
        return FetchPage(m_missedNo);
    if (!m_page.no)
        return;
    // A page is thin when people have left it: those on the next page do not move up by themselves.
    const size_t count = m_page.uids.size();
    const bool isLast = m_page.no >= m_page.Count();
    const bool isThin = isLast ? count == 0 : count < m_page.pageSize / 3;
    const bool isOld = m_page.stamp < news.member_seq();
    const uint64_t age = Clock::Now64() - m_page.arrived;
    const bool isOnlyPage = m_page.Count() == 1 && m_page.no == 1;
    const bool isOverfull = isOnlyPage && count >= m_page.pageSize && age > fullPageInterval;
    if (isThin || (isOld && (isOverfull || age > m_page.refreshInterval * uint64_t(1000))))
        RefetchCurPage();
}

// Forgets people who are neither on the page nor have a role or a seat.
void ZRVisitorMgr::ClearVisitors()
{
    if (Clock::Now64() - m_lastClear <= clearInterval ||
        m_visitors.size() <= m_page.uids.size() + m_roles.Count())
        return;
    m_lastClear = Clock::Now64();
    const std::unordered_set<uint64_t> page(m_page.uids.begin(), m_page.uids.end());
    std::erase_if(m_visitors, [&](const auto& visitor)
                  { return !page.contains(visitor.first) && !m_roles.Contains(visitor.first); });
}

void ZRVisitorMgr::Clear()
{
    m_page = {};
    m_askedNo = 0;
    m_missedNo = 0;
    m_pushesSinceAsked.clear();
    m_patience.Reset();
    m_visitors.clear();
    m_roles.Clear();
    m_fetcher.Reset();
    m_requests.Forget();
    m_roleHolders.Forget();
    m_tasks.RevokeAll();
}

void ZRVisitorMgr::FetchRoleVisitors()
{
    GetRoomMemberUidListReq request;
    request.set_room_id(GetRoomId());
    request.set_need_type(needRoleHolders);
    request.set_page_no(0);
    m_roleHolders.Ask(Command::GetRoomMemberUidList, request,
                      [this](const GetRoomMemberUidListRsp& holders)
                      {
                          m_roles.SetRoleList({holders.uid_list().data(), size_t(holders.uid_list_size())});
                          if (m_seats)
                              m_roles.UpdateSeatUsers(*m_seats);
                      });
}

bool ZRVisitorMgr::CheckPermission(ZRUserAction action, uint64_t operatorUid, uint64_t targetUid)
{
    return m_roles.CheckPermission(action, operatorUid, targetUid);
}

uint32_t ZRVisitorMgr::GetVisitorCount()
{
    const bool isOnlyPage = m_page.Count() == 1 && m_page.no == 1;
    return isOnlyPage ? uint32_t(m_page.uids.size()) : m_page.totalCount;
}

ZRVisitor* ZRVisitorMgr::Find(uint64_t uid)
{
    const auto found = m_visitors.find(uid);
    return found == m_visitors.end() ? nullptr : found->second.Get();
}

ZRVisitors ZRVisitorMgr::GetVisitorList()
{
    ZRVisitors visitors;
    for (const uint64_t uid : m_page.uids)
        if (ZRVisitor* visitor = Find(uid))
            visitors.push_back(visitor);
    return visitors;
}

ZRVisitors ZRVisitorMgr::SearchVisitorsByNick(std::u16string_view key)
{
    const std::string part = Util::Convert::Utf8FromWS(key);
    std::vector<uint64_t> uids;
    for (const auto& [uid, visitor] : m_visitors)
        if (!part.empty() && visitor->Nick().find(part) != std::string::npos)
            uids.push_back(uid);
    return FindVisitorsByUids(uids);
}

ZRVisitors ZRVisitorMgr::FindVisitorsByUids(std::span<const uint64_t> uids)
{
    const std::set<uint64_t> inOrder(uids.begin(), uids.end());
    const uint64_t self = ZRUtil::Core::GetSelfUid();
    ZRVisitors visitors;
    for (const uint64_t uid : inOrder)
        if (ZRVisitor* visitor = Find(uid); visitor && uid != self)
            visitors.push_back(visitor);
    return visitors;
}

HRESULT ZRVisitorMgr::SetVisitorIllegal(uint64_t uid, uint32_t illegal)
{
    const ComPtr<ZRVisitor> visitor = Find(uid);
    if (!visitor)
        return E_FAIL;
    visitor->SetIllegal(illegal);
    Fire(&IZRVisitorMgrEvt::OnVisitorIllegalChange, visitor.Get(), illegal);
    return S_OK;
}
