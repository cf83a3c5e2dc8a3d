#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/ZRMain_old/App/Plugin/VipSeats/SeatsTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr const char* reallyLeave = "离开后要重新排队，确定离开吗？";

class ProfileCtrlTest : public SeatsTest
{
protected:
    // What the seat button says; in brackets while it is disabled.
    std::string Button()
    {
        const auto button = Find<IQVButton>(u"UpDownSeat");
        const std::string text = Util::Convert::Utf8FromWS(button->GetText());
        return button->IsEnabled() ? text : "(" + text + ")";
    }
    void Click()
    {
        person.Click(u"UpDownSeat");
        Turn(520);
    }
};
} // namespace

TEST_F(ProfileCtrlTest, LeadsOntoASeatAndOffIt)
{
    Enter();
    EXPECT_EQ(Find(u"ProfileFrm")->FindByName<IQVLabel>(u"name")->GetText(), u"Self");
    EXPECT_EQ(Button(), "我要上台");
    server.Hold(Command::JoinWaiting);
    Click();
    Wait(3001, "Another", GENDER_MALE);
    Turn();
    EXPECT_EQ(Button(), "(我要上台)") << "until the answer comes";
    server.LetGo(Command::JoinWaiting);
    Turn(520);
    EXPECT_TRUE(serverRoom.IsWaiting(self));
    EXPECT_EQ(Button(), "取消排队");
    Click();
    EXPECT_TRUE(serverRoom.IsWaiting(self)) << "cancelled";
    boxAnswers = {{MessageBoxResult::FirstButton}};
    Click();
    EXPECT_FALSE(serverRoom.IsWaiting(self));

    Click();
    serverRoom.Sit(self, 2);
    Turn();
    EXPECT_EQ(Button(), "离开座位");
    boxAnswers = {{MessageBoxResult::FirstButton}};
    Click();
    EXPECT_FALSE(serverRoom.IsGuest(self));
    EXPECT_EQ(Button(), "我要上台");
    EXPECT_THAT(TakeBoxes(), ElementsAre(reallyLeave, reallyLeave, reallyLeave));
}

TEST_F(ProfileCtrlTest, IsNothingForTheHost)
{
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    Enter();
    person.Click(u"hostInOut");
    Turn(520);
    EXPECT_EQ(Button(), "(我要上台)");
    person.Click(u"hostInOut");
    Turn();
    EXPECT_EQ(Button(), "我要上台");
}

TEST_F(ProfileCtrlTest, SaysWhatWentWrong)
{
    Enter();
    roomServer.Refuse(Command::JoinWaiting, ErrorCode::WaitingListFull);
    Click();
    EXPECT_THAT(TakeBoxes(), ElementsAre("排队的人太多了，请稍后再来"));
    EXPECT_EQ(Button(), "我要上台");

    roomServer.Refuse(Command::JoinWaiting, ErrorCode::NoAuth);
    Click();
    EXPECT_THAT(TakeBoxes(), IsEmpty());
    EXPECT_EQ(Button(), "我要上台");

    server.Refuse();
    Click();
    EXPECT_THAT(TakeBoxes(), ElementsAre("网络不太顺畅，请稍后再试"));
    EXPECT_EQ(Button(), "我要上台");
}

TEST_F(ProfileCtrlTest, LeavesNoSeatThatTheQuestionWasNotAbout)
{
    roomServer.Enter(me, serverRoom);
    serverRoom.Wait(self, 0);
    Enter();
    // The host brings the user up while the question stands.
    host.messageBoxes->answer = [this](IQVStandardWin&)
    {
        serverRoom.Sit(self, 2);
        Turn();
        return HostMessageBoxes::Answer{MessageBoxResult::FirstButton};
    };
    Click();
    EXPECT_TRUE(serverRoom.IsGuest(self));
    EXPECT_EQ(server.Count(Command::QuitWaiting), 0u);
    EXPECT_EQ(Button(), "离开座位");
}

TEST_F(ProfileCtrlTest, SharesTheBalanceWithTheTruthGame)
{
    const auto game = Util::Core::GetService<IZRTruthActGameMgr>();
    roomServer.Get<Server::WalletFeature>().Of(me).balance = 20;
    Enter();
    EXPECT_EQ(game->GetBalance(), 20u);
    roomServer.Get<Server::WalletFeature>().Of(me).balance = 7;
    game->RequestBalance();
    Turn();
    EXPECT_EQ(game->GetBalance(), 7u);
    EXPECT_EQ(TextOf(u"financeText"), "7");

    server.Delay(Command::GetTruthActBalance, 100);
    game->RequestBalance();
    roomServer.Get<Server::WalletFeature>().Of(me).balance = 30;
    Util::Core::GetService<IZRGift>()->RequestBalance();
    Turn(100);
    EXPECT_EQ(TextOf(u"financeText"), "30") << "an older answer replaces a newer one";
}
