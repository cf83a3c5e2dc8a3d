#include "Platform/Gui/IQVButton.h"
#include "Tests/ZRMain_old/App/Plugin/VipSeats/SeatsTest.h"
#include "Tests/ZRMain_old/App/TruthGame.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "ZRMain_old/App/Ctrl/ZRUserMenuHelper.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class UserMenuTest : public SeatsTest
{
protected:
    UserMenuTest() = default;
    explicit UserMenuTest(const Plugins& plugins) : SeatsTest(4, plugins) {}

    void SetUp() override
    {
        for (const auto& [uid, name, gender] :
             {std::tuple(2001, "Host", GENDER_FEMALE), std::tuple(2002, "Adam", GENDER_MALE),
              std::tuple(2003, "Berta", GENDER_FEMALE)})
            roomServer.Enter(roomServer.AddUser(uid, name, gender), serverRoom);
    }

    void Enter()
    {
        SeatsTest::Enter();
        menu.SetPlugin(center->GetPlugin(ZRPluginKey::Profile));
    }
    void EnterAsHost()
    {
        serverRoom.Sit(2002, 1);
        SeatsTest::EnterAsHost();
        menu.SetPlugin(center->GetPlugin(ZRPluginKey::Profile));
    }

    ComPtr<IZRSeat> SeatOf(uint64_t uid) { return ZRUtil::Kernel::FindSeatByUid(room, uid); }

    // What is offered; a disabled item stands in brackets.
    std::vector<std::string> Open(const ZRUserMenuHelper::Target& target)
    {
        menu.PopupMenu({50, 50}, window, target);
        std::vector<std::string> texts;
        if (const auto popup = person.GetPopup())
            for (const auto& item : popup->GetChildren().front()->GetChildren())
            {
                const auto text = Util::Convert::Utf8FromWS(Query<IQVButton>(item)->GetText());
                texts.push_back(item->IsEnabled() ? text : "(" + text + ")");
            }
        return texts;
    }
    void Choose(ZRUserAction action)
    {
        const auto popup = person.GetPopup();
        ASSERT_TRUE(popup);
        GuiDriver(popup).Click(Util::Text::FromNumber(uint32_t(action)));
        Clock::Advance(10);
    }
    void Dismiss()
    {
        if (const auto popup = person.GetPopup())
            popup->Close();
    }

    ZRUserMenuHelper menu;
};

struct UserMenuWithoutSeatsTest : UserMenuTest
{
    UserMenuWithoutSeatsTest() : UserMenuTest({PluginRow<ZRProfilePlugin>(ZRPluginKey::Profile)}) {}
};
} // namespace

TEST_F(UserMenuTest, OffersWhatRolesAndPlacesAllow)
{
    Enter();
    EXPECT_THAT(Open({.uid = 2002}), ElementsAre("查看资料", "私聊"));
    Dismiss();
    EXPECT_THAT(Open({.uid = self}), ElementsAre("查看资料"));
    Dismiss();
    EXPECT_THAT(Open({.uid = 0}), IsEmpty());
}

TEST_F(UserMenuTest, LetsTheHostLead)
{
    EnterAsHost();
    EXPECT_THAT(Open({.uid = 2002, .seat = SeatOf(2002)}),
                ElementsAre("开启语音", "查看资料", "私聊", "禁言", "踢下台", "踢出房间"));
    Choose(ZRUserAction::SwitchVoice);
    EXPECT_THAT(Open({.uid = 2002, .seat = SeatOf(2002)}).front(), "关闭语音");
    Choose(ZRUserAction::ViewProfile);
    EXPECT_THAT(TakeCards(), ElementsAre(2002u));
    EXPECT_THAT(Open({.uid = 2002}).front(), "查看资料") << "no voice where there is no seat";
    Choose(ZRUserAction::RemoveVip);
    EXPECT_FALSE(SeatOf(2002));
    Open({.uid = 2002, .kickOutParam = "param"});
    Choose(ZRUserAction::KickOutRoom);
    EXPECT_FALSE(serverRoom.Has(2002));
    EXPECT_THAT(TakeBoxes(), IsEmpty());
}

TEST_F(UserMenuTest, OpensNobodyElsesVoice)
{
    EnterAsHost();
    const auto seat = SeatOf(2002);
    Open({.uid = 2002, .seat = seat});
    serverRoom.Sit(2003, 1);
    Clock::Advance(10);
    ASSERT_EQ(seat->GetUser()->GetUid(), 2003u);
    const size_t before = server.Count(Command::SetMicStatus);
    Choose(ZRUserAction::SwitchVoice);
    EXPECT_EQ(server.Count(Command::SetMicStatus), before);
}

