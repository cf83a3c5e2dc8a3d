#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/room.pb.h"

namespace Server
{
// The notice of a room, which its owner writes.
class NoticeFeature final : public Feature
{
public:
    explicit NoticeFeature(RoomServer& server);

    // A notice without an id means that the room has none.
    const mavu::love::Notice& NoticeOf(const Room& room) { return m_boards[room.Id()].notice; }
    void Publish(const Room& room, uint64_t author, const std::string& text);

    void PrepareRoom(Crowd& crowd) override;
    void Play(Crowd& crowd) override;

private:
    struct Board
    {
        mavu::love::Notice notice;
        std::set<uint64_t> readers;
        const User* writer = nullptr; // the simulated owner
        size_t written = 0;
    };

    uint32_t Get(Visitor& visitor, const mavu::love::GetRoomNoticeReq& request,
                 mavu::love::GetRoomNoticeRsp& reply);
    uint32_t Set(Visitor& visitor, const mavu::love::SetRoomNoticeReq& request);
    uint32_t Delete(Visitor& visitor, const mavu::love::DelRoomNoticeReq& request);
    uint32_t MarkRead(Visitor& visitor, const mavu::love::SetRoomNoticeReadReq& request);
    void WriteNext(const Room& room, const User& author);

    std::map<uint32_t, Board> m_boards; // by room id
};
} // namespace Server
