// Each evening takes a second. There are two in the normal run, for a guest and for the host; more with:
//
//     export BAD_EVENINGS=200
//     build/release/bin/EnduranceTests --gtest_filter='*BadLine*'
//
// BAD_EVENING=27 begins with that one, and ROOM_PICTURES=folder leaves what was seen.
#include "Host/FollowLink.h"
#include "Host/HostWindow.h"
#include "Platform/Core/Clock.h"
#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVFlash.h"
#include "Platform/Gui/IQVText.h"
#include "Server/Features/Contest/ContestFeature.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Movie/MovieFeature.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Server/Features/TruthActGame/TruthActGameFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/AllCommands.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/NoisyServer.h"
#include "Tests/Fixtures/Reach.h"
#include "Tests/Fixtures/StillCrowd.h"
#include "Tests/Fixtures/TestServer.h"
#include "Tests/Fixtures/Wish.h"
#include "Tests/Platform/OwnFolder.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRHostAction.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRVipAction.h"
#include "ZRMain_old/App/ZRSession.h"
#include "ZRMain_old/Module.h"

#include <QImage>
#include <google/protobuf/stubs/logging.h>
#include <gtest/gtest.h>

using namespace mavu::love;
using Util::Convert::Utf8FromWS;

namespace
{
constexpr uint64_t self = 1001;
constexpr uint64_t hostUid = 2000;
// Messages are not cut, because a cut one may look whole, and the client would believe it.
constexpr uint32_t noise = (NoisyServer::Bad & ~uint32_t(NoisyServer::Cut)) | NoisyServer::Unheard;

bool IsNothingOnItsWay() { return !CKZHttpDownload::IsAnyRunning(); }

// What is seen in a window: a line for each text and picture, with its place.
class Sight
{
public:
    void Add(IQVWin& window, const std::string& name)
    {
        m_picture = GuiDriver(&window).Look();
        GuiDriver::LeavePicture(name, m_picture);
        Collect(window);
    }
    // Wings move, so they are compared by the names of their movies, not by their pictures.
    void AddWings(IZRRoom& room)
    {
        for (const auto& seat : room.GetDatingList()->GetAllSeats())
            if (const auto user = seat->GetUser())
                m_lines.insert(std::to_string(user->GetUid()) + " wears " +
                               Utf8FromWS(user->GetVipWing().flashUrl + u" " + user->GetHostWing().flashUrl));
    }

    // The lines that the other one does not have.
    std::string Without(const Sight& other) const
    {
        std::vector<std::string> rest;
        std::ranges::set_difference(m_lines, other.m_lines, std::back_inserter(rest));
        std::string text;
        for (const std::string& line : rest)
            text += '\n' + line;
        return text;
    }

private:
    void Collect(IQVElement& element)
    {
        bool isLeaf = true;
        for (const auto& child : element.GetChildren())
            if (!child->IsHidden())
            {
                Collect(*child);
                isLeaf = false;
            }
        const RECT place = element.GetRectInWindow();
        if (!isLeaf || place.Width() <= 0 || place.Height() <= 0)
            return;
        const QImage part = m_picture.copy(place.left, place.top, place.Width(), place.Height());
        const auto text = Query<IQVText>(&element);
        m_lines.insert(Reach::PathOf(element) + " at " + std::to_string(place.left) + ',' +
                       std::to_string(place.top) + " \"" + (text ? Utf8FromWS(text->GetText()) : "") +
                       "\", pixels " +
                       std::to_string(qHashBits(part.constBits(), size_t(part.sizeInBytes()))));
    }

