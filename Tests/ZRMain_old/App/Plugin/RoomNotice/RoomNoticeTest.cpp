#include "Platform/Gui/IQVRichEdit.h"
#include "Platform/Gui/Keys.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/NoisyServer.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "VUdod/Base/Util/Question.h"

#include <random>

using namespace mavu::love;
using namespace testing;
using Util::Convert::Utf8FromWS;

namespace
{
class RoomNoticeTest : public FeatureTest
{
protected:
    using FeatureTest::FeatureTest;

    void Publish(const std::string& text)
    {
        notices.Publish(serverRoom, hostUid, text);
        Turn();
    }
    // The plugin comes two seconds after the others.
    void EnterAs(USER_TYPE role)
    {
        serverRoom.SetRole(me, role);
        Enter();
        Turn(2000);
    }
    ComPtr<IQVElement> Part(std::u16string_view name)
    {
        const auto panel = Find(u"RoomNoticeCtrl");
        return panel ? panel->FindByName(name) : nullptr;
    }
    void Click(std::u16string_view name) { person.Click(name == u"NoticeButton" ? Find(name) : Part(name)); }

    // All that the panel shows: texts in brackets, and the names of buttons.
    std::string Seen()
    {
        std::u16string seen;
        for (const std::u16string name : {u"Content", u"NoNoticeFrm", u"Display", u"EditBox", u"WordsNum",
                                          u"Publish", u"ClearNotice", u"Edit", u"Send", u"StatusHint"})
            if (const auto part = Part(name); IsSeen(part))
            {
                const auto rich = Query<IQVRichEdit>(part);
                const auto label = Query<IQVLabel>(part);
                seen += u" " + (!rich                ? (label ? label->GetText() : name)
                                : rich->IsReadOnly() ? u"(" + rich->GetText() + u")"
                                                     : u"[" + rich->GetText() + u"]");
            }
        return seen.empty() ? "" : Utf8FromWS(seen.substr(1));
    }

    // Whether the speaker's waves are there, at each half second.
    std::string Blinks()
    {
        std::string phases;
        const RECT speaker = Find(u"Speaker")->GetRectInWindow();
        for (int tick = 0; tick < 4; ++tick)
        {
            Turn(500);
            phases += (person.GetPixel({speaker.left + 15, speaker.top + 9}) >> 16 & 0xFF) > 0x70 ? ')' : '.';
        }
        return phases;
    }

    Server::NoticeFeature& notices = roomServer.Get<Server::NoticeFeature>();
};
} // namespace

TEST_F(RoomNoticeTest, AnUnreadOneOpensByItselfOnceAndALaterOneBlinks)
{
    Publish("Welcome");
    Enter();
    Turn(1900);
    EXPECT_FALSE(Find(u"NoticeButton"));
    Turn(100);
    EXPECT_EQ(Seen(), "(Welcome)");
    EXPECT_EQ(Find(u"RoomNoticeCtrl")->GetSize(), (SIZE{288, 110}));
    Click(u"Content");
    person.Type(u"x");
    EXPECT_EQ(Seen(), "(Welcome)");

    Publish("Second");
    EXPECT_EQ(Seen(), "(Second)");
    EXPECT_EQ(Blinks(), "))))");
    EXPECT_EQ(server.Count(Command::SetRoomNoticeRead), 1u);

    Click(u"CloseNotice");
    Turn();
    Publish("Third");
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(Blinks(), ").).");
    Click(u"NoticeButton");
    const auto panel = Find(u"RoomNoticeCtrl");
    Click(u"NoticeButton");
    EXPECT_EQ(Find(u"RoomNoticeCtrl"), panel);
    EXPECT_EQ(Seen(), "(Third)");
    EXPECT_EQ(Blinks(), "))))");

    Leave();
    EnterAs(USER_TYPE_USER);
    EXPECT_TRUE(IsSeen(Find(u"NoticeButton")));
    EXPECT_EQ(Seen(), "") << "it has been read";
    EXPECT_EQ(server.Count(Command::GetRoomNotice), 2u);
}

TEST_F(RoomNoticeTest, OneThatWasReadDoesNotBlinkAfterAGap)
{
    Publish("Welcome");
    server.Hold(Command::SetRoomNoticeRead);
    EnterAs(USER_TYPE_USER);
    Click(u"CloseNotice");
    Turn();
    Util::Core::FireExtensions(&IZRLineEvt::OnPushesMissed);
    EXPECT_EQ(Blinks(), "))))") << "the server has not heard that it was read";
    server.LetGo(Command::SetRoomNoticeRead);
    Turn();
    roomServer.Refuse(Command::GetRoomNotice, 5);
    Util::Core::FireExtensions(&IZRLineEvt::OnPushesMissed);
    EXPECT_EQ(Blinks(), "))))");
    EXPECT_EQ(server.Count(Command::GetRoomNotice), 4u);

    Leave();
    EnterAs(USER_TYPE_USER);
    EXPECT_EQ(Seen(), "") << "nor does it open again";
}

