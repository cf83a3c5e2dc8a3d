#include "Tests/ZRMain_old/App/Plugin/VipSeats/SeatsTest.h"

#include "Platform/Gui/IQVTipWin.h"
#include "Platform/Windows/Shell.h"
#include "Tests/ZRMain_old/App/TruthGame.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "VUdod_old/Protocol/user.pb.h"
#include "ZRMain_old/App/Ctrl/ZRAddFriend.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class VipSeatsTest : public SeatsTest
{
protected:
    // Men sit on 1 to 4, women on 5 to 8.
    void SeatGuests()
    {
        Seat(2001, "Adam", 1);
        Seat(2002, "Carl", 2);
        Seat(2005, "Eve", 5);
        Seat(2006, "Ida", 6);
    }

    ComPtr<IQVElement> SeatCtrl(int32_t seatNo)
    {
        if (seatNo == 0)
            return Find(u"HostSeat");
        return Find(Format(u"seat_%d_%d", seatNo <= 4 ? 1 : 2, (seatNo - 1) % 4));
    }
    template <class I = IQVElement>
    ComPtr<I> In(int32_t seatNo, std::u16string_view name)
    {
        return SeatCtrl(seatNo)->FindByName<I>(name);
    }
    bool Shows(int32_t seatNo, std::u16string_view name)
    {
        return !SeatCtrl(seatNo)->IsHidden() && !In(seatNo, name)->IsHidden();
    }
    std::string TextIn(int32_t seatNo, std::u16string_view name)
    {
        return Util::Convert::Utf8FromWS(In<IQVLabel>(seatNo, name)->GetText());
    }

    // The marks of all guests' hearts, seat by seat; "-" where there is none.
    std::string Hearts()
    {
        std::string row;
        for (int32_t seatNo = 1; seatNo <= 8; ++seatNo)
            row += (seatNo > 1 ? " " : "") + (!Shows(seatNo, u"lover")      ? "-"
                                              : Shows(seatNo, u"hasChosen") ? "√"
                                                                            : TextIn(seatNo, u"loverSeatNo"));
        return row;
    }
};
} // namespace

TEST_F(VipSeatsTest, EverybodySitsWhereTheServerSays)
{
    Seat(hostUid, "Ann", 0);
    SeatGuests();
    Enter();
    const auto names = [this]
    {
        std::string names;
        for (int32_t seatNo = 0; seatNo <= 8; ++seatNo)
            names += "/" + TextIn(seatNo, u"name");
        return names;
    };
    EXPECT_EQ(names(), "/Ann/Adam/Carl///Eve/Ida//");
    EXPECT_EQ(TextIn(5, u"seatNo"), "5");
    person.Move(In(5, u"name"));
    Turn(1000);
    EXPECT_EQ(person.GetTooltip(), u"Eve") << "the seat may be too narrow for a name";
    for (const auto& [seatNo, rise] : {std::pair(1, 12), {2, -2}, {3, -2}, {4, 12}})
        EXPECT_EQ(SeatCtrl(seatNo)->GetMargins().bottom, rise) << "rows bend";

    serverRoom.StandUp(2001);
    serverRoom.StandUp(hostUid);
    Seat(2009, "Fay", 5);
    Turn();
    EXPECT_EQ(names(), "///Carl///Fay/Ida//");
    EXPECT_TRUE(In(0, u"subscribeFrame")->IsHidden());
}

TEST_F(VipSeatsTest, NothingIsLeftBehind)
{
    SeatGuests();
    Enter();
    const auto references = [](IUnknown* object) { return object->AddRef(), object->Release(); };
    const auto seat = room->GetDatingList()->GetVipSeat(0);
    Leave();
    Turn();
    // The dating list holds the seat, and this test.
    EXPECT_EQ(references(seat), 2u);
}