    QImage m_picture;
    std::multiset<std::string> m_lines;
};

// A client that knows nothing but what lies in its data folder.
class Client
{
public:
    Client(RoomServer& server, IRoomServer& line) : m_host({}, DllGetClassObject, line)
    {
        m_host.messageBoxes->answer = [](IQVStandardWin&)
        { return HostMessageBoxes::Answer{MessageBoxResult::CloseButton}; };
        server.Register(self, m_host.settings.Credentials());
        LinkFollows(server, m_host);
        KZSetString(u"URL_Server", u"platform", Util::Convert::WSFromUtf8(server.web.Url()));
        KZSetString(u"URL_GiftPaySwitch", u"platform", u"");
        m_window->Show();
        m_session = Util::Core::CreateObject<IZRSession>(ZRSession::clsid);
    }
    ~Client()
    {
        Leave();
        m_window->Destroy();
        m_host.AnnounceExit();
        // On a line that is gone there is nothing to wait for.
        m_host.core->GetXShell()->m_nCount = 0;
    }

    void Enter()
    {
        m_session->Stop();
        m_session->SetParentElement(m_window);
        m_session->Start(888, m_window, Make<IKZData>());
        Clock::Advance(20);
    }
    // To be called once the room is there.
    void ShowTab(std::u16string_view name)
    {
        if (const auto tab = m_window->FindByName(name))
            GuiDriver(m_window).Click(tab);
    }
    void Leave()
    {
        m_session->Stop();
        Clock::Advance(20);
    }
    bool IsIn()
    {
        const auto room = m_session->GetRoom();
        return room && room->GetRoomState() == ZRRoomState::In;
    }
    void BeQuiet(int seconds)
    {
        for (int passed = 0; passed < seconds; ++passed)
        {
            EXPECT_TRUE(TurnUntil(m_host.loop, IsNothingOnItsWay));
            Clock::Advance(1000);
        }
    }
    Sight Look(const std::string& name)
    {
        Sight sight;
        for (const auto& [list, queue] :
             {std::pair{u"TB_VisitorList", u"TB_Male"}, {u"TB_Chat", u"TB_Female"}})
        {
            ShowTab(list);
            ShowTab(queue);
            GuiDriver(m_window).Move(POINT{1, 1});
            HideWhatMoves(*m_window);
            // Where something was hidden, the lists show more rows, which have to load.
            BeQuiet(2);
            EXPECT_TRUE(TurnUntil(m_host.loop, IsNothingOnItsWay));
            // Something else may have begun to move.
            HideWhatMoves(*m_window);
            sight.Add(*m_window, name + Utf8FromWS(queue).substr(2));
        }
        if (IsIn())
            sight.AddWings(*m_session->GetRoom());
        return sight;
    }

private:
    // Also hides the chat and the gifts, which are told only to those who are in the room.
    static void HideWhatMoves(IQVElement& element)
    {
        static const std::set<std::u16string> names{u"ChatCtrl",   u"GiftScreen", u"PKSubPage",
                                                    u"heartFrame", u"leftTime",   u"WingFrame"};
        for (const auto& child : element.GetChildren())
            if (Query<IQVFlash>(child) || names.contains(std::u16string(child->GetName())))
                child->SetHidden(true);
            else
                HideWhatMoves(*child);
    }

    HostClient m_host;
    const ComPtr<HostWindow> m_window = Make<HostWindow>();
    ComPtr<IZRSession> m_session;
};

class BadLineTest : public testing::TestWithParam<bool>
{
protected:
    // An evening of random events in a room, on a line that fails now and then.
    struct Evening
    {
        Evening(uint32_t seed, bool isHost) : dice(seed), isHost(isHost), line(server, seed)
        {
            EXPECT_TRUE(server.web.Listen());
            me.profile.set_avatar("man");
            server.Get<Server::WalletFeature>().Of(me).balance = 5000;
            BringStillCrowd(server, room);
            for (const auto& [uid, user] : server.Users())
                if (uid != self && uid != hostUid)
                    people.push_back(uid);
            outage.behind = &line;
            for (const auto& [name, command] : allCommands)
                if (hasGaps || command != Command::Heartbeat)
                    line.only.insert(command);
            client.emplace(server, outage);
        }

