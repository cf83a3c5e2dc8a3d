#include "Platform/Core/EventSource.h"
#include "Tests/VUdod_old/RoomMgr/RoomTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomNotice.h"
#include "VUdod_old/Protocol/push.pb.h"

#include <gmock/gmock.h>

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class RoomNoticeTest : public InRoomTest
{
protected:
    using Ends = std::vector<std::pair<std::string, uint32_t>>;

    RoomNoticeTest()
    {
        const auto record = [this](std::string name)
        { return [this, name](IZRRoomNotice*, uint32_t code) { m_ends.emplace_back(name, code); }; };
        m_events->OnNoticeUpdate = record("update");
        m_events->OnSetNoticeCallback = record("set");
        m_events->OnDeleteNoticeCallback = record("delete");
        m_events->OnSetReadCallback = record("read");
        m_events.SetEvtSrc(notice);
    }

    static void Fill(Notice& notice, uint32_t version, const std::string& text, uint64_t author = 5)
    {
        notice.set_notice_id(version * 10);
        notice.set_uid(author);
        notice.set_uptime(version);
        notice.set_content(text);
    }
    Ends Push(uint32_t version, const std::string& text, uint64_t author = 5, uint32_t room = roomId)
    {
        RoomNoticePush push;
        push.set_room_id(room);
        Fill(*push.mutable_notice(), version, text, author);
        server.Push(Push::RoomNotice, push);
        return Take();
    }
    Ends Answer(uint32_t command, std::string_view bytes = {}, uint32_t code = 0)
    {
        EXPECT_TRUE(server.Reply(command, bytes, code));
        return Take();
    }
    Ends Take()
    {
        Clock::Advance(0);
        return std::exchange(m_ends, {});
    }

    const ComPtr<IZRRoomNotice> notice = room->GetRoomNotice();

private:
    Ends m_ends;
    EventSink<IZRRoomNoticeEvt> m_events;
};

const std::pair<std::string, uint32_t> updated{"update", 0};
} // namespace

TEST_F(RoomNoticeTest, ShowsTheNewestNoticeOfItsRoom)
{
    EXPECT_EQ(notice->SetRead(), E_FAIL);
    GetRoomNoticeRsp reply;
    reply.set_value_1(0);
    Fill(*reply.mutable_notice(), 3, "three");
    notice->GetNotice();
    EXPECT_THAT(Answer(Command::GetRoomNotice, reply.SerializeAsString()), ElementsAre(updated));
    EXPECT_EQ(notice->GetContent(), u"three");
    EXPECT_EQ(notice->GetNoticeId(), 30u);
    EXPECT_FALSE(notice->IsRead());
    EXPECT_EQ(notice->SetRead(), S_OK);
    EXPECT_THAT(Answer(Command::SetRoomNoticeRead), ElementsAre(std::pair("read", 0)));

    EXPECT_THAT(Push(3, "again"), IsEmpty());
    EXPECT_THAT(Push(9, "next door", 5, roomId + 1), IsEmpty());
    notice->GetNotice();
    EXPECT_THAT(Push(4, "own", self), ElementsAre(updated));
    EXPECT_TRUE(notice->IsRead());
    // The reply was on its way when the push came.
    EXPECT_THAT(Answer(Command::GetRoomNotice, reply.SerializeAsString()), IsEmpty());
    EXPECT_EQ(notice->GetContent(), u"own");

    // Somebody deleted the notice and wrote a new one while the user was away.
    Fill(*reply.mutable_notice(), 1, "anew");
    notice->GetNotice();
    EXPECT_THAT(Answer(Command::GetRoomNotice, reply.SerializeAsString()), ElementsAre(updated));
    EXPECT_EQ(notice->GetContent(), u"anew");

    Push(2, std::string(1 << 20, '\n'));
    EXPECT_EQ(notice->GetContent().size(), 10'000u) << "the view lays out the whole text at once";
    Push(3, "anew");

    notice->GetNotice();
    EXPECT_THAT(Answer(Command::GetRoomNotice, "no message"),
                ElementsAre(std::pair("update", ErrorCode::NoResult)));
    notice->GetNotice();
    Clock::Advance(10000);
    EXPECT_THAT(Take(), ElementsAre(std::pair("update", ErrorCode::TimeOut)));
    EXPECT_EQ(notice->GetContent(), u"anew");
}

TEST_F(RoomNoticeTest, PublishesAndDeletes)
{
    notice->SetNotice(u"first");
    notice->SetNotice(u"通知");
    EXPECT_EQ(server.Asked<SetRoomNoticeReq>(Command::SetRoomNotice).content(), "通知");
    EXPECT_EQ(notice->GetContent(), u"");
    EXPECT_THAT(Answer(Command::SetRoomNotice), ElementsAre(std::pair("set", 0)));
    EXPECT_THAT(Answer(Command::SetRoomNotice), ElementsAre(std::pair("set", 0)));
    EXPECT_EQ(notice->GetContent(), u"通知");
    notice->SetNotice(u"refused");
    EXPECT_THAT(Answer(Command::SetRoomNotice, {}, 5), ElementsAre(std::pair("set", 5)));
    EXPECT_EQ(notice->GetContent(), u"通知");

    Push(7, "seven");
    notice->DeleteNotice();
    EXPECT_THAT(Answer(Command::DelRoomNotice), ElementsAre(std::pair("delete", 0)));
    EXPECT_EQ(notice->GetContent(), u"");
    EXPECT_EQ(notice->GetNoticeId(), 0u);
    EXPECT_TRUE(notice->IsRead());
    EXPECT_THAT(Push(1, "one"), ElementsAre(updated));
}

TEST_F(RoomNoticeTest, AsksForTheNoticeWhenTheAnswerToAChangeIsLost)
{
    const auto answerNext = [&](const GetRoomNoticeRsp& reply)
    {
        Clock::Advance(11'000);
        EXPECT_THAT(Take(), testing::SizeIs(1));
        EXPECT_THAT(Answer(Command::GetRoomNotice, reply.SerializeAsString()), ElementsAre(updated));
    };
    GetRoomNoticeRsp reply;
    reply.set_value_1(0);
    Fill(*reply.mutable_notice(), 8, "own", self);
    reply.set_has_read(true);
    notice->GetNotice();
    Answer(Command::GetRoomNotice, reply.SerializeAsString());
    Push(9, "nine");
    notice->SetNotice(u"own");
    answerNext(reply);
    EXPECT_EQ(notice->GetContent(), u"own");
    EXPECT_TRUE(notice->IsRead());

    reply.clear_notice();
    notice->DeleteNotice();
    answerNext(reply);
    EXPECT_EQ(notice->GetContent(), u"");
}