TEST_F(VipSeatsTest, WavesRunWhileSomebodySpeaksWhoMayBeHeard)
{
    SeatGuests();
    Enter();
    const auto audio = host.audio->Room(10888).av->FindUserAudio(2001);
    // Whether a wave is seen within the next two seconds.
    const auto isMoving = [this]
    {
        bool moves = false;
        for (int i = 0; i < 20; ++i, Turn(100))
            moves = moves || In(1, u"aniFrame2")->GetAlpha() > 0;
        return moves;
    };
    audio->SetState(AudioState::Speaking, 1);
    EXPECT_FALSE(isMoving());
    EXPECT_FALSE(Shows(1, u"micAuth"));
    const RECT atRest = In(1, u"aniFrame2")->GetRect();

    serverRoom.SetVoice(2001, true);
    Turn();
    EXPECT_TRUE(Shows(1, u"micAuth"));
    EXPECT_TRUE(isMoving());
    audio->SetState(AudioState::Speaking, 0);
    EXPECT_FALSE(isMoving());
    EXPECT_EQ(In(1, u"aniFrame2")->GetRect(), atRest);

    const RECT head = In(1, u"head")->GetRectInWindow();
    const auto edge = [&] { return person.GetPixel({head.left + 4, (head.top + head.bottom) / 2}); };
    const uint32_t fromTheFront = edge();
    serverRoom.SetVoice(2001, false);
    Turn();
    serverRoom.SetVoice(2001, true);
    Turn(150);
    EXPECT_NE(edge(), fromTheFront) << "whose voice is opened turns the head once";
    Turn(500);
    EXPECT_EQ(edge(), fromTheFront);

    audio->SetState(AudioState::Speaking, 1);
    EXPECT_TRUE(isMoving());
    serverRoom.StandUp(2001);
    Turn();
    EXPECT_FALSE(isMoving());
}

TEST_F(VipSeatsTest, TheHostLeadsTheDateByClicks)
{
    Seat(2001, "Adam", 1);
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    Enter();
    const auto button = [this](std::u16string_view name) { return Find<IQVButton>(name)->GetText(); };
    EXPECT_FALSE(Shows(1, u"micLocker"));
    EXPECT_TRUE(Find(u"datingStage")->IsHidden());
    EXPECT_EQ(button(u"hostInOut"), u"我要当主持");

    person.Click(u"hostInOut");
    Turn();
    EXPECT_EQ(serverRoom.Host(), self);
    EXPECT_EQ(button(u"hostInOut"), u"我要下主持席");
    EXPECT_EQ(button(u"datingStage"), u"交友开始");
    person.Click(u"datingStage");
    Turn();
    EXPECT_EQ(button(u"datingStage"), u"进入爱之终决选");

    person.Click(In(1, u"micLocker"));
    Turn();
    EXPECT_TRUE(serverRoom.SeatOf(2001)->mic_status());
    person.Click(In(1, u"micLocker"));
    Turn();
    EXPECT_FALSE(serverRoom.SeatOf(2001)->mic_status());
    roomServer.Refuse(Command::SetMicStatus, ErrorCode::TooManyMicOn);
    person.Click(In(1, u"micLocker"));
    Turn();
    EXPECT_THAT(TakeBoxes(), ElementsAre("打开的麦克风太多了，请先关闭一个"));

    person.Click(u"datingStage");
    Turn();
    EXPECT_THAT(TakeBoxes(), ElementsAre("至少要有男女嘉宾各一位，才能进入决选"));
    EXPECT_EQ(serverRoom.Dating().dating_stage(), STAGE_INTRO);
    Seat(2005, "Eve", 5);
    for (const auto stage : {STAGE_SELECT, STAGE_RESULT, STAGE_INTRO})
    {
        Turn(500);
        person.Click(u"datingStage");
        Turn();
        EXPECT_EQ(serverRoom.Dating().dating_stage(), stage);
    }
    EXPECT_THAT(TakeBoxes(), IsEmpty());

    person.Click(u"hostInOut");
    Turn();
    EXPECT_EQ(serverRoom.Host(), 0u);
    EXPECT_TRUE(Find(u"datingStage")->IsHidden());
    EXPECT_FALSE(Shows(1, u"micLocker"));
}

TEST_F(VipSeatsTest, AClickRepeatedForWantOfAnAnswerDoesNotDoTheNextThing)
{
    SeatGuests();
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    Enter();
    person.pause = 0; // the test itself moves the clock
    // The last click comes just after the answer.
    const auto clickOn = [this](std::u16string_view button)
    {
        person.Move(Find(button));
        for (int click = 0; click < 4; ++click)
        {
            person.Press();
            person.Release();
            Turn(680);
        }
    };
    roomServer.settings.answerTime = 2000;
    clickOn(u"hostInOut");
    Turn(2000);
    EXPECT_EQ(serverRoom.Host(), self);
    clickOn(u"datingStage");
    Turn(2000);
    EXPECT_EQ(serverRoom.Stage(), STAGE_INTRO);
}

