#include "Platform/Core/Rects.h"
#include "Platform/Gui/IQVButton.h"
#include "Server/Features/EmotionFace/EmotionFaceFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod_old/Protocol/emotion_face.pb.h"
#include "ZRMain_old/App/Include/IZREmotionFaceMgr.h"

using namespace mavu::love;
using testing::ElementsAre;
using Util::Convert::Utf8FromWS;

class EmotionFaceTest : public FeatureTest
{
protected:
    using FeatureTest::FeatureTest;

    void SitDown(int32_t seatNo)
    {
        serverRoom.Sit(self, seatNo);
        Turn();
        AwaitDownloads();
    }
    // An element of a guest's seat, which is named by its number.
    ComPtr<IQVElement> In(int32_t seatNo, std::u16string_view name)
    {
        const auto row = Find(seatNo <= 4 ? u"femaleVipRow" : u"maleVipRow");
        return row->GetChildren().at(size_t(seatNo - 1) % 4)->FindByName(name);
    }
    // Null when none is up.
    ComPtr<IQVElement> Picker()
    {
        for (const auto& child : Find(u"MainFrame")->GetChildren())
            if (child->GetName() == u"EmotionFaceCtrl" && IsSeen(child))
                return child;
        return nullptr;
    }
    ComPtr<IQVElement> RestOn(int32_t seatNo)
    {
        person.Move(Find(u"RoomID"));
        person.Move(In(seatNo, u"head"));
        Turn(500);
        return Picker();
    }
    std::vector<ComPtr<IQVElement>> Buttons()
    {
        return Picker()->FindByName(u"EmotonFacePanel")->GetChildren();
    }
    std::string Tip()
    {
        const auto tip = Picker()->FindByName<IQVLabel>(u"TipsTxt");
        return IsSeen(tip) ? Utf8FromWS(tip->GetText()) : "";
    }
    // A cut through the head.
    std::vector<uint32_t> Pixels(int32_t seatNo)
    {
        const RECT head = In(seatNo, u"head")->GetRectInWindow();
        std::vector<uint32_t> pixels;
        for (int32_t x = head.left + 10; x < head.right - 10; x += 12)
            pixels.push_back(person.GetPixel({x, head.top + 30}));
        return pixels;
    }
    void PushFace(uint64_t sender, uint32_t faceId)
    {
        EmotionFacePush push;
        push.set_room_id(10888);
        push.set_face_id(faceId);
        push.set_uid(sender);
        push.set_kind("emotion");
        server.Push(Push::EmotionFace, push);
        Turn(0);
    }

    const ComPtr<IZREmotionFaceMgr> faces = Util::Core::GetService<IZREmotionFaceMgr>();
};