TEST_F(UserMenuTest, SaysOnceWhatWentWrong)
{
    EnterAsHost();
    Open({.uid = 2002, .seat = SeatOf(2002)});
    roomServer.Refuse(Command::SetMicStatus, ErrorCode::TooManyMicOn);
    Choose(ZRUserAction::SwitchVoice);
    EXPECT_THAT(TakeBoxes(), ElementsAre("打开的麦克风太多了，请先关闭一个"));

    // Each of two menus reports only the result for its own target.
    ZRUserMenuHelper other;
    other.SetPlugin(center->GetPlugin(ZRPluginKey::VipSeats));
    server.Hold(Command::ForbidSpeak);
    Open({.uid = 2002});
    Choose(ZRUserAction::ForbidSpeak);
    other.PopupMenu({0, 0}, window, {.uid = 2003});
    Choose(ZRUserAction::ForbidSpeak);
    server.Reply(Command::ForbidSpeak, {}, ErrorCode::NoAuth);
    Clock::Advance(10);
    EXPECT_EQ(TakeBoxes().size(), 1u);
}

TEST_F(UserMenuWithoutSeatsTest, SaysThatItCannotReachTheDate)
{
    EnterAsHost();
    Open({.uid = 2002});
    Choose(ZRUserAction::RemoveVip);
    EXPECT_THAT(TakeBoxes(), ElementsAre("连接超时"));
}

TEST_F(UserMenuTest, OffersTheTruthGameByWhereItStands)
{
    using enum ZRTruthState;
    const auto game = Make<TruthGame>();
    host.platform->AddService(IZRTruthActGameMgr::iid, static_cast<IZRTruthActGameMgr*>(game.Get()));
    EnterAsHost();
    EXPECT_THAT(Open({.uid = 2002, .seat = SeatOf(2002)}), testing::Not(testing::Contains("开始真心话")))
        << "only while the guests introduce themselves";
    Dismiss();
    serverRoom.SetStage(STAGE_INTRO);
    Clock::Advance(10);

    const struct
    {
        uint64_t nowUid;
        ZRTruthState now, target;
        int32_t mode;
        const char* text;
        std::vector<std::string> calls;
    } cases[] = {
        {0, None, None, 0, "开始真心话", {"mode 1", "2002 0"}},
        {0, None, Asked, 0, "恢复到真心话模式", {"mode 1", "2002 2"}},
        {0, None, Finished, 0, "开始真心话", {"mode 1", "2002 0"}},
        {2003, Asking, Finished, 1, "恢复到真心话模式", {"mode 1", "2002 2"}},
        {2003, Asking, Auction, 1, "开始真心话", {"mode 1", "2002 0"}},
        {2002, Asking, Asking, 0, "恢复到真心话模式", {"mode 1"}},
        {2002, Asking, Asking, 1, "恢复到相亲模式", {"mode 0"}},
        {2002, AuctionLocked, AuctionLocked, 1, "(恢复到相亲模式)", {}},
    };
    for (const auto& [nowUid, now, target, mode, text, calls] : cases)
    {
        game->states = {{nowUid, now}, {2002, target}};
        game->nowUid = nowUid;
        game->mode = mode;
        game->calls.clear();
        EXPECT_EQ(Open({.uid = 2002, .seat = SeatOf(2002)})[1], text);
        Choose(ZRUserAction::StartTruthGame);
        EXPECT_EQ(game->calls, calls) << text;
        Dismiss();
    }
}

TEST_F(UserMenuTest, AsksBeforeItEndsAnAuction)
{
    const auto game = Make<TruthGame>();
    host.platform->AddService(IZRTruthActGameMgr::iid, static_cast<IZRTruthActGameMgr*>(game.Get()));
    EnterAsHost();
    const auto end = [&](ZRTruthState state)
    {
        game->calls.clear();
        game->states[2002] = state;
        Open({.uid = 2002, .seat = SeatOf(2002)});
        Choose(ZRUserAction::EndTruthGame);
        return game->calls;
    };
    EXPECT_THAT(end(ZRTruthState::Asked), ElementsAre("2002 4"));
    EXPECT_THAT(TakeBoxes(), IsEmpty());
    EXPECT_THAT(end(ZRTruthState::Auction), IsEmpty());
    EXPECT_THAT(TakeBoxes(), ElementsAre("目前竞拍尚未完成，确定结束？"));
    boxAnswers = {{MessageBoxResult::FirstButton}};
    EXPECT_THAT(end(ZRTruthState::Auction), ElementsAre("2002 4"));

    // The auction ends while the question stands.
    host.messageBoxes->answer = [&](IQVStandardWin&)
    {
        game->states[2002] = ZRTruthState::Asking;
        return HostMessageBoxes::Answer{MessageBoxResult::FirstButton};
    };
    EXPECT_THAT(end(ZRTruthState::Auction), IsEmpty());
}