TEST_F(VipSeatsTest, ATruthGameIsEndedOnlyByTheHostsYes)
{
    const auto game = Make<TruthGame>();
    game->states[2001] = ZRTruthState::Auction;
    host.platform->AddService(IZRTruthActGameMgr::iid, static_cast<IZRTruthActGameMgr*>(game.Get()));
    SeatGuests();
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    roomServer.Enter(me, serverRoom);
    serverRoom.SetStage(STAGE_INTRO);
    Enter();
    const struct
    {
        int32_t answer;
        bool staysHost;
        DATING_STAGE stage; // when the answer is given
        size_t requests;
    } cases[] = {{MessageBoxResult::CloseButton, true, STAGE_INTRO, 0},
                 {MessageBoxResult::None, true, STAGE_INTRO, 0},
                 {MessageBoxResult::SecondButton, true, STAGE_INTRO, 0},
                 {MessageBoxResult::FirstButton, false, STAGE_INTRO, 0},
                 {MessageBoxResult::FirstButton, true, STAGE_SELECT, 0},
                 {MessageBoxResult::FirstButton, true, STAGE_INTRO, 1}};
    size_t questions = 0;
    for (const auto& test : cases)
    {
        serverRoom.Sit(self, 0);
        serverRoom.SetStage(STAGE_INTRO);
        Turn(500);
        host.messageBoxes->answer = [&](IQVStandardWin&)
        {
            ++questions;
            if (!test.staysHost)
                serverRoom.StandUp(self);
            serverRoom.SetStage(test.stage); // which the host's leaving has ended
            Turn();
            return HostMessageBoxes::Answer{test.answer};
        };
        person.Click(u"datingStage");
        Turn();
        EXPECT_EQ(server.Count(Command::SetDatingStage), test.requests) << questions;
    }
    EXPECT_EQ(questions, std::size(cases));
}