TEST_F(EmotionFaceTest, AGuestSendsAFaceFromTheOwnSeatOnceInEightSeconds)
{
    Seat(2006, "Adam", 6);
    server.Hold(Command::GetEmotionFaceList);
    Enter();
    SitDown(5);
    Turn(3000);
    EXPECT_FALSE(RestOn(6));
    person.Move(Find(u"RoomID"));
    Turn(1000);
    ASSERT_TRUE(RestOn(5));
    EXPECT_EQ(Tip(), "表情还没准备好，请稍候");
    LeavePicture("EmotionFace-loading");

    person.Move(Find(u"RoomID"));
    Turn(999);
    EXPECT_TRUE(Picker()) << "the pointer has a gap to cross";
    Turn(1);
    EXPECT_FALSE(Picker());

    server.LetGo(Command::GetEmotionFaceList);
    Turn();
    AwaitDownloads();
    const auto own = Pixels(5);
    const auto neighbour = Pixels(6);
    ASSERT_TRUE(RestOn(5));
    ASSERT_EQ(Buttons().size(), 9u);
    EXPECT_EQ(Query<IQVButton>(Buttons()[1])->GetText(), u"心动");
    const RECT picker = Picker()->GetRectInWindow();
    const RECT eighth = Buttons()[7]->GetRectInWindow();
    EXPECT_EQ((POINT{eighth.left - picker.left, eighth.top - picker.top}), (POINT{70, 150}));

    const uint64_t sent = Clock::Now64();
    const auto until = [&](uint64_t milliseconds) { Turn(sent + milliseconds - Clock::Now64()); };
    person.Click(Buttons()[0]);
    EXPECT_FALSE(Picker());
    EXPECT_EQ(Pixels(5), own) << "not before the server has said so";
    until(0);
    const auto first = Pixels(5);
    EXPECT_NE(first, own);
    EXPECT_EQ(Pixels(6), neighbour);
    until(100);
    EXPECT_NE(Pixels(5), first) << "it moves";
    EXPECT_FALSE(RestOn(5)) << "no picker over the own face";
    until(2999);
    EXPECT_NE(Pixels(5), own);
    until(3000);
    EXPECT_EQ(Pixels(5), own);

    ASSERT_TRUE(RestOn(5));
    person.Click(Buttons()[1]);
    EXPECT_EQ(Tip(), "表情发得太快了，歇一会儿吧");
    until(4300);
    EXPECT_EQ(Tip(), "剩余等待时间：\n4S");
    EXPECT_EQ(Picker()->GetRectInWindow(), picker);
    LeavePicture("EmotionFace-countdown");
    until(8000);
    EXPECT_EQ(server.Count(Command::SendEmotionFace), 1u);
    person.Click(Buttons()[1]);

    until(8000 + 7499);
    ASSERT_TRUE(RestOn(5));
    person.Click(Buttons()[2]);
    until(8000 + 7999);
    EXPECT_EQ(server.Count(Command::SendEmotionFace), 2u);
    until(8000 + 8000);
    person.Click(Buttons()[2]);
    Turn();
    EXPECT_EQ(server.Count(Command::SendEmotionFace), 3u);
    EXPECT_EQ(server.Asked<SendEmotionFaceReq>(Command::SendEmotionFace).face_id(), 3u);
}

TEST_F(EmotionFaceTest, OnlyAKnownFaceOfAGuestShowsAndItGoesWithItsSender)
{
    Seat(hostUid, "Host", 0);
    Seat(2001, "Eve", 1);
    Enter();
    AwaitDownloads();
    const auto shows = [&](int32_t seatNo) { return IsSeen(In(seatNo, u"EmotionFace")); };

    PushFace(0, 1);
    EXPECT_FALSE(shows(2)) << "nobody sits there";
    PushFace(2001, 77);
    EXPECT_FALSE(shows(1));
    faces->SendEmotionFace(10888, 2001, 1);
    Turn();
    EXPECT_FALSE(shows(1)) << "not in the name of another";
    EXPECT_EQ(roomServer.Get<Server::EmotionFaceFeature>().Send(me, 1), Server::Refusal::NotNow);
    EXPECT_EQ(roomServer.Get<Server::EmotionFaceFeature>().Send(*roomServer.FindUser(hostUid), 1),
              Server::Refusal::NotNow);
    EXPECT_EQ(roomServer.Get<Server::EmotionFaceFeature>().Send(*roomServer.FindUser(2001), 77),
              Server::Refusal::BadRequest);

    PushFace(2001, 1);
    Turn(2000);
    PushFace(2001, 2);
    person.Move(In(1, u"head"));
    Turn(2999);
    EXPECT_TRUE(shows(1)) << "the newer face has its own three seconds";
    EXPECT_FALSE(IsSeen(Find(u"UserBriefCtrl")));

    PushFace(2001, 3);
    Seat(2002, "Lilith", 1);
    Turn();
    EXPECT_FALSE(shows(1));
}