TEST_F(RoomNoticeTest, OwnersAndSuperAdministratorsAloneGetTheEditor)
{
    const std::pair<USER_TYPE, const char*> cases[] = {{USER_TYPE_USER, "NoNoticeFrm"},
                                                       {USER_TYPE_ADMIN, "NoNoticeFrm"},
                                                       {USER_TYPE_ROOM_MANAGER, "NoNoticeFrm"},
                                                       {USER_TYPE_OWNER, "Publish"},
                                                       {USER_TYPE_SUPER_ADMIN, "Publish"}};
    // The button comes with any answer.
    roomServer.Refuse(Command::GetRoomNotice, 5);
    for (const auto& [role, seen] : cases)
    {
        EnterAs(role);
        Click(u"NoticeButton");
        EXPECT_EQ(Seen(), seen) << role;
        LeavePicture(std::string("Notice-") + seen);
        Leave();
    }
    EXPECT_EQ(server.Count(Command::SetRoomNoticeRead), 0u);
}

TEST_F(RoomNoticeTest, AnOwnerPublishesEditsAndClears)
{
    EnterAs(USER_TYPE_OWNER);
    Click(u"NoticeButton");
    EXPECT_EQ(Find(u"RoomNoticeCtrl")->GetSize(), (SIZE{288, 130}));
    Click(u"Publish");
    Click(u"Send");
    EXPECT_EQ(Seen(), "[] 0/50 Send") << "nothing cannot be sent";
    Click(u"EditBox");
    person.Type(u"今晚八点");
    LeavePicture("Notice-editing");

    server.Hold(Command::SetRoomNotice);
    Click(u"Send");
    Publish("Another's");
    EXPECT_EQ(Seen(), "(今晚八点) 4/50 正在发布…");
    LeavePicture("Notice-under-way");
    server.LetGo(Command::SetRoomNotice);
    Turn(990);
    EXPECT_EQ(Seen(), "(今晚八点) 4/50 发布成功");
    LeavePicture("Notice-done");
    Turn();
    EXPECT_EQ(Seen(), "(今晚八点) ClearNotice Edit");
    EXPECT_EQ(notices.NoticeOf(serverRoom).content(), "今晚八点");

    Click(u"Edit");
    person.Type(std::u16string(60, u'来'));
    EXPECT_FALSE(IsSeen(Part(u"EditBox")->FindByName(u"re_vscroll"))) << "the longest notice is seen whole";
    const std::string typed = Utf8FromWS(u"[今晚八点" + std::u16string(46, u'来') + u"] 50/50 ");
    Publish("Overtaken");
    EXPECT_EQ(Seen(), "(Overtaken) ClearNotice Edit");
    Click(u"Edit");
    roomServer.Refuse(Command::SetRoomNotice, 5);
    Click(u"Send");
    Turn();
    EXPECT_EQ(Seen(), typed + "发布失败");
    LeavePicture("Notice-failed");
    Turn(1000);
    EXPECT_EQ(Seen(), typed + "Send");

    Publish("Last");
    Click(u"ClearNotice");
    EXPECT_EQ(Seen(), "Publish");
    Turn();
    Click(u"Publish");
    EXPECT_EQ(Seen(), "[] 0/50 Send");
    EXPECT_EQ(notices.NoticeOf(serverRoom).content(), "");
}

TEST_F(RoomNoticeTest, ADeletionThatIsRefusedOrUnansweredBringsTheNoticeBack)
{
    Publish("Stays");
    EnterAs(USER_TYPE_OWNER);
    roomServer.Refuse(Command::DelRoomNotice, 5);
    for (const uint32_t wait : {20u, host.settings.channelTimeOut + 1000})
    {
        Click(u"ClearNotice");
        EXPECT_EQ(Seen(), "Publish");
        Turn(wait);
        EXPECT_EQ(Seen(), "(Stays) ClearNotice Edit");
        server.Hold(Command::DelRoomNotice);
    }
    Click(u"Edit");
    EXPECT_EQ(Seen(), "[Stays] 5/50 Send");
    Click(u"EditBox");
    person.Type(u" not");
    person.Key(QVKey::Escape);
    EXPECT_EQ(Seen(), "(Stays) ClearNotice Edit");
}

TEST_F(RoomNoticeTest, WhatIsWrittenWhileTheLastOneIsDeletedStays)
{
    Publish("Last");
    EnterAs(USER_TYPE_OWNER);
    server.Hold(Command::DelRoomNotice);
    Click(u"ClearNotice");
    Click(u"Publish");
    EXPECT_EQ(Seen(), "[] 0/50 Send");
    person.Type(u"Next");
    server.LetGo(Command::DelRoomNotice);
    Turn();
    EXPECT_EQ(Seen(), "[Next] 4/50 Send");
}

