#include "VUdod_old/Kernel/RoomMgr/Notice/ZRRoomNotice.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/room.pb.h"

using namespace mavu::love;

void ZRRoomNotice::GetNotice()
{
    GetRoomNoticeReq request;
    request.set_room_id(GetRoomId());
    m_question.Ask(Command::GetRoomNotice, request,
                   [this](const ZRReply& reply, const GetRoomNoticeRsp& news)
                   {
                       // A reply without a notice means that the room has none; that counts as read.
                       if (reply.Succeeded())
                           Take(news.notice(), news.has_read() || !news.has_notice());
                       Fire(&IZRRoomNoticeEvt::OnNoticeUpdate, this, reply.code);
                   });
}

void ZRRoomNotice::OnRoomLeft()
{
    m_requests.Forget();
    m_question.Forget();
    // The user may have read it by now. The next visit asks the server.
    m_isRead = true;
}

void ZRRoomNotice::OnNoticePush(const RoomNoticePush& push)
{
    if (push.notice().uptime() <= m_version)
        return;
    m_question.Renew();
    Take(push.notice(), ZRUtil::Core::IsSelf(push.notice().uid()));
    Fire(&IZRRoomNoticeEvt::OnNoticeUpdate, this, 0);
}

void ZRRoomNotice::Take(const Notice& notice, bool isRead)
{
    // People write 50 characters at most. The view lays out the whole text at once, and a megabyte of line
    // breaks would take it minutes.
    constexpr size_t longest = 10'000;
    m_noticeId = notice.notice_id();
    m_version = notice.uptime();
    const std::u16string whole = Util::Convert::WSFromUtf8(notice.content());
    m_text = Util::Text::CutAtCluster(whole, longest);
    m_isRead = isRead;
}

bool ZRRoomNotice::SetNotice(std::u16string_view text)
{
    SetRoomNoticeReq request;
    request.set_room_id(GetRoomId());
    request.set_content(Util::Convert::Utf8FromWS(text));
    const auto onReply = [this, text = std::u16string(text)](const ZRReply& reply)
    {
        if (m_question.Accept(reply))
            m_text = text;
        Fire(&IZRRoomNoticeEvt::OnSetNoticeCallback, this, reply.code);
    };
    return m_requests.Send(Command::SetRoomNotice, request, onReply);
}

bool ZRRoomNotice::DeleteNotice()
{
    DelRoomNoticeReq request;
    request.set_room_id(GetRoomId());
    const auto onReply = [this](const ZRReply& reply)
    {
        if (m_question.Accept(reply))
            Take(Notice::default_instance(), true);
        Fire(&IZRRoomNoticeEvt::OnDeleteNoticeCallback, this, reply.code);
    };
    return m_requests.Send(Command::DelRoomNotice, request, onReply);
}

HRESULT ZRRoomNotice::SetRead()
{
    if (m_isRead)
        return E_FAIL;
    SetRoomNoticeReadReq request;
    request.set_room_id(GetRoomId());
    const auto onReply = [this](const ZRReply& reply)
    { Fire(&IZRRoomNoticeEvt::OnSetReadCallback, this, reply.code); };
    m_requests.Send(Command::SetRoomNoticeRead, request, onReply);
    return S_OK;
}