TEST_F(EmotionFaceTest, ThePickerGoesWithTheSeatAndWithTheRoom)
{
    Enter();
    SitDown(5);
    ASSERT_TRUE(RestOn(5));
    Seat(2005, "Adam", 5);
    Turn();
    EXPECT_FALSE(Picker());

    SitDown(6);
    ASSERT_TRUE(RestOn(6));
    person.Click(Buttons()[0]);
    Turn(3100);
    const auto picker = RestOn(6);
    ASSERT_TRUE(picker);
    person.Click(Buttons()[0]);
    Leave();
    EXPECT_TRUE(picker->IsDestroyed());
    Turn(10'000);
}

TEST_F(EmotionFaceTest, AListThatFailedIsAskedForInTheNextRoom)
{
    const std::function<void()> failures[] = {
        [&] { server.Reply(Command::GetEmotionFaceList, "", 30001); },
        [&] { server.Reply(Command::GetEmotionFaceList, "\x0A\xFF rubbish"); },
        [&] { Turn(host.settings.channelTimeOut); }};
    EventSink<IZREmotionFaceMgrEvt> events;
    std::vector<uint32_t> codes;
    events->OnEmotionFacesList = [&](IZREmotionFaceMgr*, uint32_t code) { codes.push_back(code); };
    events.SetEvtSrc(faces);
    server.Hold(Command::GetEmotionFaceList);
    for (const auto& fail : failures)
    {
        Enter();
        ASSERT_TRUE(server.IsAsked(Command::GetEmotionFaceList));
        fail();
        Turn();
        EXPECT_FALSE(faces->IsReady());
        Leave();
    }
    EXPECT_THAT(codes, ElementsAre(30001, ErrorCode::NoResult));

    server.LetGo(Command::GetEmotionFaceList);
    Enter();
    EXPECT_TRUE(Await([&] { return faces->IsReady(); }));
    const size_t questions = server.Count(Command::GetEmotionFaceList);
    Leave();
    Enter();
    EXPECT_EQ(server.Count(Command::GetEmotionFaceList), questions);
}

TEST_F(EmotionFaceTest, BadEntriesAndASecondListCostTheGoodFacesNothing)
{
    HttpReceiver web;
    for (uint32_t colour = 1; colour <= 3; ++colour)
        web.Answer("/" + std::to_string(colour), {.body = PlainPicture(0xFF000000 + colour, 8)});
    web.Answer("/page", {.body = "<html>no picture</html>"});
    const auto at = [&](const char* path) { return Utf8FromWS(web.Url(path)); };
    const std::string local = Utf8FromWS(folder.path) + "/local.png";
    FS::WriteFile(folder.path + u"/local.png", PlainPicture(0xFF000009, 8));
    const auto list = [](std::vector<std::pair<uint32_t, std::string>> entries)
    {
        GetEmotionFaceListRsp reply;
        for (const auto& [id, address] : entries)
        {
            EmotionFace& face = *reply.add_emotion_face_list();
            face.set_id(id);
            face.set_name("face");
            face.set_pic(address);
            face.set_preview_pic(address);
        }
        return reply;
    };
    // The blue of each face's picture, 0 without one.
    const auto colours = [&]
    {
        std::vector<uint32_t> found;
        for (const uint32_t id : faces->GetFaceIds())
        {
            const auto file = faces->GetFacePicFile(id);
            const CxImage picture = file.empty() ? CxImage() : CxImage::Load(file);
            EXPECT_EQ(file, faces->GetFacePreviewFile(id));
            found.push_back(picture.IsEmpty() ? 0 : picture.Row(0)[0] & 0xFF);
            EXPECT_EQ(picture.IsEmpty(), file.empty());
        }
        return found;
    };

    server.Hold(Command::GetEmotionFaceList);
    Enter();
    faces->RequestEmotionFaces();
    faces->RequestEmotionFaces();
    Turn();
    // The second answer comes while the first picture of the first is under way.
    server.Reply(Command::GetEmotionFaceList, list({{10, at("/3")}, {11, at("/2")}}));
    const auto bad = list({{10, at("/dead")},
                           {11, ""},
                           {12, "file://" + local},
                           {13, at("/3")},
                           {14, at("/page")},
                           {13, at("/1")},
                           {15, at("/2")}});
    server.Reply(Command::GetEmotionFaceList, bad);
    Turn();
    ASSERT_TRUE(Await([&] { return faces->IsReady(); }));
    EXPECT_THAT(faces->GetFaceIds(), ElementsAre(10, 11, 12, 13, 14, 15));
    EXPECT_THAT(colours(), ElementsAre(0, 0, 0, 1, 0, 2));
    EXPECT_TRUE(log.Contains("Download address is NULL"));

    SitDown(5);
    ASSERT_TRUE(RestOn(5));
    person.Click(Buttons().at(5));
    Turn();
    EXPECT_EQ(server.Asked<SendEmotionFaceReq>(Command::SendEmotionFace).face_id(), 15u);
    PushFace(self, 14);
    EXPECT_FALSE(IsSeen(In(5, u"EmotionFace")));
    PushFace(self, 15);
    EXPECT_TRUE(IsSeen(In(5, u"EmotionFace")));

    web.Answer("/dead", {.body = PlainPicture(0xFF000004, 8)});
    web.Answer("/page", {.body = PlainPicture(0xFF000005, 8)});
    server.Reply(Command::GetEmotionFaceList, bad);
    Turn();
    EXPECT_FALSE(faces->GetFacePicFile(15).empty()) << "what was there stays";
    AwaitDownloads();
    Turn(1000);
    AwaitDownloads();
    EXPECT_THAT(colours(), ElementsAre(4, 0, 0, 1, 5, 2));
}

// The pictures of these faces have been fetched before.
static GetEmotionFaceListRsp MakeFaces(uint32_t count)
{
    GetEmotionFaceListRsp reply;
    for (uint32_t id = 1; id <= count; ++id)
    {
        EmotionFace& face = *reply.add_emotion_face_list();
        face.set_id(id);
        face.set_name("face");
        face.set_pic("http://127.0.0.1:1/" + std::to_string(id % 50));
        face.set_preview_pic(face.pic());
        if (id <= 50)
            FS::WriteFile(CachedHttpDownload::GetCachePath(Util::Convert::WSFromUtf8(face.pic())), twoFrames);
    }
    return reply;
}

TEST_F(EmotionFaceTest, MoreFacesThanFitScroll)
{
    server.Hold(Command::GetEmotionFaceList);
    Enter();
    server.Reply(Command::GetEmotionFaceList, MakeFaces(60));
    SitDown(5);
    ASSERT_TRUE(RestOn(5));
    const RECT room = Find(u"MainFrame")->GetRectInWindow();
    const auto isWhole = [&](const RECT& place) { return IntersectRect(place, room) == place; };
    EXPECT_TRUE(isWhole(Picker()->GetRectInWindow()));
    EXPECT_FALSE(isWhole(Buttons().back()->GetRectInWindow()));
    person.Move(Buttons()[0]);
    person.Wheel(Buttons()[0], -100);
    EXPECT_TRUE(isWhole(Buttons().back()->GetRectInWindow()));
    person.Click(Buttons().back());
    Turn();
    EXPECT_EQ(server.Asked<SendEmotionFaceReq>(Command::SendEmotionFace).face_id(), 60u);
}

TEST_F(EmotionFaceTest, TenThousandCachedFacesAreReadyWithoutATransfer)
{
    server.Hold(Command::GetEmotionFaceList);
    faces->RequestEmotionFaces();
    Turn();
    server.Reply(Command::GetEmotionFaceList, MakeFaces(10'000));
    Turn();
    EXPECT_TRUE(faces->IsReady());
    EXPECT_FALSE(CKZHttpDownload::IsAnyRunning());
    EXPECT_EQ(FS::ReadFile(faces->GetFacePicFile(10'000)), twoFrames);
}

class EmotionFaceLookTest : public testing::WithParamInterface<int32_t>, public EmotionFaceTest
{
protected:
    EmotionFaceLookTest() : EmotionFaceTest({.percent = GetParam()}) {}
};
INSTANTIATE_TEST_SUITE_P(At, EmotionFaceLookTest, bothDensities);

TEST_P(EmotionFaceLookTest, ThePickerIsWholeBesideEverySeat)
{
    FillRoom();
    Enter();
    AwaitDownloads();
    for (uint32_t seatNo = 1; seatNo <= 8; ++seatNo)
        PushFace(2000 + seatNo, seatNo);
    LeavePicture("EmotionFace-on-the-seats");
    for (int32_t seatNo = 1; seatNo <= 8; ++seatNo)
    {
        SitDown(seatNo);
        ASSERT_TRUE(RestOn(seatNo)) << seatNo;
        const RECT picker = Picker()->GetRectInWindow();
        const RECT area = Find(u"MainFrame")->GetRectInWindow();
        const RECT head = In(seatNo, u"head")->GetRectInWindow();
        if (head.right + 10 + picker.Width() <= area.right)
            EXPECT_EQ(picker.left, head.right + 10) << seatNo;
        else
            EXPECT_EQ(picker.right, head.left - 10) << seatNo;
        EXPECT_TRUE(picker.top >= area.top && picker.right <= area.right && picker.bottom <= area.bottom)
            << seatNo;
        LeavePicture("EmotionFace-picker-" + std::to_string(seatNo));
    }
}
