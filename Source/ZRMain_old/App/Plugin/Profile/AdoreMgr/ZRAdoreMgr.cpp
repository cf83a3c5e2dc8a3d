#include "ZRMain_old/App/Plugin/Profile/AdoreMgr/ZRAdoreMgr.h"

#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user_adore.pb.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

using namespace mavu::love;
using Util::Convert::WSFromUtf8;

namespace
{
constexpr uint32_t pageSize = 5;
}

// The profile card may close before its super like is answered. The server deals with the like first, so the
// balance that it then gives is the new one.
ZRAdoreMgr::~ZRAdoreMgr()
{
    if (const auto gifts = Util::Core::GetService<IZRGift>(); gifts && m_openPayments)
        gifts->RequestBalance();
}

HRESULT ZRAdoreMgr::FetchNextPage()
{
    if (m_pageCount && m_pageNo == m_pageCount - 1)
        return E_FAIL;
    FetchOnePage(m_pageCount ? m_pageNo + 1 : 0);
    return S_OK;
}

HRESULT ZRAdoreMgr::FetchPreviousPage()
{
    if (m_pageNo == 0)
        return E_FAIL;
    FetchOnePage(m_pageNo - 1);
    return S_OK;
}

void ZRAdoreMgr::FetchOnePage(uint32_t pageNo)
{
    m_pageRequest.Forget();
    m_unsentPage.RevokeAll();
    GetUserAdoreListReq request;
    request.set_start(pageNo * pageSize);
    request.set_limit(pageSize);
    request.set_need_type(uint32_t(m_needType));
    const auto onReply = [this, pageNo](const ZRReply& reply, const GetUserAdoreListRsp& page)
    { reply.Succeeded() ? OnPage(pageNo, page) : OnPageFailed(reply.code); };
    if (!m_pageRequest.Send(Command::GetUserAdoreList, request, onReply))
        m_unsentPage.Post(0, &ZRAdoreMgr::OnPageFailed, ErrorCode::NoResult);
}

void ZRAdoreMgr::OnPage(uint32_t pageNo, const GetUserAdoreListRsp& page)
{
    const auto pageCount = uint32_t((uint64_t(page.total_count()) + pageSize - 1) / pageSize);
    // The list has shrunk meanwhile.
    if (pageCount && pageNo >= pageCount)
        return FetchOnePage(pageCount - 1);

    m_pageCount = pageCount;
    m_pageNo = pageCount ? pageNo : 0;
    m_entries.clear();
    for (const UserAdoreInfo& entry : page.user_adore_list())
        m_entries.push_back({.uid = entry.uid(),
                             .nickName = WSFromUtf8(entry.name()),
                             .gender = uint32_t(entry.gender()),
                             .headUrl = WSFromUtf8(entry.avatar()),
                             .isSubscribed = entry.is_subscribe(),
                             .roomName = WSFromUtf8(entry.room_info().name()),
                             .rankIndex = pageNo * pageSize + uint32_t(m_entries.size())});
    Fire(&IZRAdoreMgrEvt::OnAdoreList, this, m_pageNo, ErrorCode::Success);
}

void ZRAdoreMgr::OnPageFailed(uint32_t code) { Fire(&IZRAdoreMgrEvt::OnAdoreList, this, 0u, code); }

void ZRAdoreMgr::AddAdore(ZRAdoreType type, uint64_t uid)
{
    AddUserAdoreReq request;
    request.set_type(uint32_t(type));
    request.set_to_uid(uid);
    request.set_value_3(0);
    ZRGift::FillPayAccount(request);
    m_openPayments += type == ZRAdoreType::Paid;
    const auto onReply = [=, this](const ZRReply& reply) { OnAdoreSent(type, uid, reply.code); };
    if (!m_likes.Send(Command::AddUserAdore, request, onReply))
        m_unsentLikes.Post(0, &ZRAdoreMgr::OnAdoreSent, type, uid, ErrorCode::NoResult);
}

void ZRAdoreMgr::OnAdoreSent(ZRAdoreType type, uint64_t uid, uint32_t code)
{
    m_openPayments -= type == ZRAdoreType::Paid;
    // A like without an answer may have been paid all the same.
    const bool mayBePaid = code == ErrorCode::Success || code == ErrorCode::TimeOut;
    if (const auto gifts = Util::Core::GetService<IZRGift>(); gifts && type == ZRAdoreType::Paid && mayBePaid)
        gifts->RequestBalance();
    Fire(&IZRAdoreMgrEvt::OnSendAdoreResult, this, type, uid, code);
}

void ZRAdoreMgr::CheckMakeFriendsPermission(uint64_t uid)
{
    checkMakeFriendsPermissionReq request;
    request.set_to_uid(uid);
    m_permission.Ask(Command::CheckMakeFriendsPermission, request,
                     [this, uid](const checkMakeFriendsPermissionRsq& answer)
                     {
                         Fire(&IZRAdoreMgrEvt::OnCheckMakeFriendsPermissionResult, this,
                              ZRMakeFriendsPermissionInfo{.uid = uid,
                                                          .myAdoreValue = answer.to_love_value(),
                                                          .peerAdoreValue = answer.be_love_value(),
                                                          .canLike = answer.love_enabled() != 0,
                                                          .canSuperLike = answer.super_love_enabled() != 0,
                                                          .canMakeFriends = answer.make_friends_enabled()});
                     });
}
