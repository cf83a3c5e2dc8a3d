#include "Server/Features/Notice/NoticeFeature.h"

#include "Platform/Core/Clock.h"
#include "Server/Demo.h"

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr const char* demoNotices[] = {"欢迎来到周末相亲会！想上台的朋友请先排队，主持人会依次邀请。",
                                       "请文明聊天，尊重每一位嘉宾，不要发广告。",
                                       "喜欢这里就点一下标题栏的星星，下个周末再见。"};

bool IsEditor(const Visitor& visitor)
{
    const USER_TYPE role = visitor.room.Role(visitor.user.Uid());
    return role == USER_TYPE_OWNER || role == USER_TYPE_SUPER_ADMIN;
}
} // namespace

NoticeFeature::NoticeFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetRoomNotice, &NoticeFeature::Get);
    Answer(Command::SetRoomNotice, &NoticeFeature::Set);
    Answer(Command::DelRoomNotice, &NoticeFeature::Delete);
    Answer(Command::SetRoomNoticeRead, &NoticeFeature::MarkRead);
}

void NoticeFeature::Publish(const Room& room, uint64_t author, const std::string& text)
{
    Board& board = m_boards[room.Id()];
    const uint32_t version = std::max(uint32_t(Clock::UnixMilliseconds() / 1000), board.notice.uptime() + 1);
    board.notice.set_notice_id(version);
    board.notice.set_uid(author);
    board.notice.set_room_id(room.Id());
    board.notice.set_uptime(version);
    board.notice.set_content(text);
    board.readers = {author};

    RoomNoticePush push;
    push.set_room_id(room.Id());
    *push.mutable_notice() = board.notice;
    // The author's client knows the new notice from its own request.
    for (const User* const reader : m_server.ClientsIn(room))
        if (reader->Uid() != author)
            m_server.Push(*reader, Push::RoomNotice, push);
}

uint32_t NoticeFeature::Get(Visitor& visitor, const GetRoomNoticeReq&, GetRoomNoticeRsp& reply)
{
    const Board& board = m_boards[visitor.room.Id()];
    reply.set_value_1(0);
    if (board.notice.notice_id())
        *reply.mutable_notice() = board.notice;
    reply.set_has_read(!board.notice.notice_id() || board.readers.contains(visitor.user.Uid()));
    return ErrorCode::Success;
}

uint32_t NoticeFeature::Set(Visitor& visitor, const SetRoomNoticeReq& request)
{
    if (!IsEditor(visitor))
        return ErrorCode::NoAuth;
    Publish(visitor.room, visitor.user.Uid(), request.content());
    return ErrorCode::Success;
}

uint32_t NoticeFeature::Delete(Visitor& visitor, const DelRoomNoticeReq&)
{
    if (!IsEditor(visitor))
        return ErrorCode::NoAuth;
    Notice& notice = m_boards[visitor.room.Id()].notice;
    notice.set_notice_id(0);
    notice.clear_content();
    return ErrorCode::Success;
}

uint32_t NoticeFeature::MarkRead(Visitor& visitor, const SetRoomNoticeReadReq&)
{
    m_boards[visitor.room.Id()].readers.insert(visitor.user.Uid());
    return ErrorCode::Success;
}

// The main room has a notice, and an owner who writes new ones unless the user has come to lead.
void NoticeFeature::PrepareRoom(Crowd& crowd)
{
    if (crowd.room.ShowNo() != Demo::mainRoom)
        return;
    const auto found = std::ranges::find(crowd.There(), USER_TYPE_OWNER,
                                         [&](const User* user) { return crowd.room.Role(user->Uid()); });
    User* const owner = found == crowd.There().end() ? nullptr : *found;
    m_boards[crowd.room.Id()].writer = owner;
    WriteNext(crowd.room, owner ? *owner : crowd.Host());
}

void NoticeFeature::Play(Crowd& crowd)
{
    if (const User* writer = m_boards[crowd.room.Id()].writer; writer && crowd.Happens(Rhythm::newNotice))
        WriteNext(crowd.room, *writer);
}

void NoticeFeature::WriteNext(const Room& room, const User& author)
{
    Publish(room, author.Uid(), demoNotices[m_boards[room.Id()].written++ % std::size(demoNotices)]);
}
} // namespace Server