        size_t Roll(size_t count) { return dice() % count; }
        Server::User& Somebody() { return *server.FindUser(people[Roll(people.size())]); }
        void Enter()
        {
            server.Enter(me, room);
            if (isHost)
            {
                room.SetRole(me, USER_TYPE_ADMIN);
                room.Sit(self, 0);
            }
            client->Enter();
            client->ShowTab(tab);
        }

        void Live();
        void LetSomethingHappen();
        void LetTheLineBreak();

        std::mt19937 dice;
        const bool isHost;
        const std::u16string_view tab = Roll(2) ? u"TB_VisitorList" : u"TB_Chat";
        // After a gap in the line, the client asks for everything anew. Evenings without gaps show whether it
        // also asks when only a single answer was lost.
        const bool hasGaps = Roll(2);
        const OwnFolder folder;
        AsyncTask::MessageLoop loop;
        RoomServer server;
        NoisyServer line;
        TestServer outage;
        Server::Room& room = server.AddRoom({.id = 10888, .showNo = 888, .name = "Room", .womenFirst = true});
        Server::User& me = server.AddUser(self, "Self", GENDER_MALE);
        std::vector<uint64_t> people;
        std::optional<Client> client;
    };
};
INSTANTIATE_TEST_SUITE_P(ForTheHost, BadLineTest, testing::Bool());

void BadLineTest::Evening::Live()
{
    line.noise = Roll(2) ? noise : NoisyServer::None;
    Enter();
    for (int deed = 0; deed < 150; ++deed)
    {
        line.noise = Roll(3) ? noise : NoisyServer::None;
        LetSomethingHappen();
        Clock::Advance(Roll(4) ? Roll(500) : Roll(8000));
        if (hasGaps && Roll(60) == 0)
            LetTheLineBreak();
        if (Roll(60) == 0)
            client->Leave();
        if (!client->IsIn() && Roll(3) == 0)
            Enter();
    }
    line.noise = NoisyServer::None;
    // Only clients that were there show the couples, so that stage cannot be compared with a new client.
    if (room.Stage() == STAGE_RESULT)
        room.SetStage(Server::NextStage(room.Stage()));
    Clock::Advance(NoisyServer::longestDelay);
    if (!client->IsIn())
        Enter();
}

// The line breaks for longer than a heartbeat takes. The client cannot notice a shorter gap in which it sends
// nothing.
void BadLineTest::Evening::LetTheLineBreak()
{
    outage.Refuse();
    Clock::Advance(5000 + Roll(20'000));
    outage.Refuse(false);
}

void BadLineTest::Evening::LetSomethingHappen()
{
    auto& gifts = server.Get<Server::GiftFeature>();
    auto& notices = server.Get<Server::NoticeFeature>();
    auto& game = server.Get<Server::TruthActGameFeature>();
    auto& contests = server.Get<Server::ContestFeature>();
    auto& wallets = server.Get<Server::WalletFeature>();
    const auto rooms = Util::Core::GetService<IZRRoomMgr>();
    const auto giving = Util::Core::GetService<IZRGift>();

    const auto dater = Make<ZRVipAction>(room.Id());
    const auto leader = Make<ZRHostAction>(room.Id());

    Server::User& one = Somebody();
    const uint64_t uid = one.Uid();
    const int32_t seatNo = int32_t(1 + Roll(4) + (one.profile.gender() == GENDER_MALE ? 4 : 0));
    const uint32_t number = uint32_t(Roll(1000));
    Server::User* const guest = server.FindUser(room.Dating().vip_users(int(1 + Roll(8))).uid());
    const uint64_t guestUid = guest ? guest->Uid() : 0;

    const std::function<void()> ofOthers[] = {
        [&] { server.Enter(one, room); },
        [&] { server.Leave(one); },
        [&] { room.Sit(uid, seatNo); },
        [&] { room.Wait(uid, Roll(2)); },
        [&] { room.StopWaiting(uid); },
        [&] { room.SetRole(one, Roll(2) ? USER_TYPE_ROOM_MANAGER : USER_TYPE_USER); },
        [&] { room.SetStage(Server::NextStage(room.Stage())); },
        [&] { room.SetGameModel(DATING_GAME_MODEL(Roll(2))); },
        [&] { notices.Publish(room, uid, "Notice " + std::to_string(number)); },
        [&] { contests.Start(room, 3600); },
        [&] { contests.RaiseRival(room, number); },
        [&] { Server::MovieFeature::GiveWings(one); },
        [&] { Server::MovieFeature::TakeWings(one); },
    };
    const std::function<void()> aboutAGuest[] = {
        [&] { room.StandUp(guestUid); },
        [&] { room.SetVoice(guestUid, Roll(2)); },
        [&] { room.SetLover(guestUid, room.Dating().vip_users(int(1 + Roll(8))).uid()); },
        [&] { gifts.Treat(one, *guest, Server::Shop::candy, 1 + number % 9); },
        [&] { game.Operate(room, guestUid, TruthActOp(Roll(5))); },
        [&]
        {
            wallets.Provide(one, number);
            game.Bid(room, one, guestUid, number);
        },
        [&] { game.Ask(room, one, guestUid, "Question " + std::to_string(number)); },
        [&] {
            giving->SendGift({room.Id(), guestUid, Server::Shop::candy, 1, u"I", u"You"});
        },
    };
    const std::function<void()> ofTheUser[] = {
        [&] { rooms->FavorRoom(room.Id()); },
        [&] { rooms->UnFavorRoom(room.Id()); },
        [&]
        {
            const auto profile = Query<IZRUserModify>(ZRUtil::Kernel::GetSelfUser());
            profile->EditNick(u"Nick " + Util::Text::FromNumber(number));
            profile->Commit();
        },
        [&]
        {
            if (!isHost)
                room.IsGuest(self) ? room.StandUp(self) : void(room.Sit(self, 5 + int32_t(Roll(4))));
        },
        // Some of this is not possible at the time, and the server refuses it.
        [&] { Roll(2) ? dater->JoinWaiting(nullptr) : dater->QuitWaiting(nullptr); },
        [&] { dater->ChooseLover(guestUid, nullptr); },
        [&] { leader->AddVip(uid, nullptr); },
        [&] { leader->RemoveVip(guestUid, nullptr); },
        [&] { leader->CloseVoiceByUid(guestUid, nullptr); },
        [&] { leader->NextDatingStage(nullptr); },
    };
    const auto doOne = [&](std::span<const std::function<void()>> deeds) { deeds[Roll(deeds.size())](); };
    const size_t whose = Roll(4);
    if (whose == 0)
        doOne(ofTheUser);
    else if (whose == 1 && guest)
        doOne(aboutAGuest);
    else
        doOne(ofOthers);
}

TEST_P(BadLineTest, AfterTwoQuietMinutesTheRoomIsAsANewlyEnteredOne)
{
    const google::protobuf::LogSilencer silence;
    const uint32_t first = Wish("BAD_EVENING", 1);
    for (uint32_t seed = first; seed < first + Wish("BAD_EVENINGS", 2); ++seed)
    {
        SCOPED_TRACE(seed);
        Evening evening(seed, GetParam());
        evening.Live();
        evening.client->BeQuiet(120);
        const Sight before = evening.client->Look("BadLine-before");

        // The server keeps the place of somebody who is gone for a moment.
        evening.outage.Refuse();
        evening.client.reset();
        evening.client.emplace(evening.server, evening.server);
        evening.client->Enter();
        evening.client->BeQuiet(20);
        const Sight anew = evening.client->Look("BadLine-anew");
        EXPECT_EQ(before.Without(anew), "") << "is shown no more";
        EXPECT_EQ(anew.Without(before), "") << "was missing";
    }
}
} // namespace