TEST_F(VipSeatsTest, AFriendWhoCouldNotBeAddedDoesNotComeUpLater)
{
    SeatGuests();
    Enter();
    std::vector<std::u16string> links;
    SetLinkOpener([&](std::u16string_view link) { return links.emplace_back(link), true; });
    ZRAddFriend friends;
    const auto own = std::exchange(me.account, 0);
    friends.AddFriend(2001);
    Turn(10'000);
    me.account = own;
    friends.AddFriend(2005);
    friends.AddFriend(2006);
    Turn();
    SetLinkOpener(nullptr);
    const auto linkTo = [&](uint64_t uid)
    {
        return Format(u"corvane://AddContact/?subcmd=all&PUin=%lu&uin=%lu&fromid=1&fromsubid=0", own,
                      roomServer.FindUser(uid)->account);
    };
    EXPECT_THAT(links, ElementsAre(linkTo(2005), linkTo(2006)));
}

TEST_F(VipSeatsTest, OnlyTheFreeTakeTheHostsSeat)
{
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    Enter();
    const auto button = Find<IQVButton>(u"hostInOut");
    EXPECT_TRUE(button->IsEnabled());
    serverRoom.Wait(self, 0);
    Turn();
    EXPECT_FALSE(button->IsEnabled());
    serverRoom.Sit(self, 1);
    Turn();
    EXPECT_FALSE(button->IsEnabled());
    serverRoom.StandUp(self);
    Turn();
    EXPECT_TRUE(button->IsEnabled());
    Seat(hostUid, "Ann", 0);
    Turn();
    EXPECT_FALSE(button->IsEnabled());
    EXPECT_EQ(button->GetText(), u"已有主持");
}

TEST_F(VipSeatsTest, TheAudienceSeesWhoHasChosenAndThenWhom)
{
    SeatGuests();
    Enter();
    serverRoom.SetStage(STAGE_SELECT);
    serverRoom.SetLover(2001, 2005);
    Turn();
    EXPECT_EQ(Hearts(), "√ ? - - ? ? - -");
    EXPECT_FALSE(Shows(1, u"chooseLover"));
    serverRoom.SetLover(2005, 2002);
    Turn();
    EXPECT_EQ(Hearts(), "√ ? - - √ ? - -");
    LeavePicture("Seats-audience-while-choosing");
    serverRoom.SetStage(STAGE_RESULT);
    Turn();
    EXPECT_EQ(Hearts(), "5 - - - 2 - - -");
    serverRoom.SetStage(STAGE_INTRO);
    Turn();
    EXPECT_EQ(Hearts(), "- - - - - - - -");
}

TEST_F(VipSeatsTest, AGuestChoosesAndMakesFriendsByClicks)
{
    SeatGuests();
    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 3);
    serverRoom.SetStage(STAGE_SELECT);
    Enter();
    EXPECT_TRUE(SeatCtrl(1)->IsHidden()) << "a rival";
    EXPECT_FALSE(SeatCtrl(3)->IsHidden());
    const RECT ownPlace = SeatCtrl(3)->GetRectInWindow();
    EXPECT_FALSE(Shows(7, u"chooseLover")) << "nobody sits there";
    person.RightClick(In(3, u"head"));
    EXPECT_FALSE(person.GetPopup()) << "the menu is for others";

    person.Click(In(5, u"chooseLover"));
    Turn();
    EXPECT_EQ(Hearts(), "- - - - - - - -") << "who has chosen, only the audience sees";
    EXPECT_EQ(serverRoom.SeatOf(self)->love_uid(), 2005u);
    person.Click(In(6, u"chooseLover"));
    Turn();
    EXPECT_EQ(serverRoom.SeatOf(self)->love_uid(), 2006u);
    const size_t asked = server.Count(Command::Love);
    person.Click(In(6, u"chooseLover"));
    Turn();
    EXPECT_EQ(server.Count(Command::Love), asked) << "chosen already";
    LeavePicture("Seats-guest-while-choosing");

    serverRoom.SetLover(2006, self);
    serverRoom.SetStage(STAGE_RESULT);
    Turn();
    EXPECT_EQ(SeatCtrl(3)->GetRectInWindow(), ownPlace) << "the rivals are back";
    EXPECT_EQ(Hearts(), "- - 6 - - 3 - -");
    EXPECT_FALSE(Shows(5, u"addfriend"));
    ASSERT_TRUE(Shows(6, u"addfriend"));
    LeavePicture("Seats-couple");

    std::vector<std::string> links;
    SetLinkOpener([&](std::u16string_view link)
                  { return links.push_back(Util::Convert::Utf8FromWS(link)), true; });
    auto& ida = roomServer.FindUser(2006)->account;
    const auto known = std::exchange(ida, 0);
    person.Click(In(6, u"addfriend"));
    Turn(5000);
    EXPECT_THAT(links, IsEmpty()) << "0 is nobody's account";
    ida = known;
    person.Click(In(6, u"addfriend"));
    Turn();
    SetLinkOpener(nullptr);
    const auto account = [this](uint64_t uid) { return std::to_string(roomServer.FindUser(uid)->account); };
    EXPECT_THAT(links, ElementsAre("corvane://AddContact/?subcmd=all&PUin=" + account(self) +
                                   "&uin=" + account(2006) + "&fromid=1&fromsubid=0"));

    Seat(2009, "Fay", 6);
    Turn();
    EXPECT_FALSE(Shows(6, u"addfriend")) << "somebody else";
}

TEST_F(VipSeatsTest, TheOfferToMakeFriendsIsExplainedOnceAndGoesWithTheStage)
{
    SeatGuests();
    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 3);
    Enter();
    for (const bool isExplained : {true, false})
    {
        serverRoom.SetStage(STAGE_SELECT);
        serverRoom.SetLover(self, 2006);
        serverRoom.SetLover(2006, self);
        serverRoom.SetStage(STAGE_RESULT);
        Turn();
        EXPECT_TRUE(Shows(6, u"addfriend"));
        EXPECT_EQ(bool(person.GetPopup()), isExplained);
        Turn(IQVTipWin::DefaultTime);
        serverRoom.SetStage(STAGE_INTRO);
        Turn();
        EXPECT_FALSE(Shows(6, u"addfriend"));
    }
}