TEST_F(RoomNoticeTest, TheSameOneOnceMoreInterruptsNoEdit)
{
    Publish("Two\nlines");
    EnterAs(USER_TYPE_OWNER);
    Click(u"Edit");
    Util::Core::FireExtensions(&IZRLineEvt::OnPushesMissed);
    Turn();
    EXPECT_EQ(Seen(), "[Two\rlines] 9/50 Send");
}

TEST_F(RoomNoticeTest, WhatTheUserDoesAfterAPublicationStays)
{
    Publish("Last");
    EnterAs(USER_TYPE_OWNER);
    roomServer.Refuse(Command::SetRoomNotice, 5);
    Click(u"Edit");
    Click(u"Send");
    Turn();
    Publish("Another's");
    Click(u"ClearNotice");
    Turn(1000);
    EXPECT_EQ(Seen(), "Publish");

    roomServer.Refuse(Command::SetRoomNotice, 0);
    server.Delay(Command::SetRoomNotice, 1000);
    Click(u"Publish");
    person.Type(u"First");
    Click(u"Send");
    person.Type(u"!");
    EXPECT_EQ(Seen(), "(First) 5/50 正在发布…") << "what is typed now would not be published";
    person.Key(QVKey::Escape);
    Click(u"Publish");
    person.Type(u"Next");
    Turn(3000);
    EXPECT_EQ(Seen(), "[Next] 4/50 Send") << "the late answer ends no other edit";
    person.Key(QVKey::Escape);
    EXPECT_EQ(Seen(), "(First) ClearNotice Edit");

    Click(u"Edit");
    Click(u"Send");
    Turn(500);
    person.Key(QVKey::Escape);
    Click(u"Edit");
    Click(u"Send");
    Turn(700);
    EXPECT_EQ(Seen(), "(First) 5/50 正在发布…") << "the answer was to the publication before";
    Turn(500);
    EXPECT_EQ(Seen(), "(First) 5/50 发布成功");
}

TEST_F(RoomNoticeTest, WithoutALineNothingIsPublishedOrDeleted)
{
    Publish("Stays");
    EnterAs(USER_TYPE_OWNER);
    server.Refuse();
    Click(u"ClearNotice");
    EXPECT_EQ(Seen(), "(Stays) ClearNotice Edit");
    Click(u"Edit");
    Click(u"Send");
    EXPECT_EQ(Seen(), "[Stays] 5/50 发布失败");
    Turn(1000);
    EXPECT_EQ(Seen(), "[Stays] 5/50 Send");
}

TEST_F(RoomNoticeTest, OutlastsABadLineRubbishAndLeavingAtAnyMoment)
{
    NoisyServer line{roomServer};
    server.behind = &line;
    line.only = {Command::GetRoomNotice,     Command::SetRoomNotice,   Command::DelRoomNotice,
                 Command::SetRoomNoticeRead, Push::RoomNotice,         Command::FavorRoom,
                 Command::UnfavorRoom,       Command::GetFavoriteRooms};
    line.noise = NoisyServer::Bad | NoisyServer::Damaged;
    const std::vector<std::string> windows = ListWindows();
    std::mt19937 dice;
    constexpr size_t visits = 6;
    for (size_t visit = 0; visit < visits; ++visit)
    {
        EnterAs(visit % 3 ? USER_TYPE_OWNER : USER_TYPE_USER);
        for (int step = 0; step < 60; ++step)
        {
            for (const auto name : {u"Publish", u"Edit", u"Send", u"ClearNotice", u"CloseNotice"})
                if (IsSeen(Part(name)) && dice() % 3 == 0)
                    Click(name), person.Type(u"字");
            for (const auto name : {u"NoticeButton", u"FavorRoom", u"FlyTicket"})
                if (IsSeen(Find(name)) && dice() % 4 == 0)
                    person.Click(name);
            std::string rubbish(dice() % 200, 0);
            std::ranges::generate(rubbish, [&] { return char(dice()); });
            if (dice() % 4 == 0)
                server.Push(Push::RoomNotice, rubbish);
            else if (dice() % 6 == 0)
                notices.Publish(serverRoom, hostUid, std::string(dice() % 3000, 'W'));
            Turn(dice() % 600);
        }
        const auto region = center->GetRegion(ZRRegion::ChatCtrl);
        center->Uninit();
        EXPECT_FALSE(region->FindByName(u"RoomNoticeCtrl") || region->FindByName(u"NoticeButton"));
        Leave();
        EXPECT_EQ(ListWindows(), windows);
    }
    Turn(NoisyServer::longestDelay);
    for (const uint32_t often : {Command::GetRoomNotice.number, Command::GetFavoriteRooms.number})
        EXPECT_LT(server.Count(often), 4 * visits) << "once in a visit, and when an answer was overtaken";
    server.Refuse();
}
