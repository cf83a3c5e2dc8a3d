#include "Tests/ZRMain_old/App/Plugin/WaitingList/WaitingListTest.h"
#include "ZRMain_old/App/Plugin/PluginTable.h"

using namespace mavu::love;

namespace
{
// A whole date in the window with all its features. After each step, the window has to show what the server
// holds.
class DateTest : public WaitingListTest
{
protected:
    DateTest() : WaitingListTest(PluginTable())
    {
        const std::tuple<uint64_t, const char*, GENDER> people[] = {{2001, "Adam", GENDER_MALE},
                                                                    {2002, "Carl", GENDER_MALE},
                                                                    {2005, "Eve", GENDER_FEMALE},
                                                                    {2006, "Ida", GENDER_FEMALE}};
        for (const auto& [uid, name, gender] : people)
            Wait(uid, name, gender);
    }

    void Click(const ComPtr<IQVElement>& element)
    {
        ASSERT_TRUE(element);
        person.Click(element);
        Check();
        Turn(500); // a click right after an answer does not count
    }
    void Click(std::u16string_view name) { Click(Find(name)); }
    // Brings up the first user who waits on that tab.
    void BringUp(std::u16string_view tab)
    {
        Click(tab);
        Click(Rows().at(Names().front())->FindByName(u"UptoVip"));
    }

    void Check()
    {
        Turn();
        const auto& seats = serverRoom.Dating().vip_users();
        const bool isResultKnown = serverRoom.Dating().dating_stage() == STAGE_RESULT;
        for (const VipUser& seat : seats)
        {
            SCOPED_TRACE(seat.seat_no());
            const VipUser* const lover = isResultKnown ? serverRoom.SeatOf(seat.love_uid()) : nullptr;
            EXPECT_EQ(TextIn(seat, u"name"), NameOf(seat.uid()));
            EXPECT_EQ(IsSeen(In(seat, u"micAuth")), seat.mic_status());
            if (seat.seat_no() && isResultKnown)
            {
                EXPECT_EQ(IsSeen(In(seat, u"lover")) ? TextIn(seat, u"loverSeatNo") : "",
                          lover ? std::to_string(lover->seat_no()) : "");
            }
        }
        const bool isMen = Find<IQVTabCtrl>(u"WaitingTabCtrl")->GetSelectedTab()->GetName() == u"TB_Male";
        std::vector<std::string> waiting;
        for (const WaitingUser& user :
             isMen ? serverRoom.Waiting().male_users() : serverRoom.Waiting().female_users())
            waiting.push_back(NameOf(user.uid()));
        EXPECT_EQ(Names(), waiting);
    }

    ComPtr<IQVElement> SeatCtrl(int32_t seatNo)
    {
        return seatNo ? Find(Format(u"seat_%d_%d", seatNo <= 4 ? 1 : 2, (seatNo - 1) % 4))
                      : Find(u"HostSeat");
    }
    ComPtr<IQVElement> In(const VipUser& seat, std::u16string_view name)
    {
        return SeatCtrl(seat.seat_no())->FindByName(name);
    }
    std::string TextIn(const VipUser& seat, std::u16string_view name)
    {
        return Util::Convert::Utf8FromWS(Query<IQVLabel>(In(seat, name))->GetText());
    }
    std::string NameOf(uint64_t uid)
    {
        const Server::User* const user = uid ? roomServer.FindUser(uid) : nullptr;
        return user ? user->profile.name() : "";
    }
};
} // namespace

TEST_F(DateTest, IsLedByClicks)
{
    serverRoom.SetRole(me, USER_TYPE_ADMIN);
    Enter();
    Check();
    Click(u"hostInOut");
    for (const auto tab : {u"TB_Male", u"TB_Female", u"TB_Male", u"TB_Female"})
        BringUp(tab);
    EXPECT_EQ(serverRoom.SeatOf(2006)->seat_no(), 6);

    Click(u"datingStage");
    Click(SeatCtrl(1)->FindByName(u"micLocker"));
    EXPECT_TRUE(serverRoom.SeatOf(2001)->mic_status());
    LeavePicture("Date-host-introductions");
    Click(u"datingStage");
    serverRoom.SetLover(2001, 2006);
    serverRoom.SetLover(2006, 2001);
    serverRoom.SetLover(2005, 2001);
    Check();
    Click(u"datingStage");
    EXPECT_EQ(serverRoom.Dating().dating_stage(), STAGE_RESULT);
    LeavePicture("Date-host-result");
    Click(u"datingStage");
    Click(u"hostInOut");
    EXPECT_EQ(serverRoom.Host(), 0u);
}

TEST_F(DateTest, IsAGuestsByClicks)
{
    Seat(hostUid, "Ann", 0);
    Enter();
    Check();
    Click(u"UpDownSeat");
    EXPECT_TRUE(serverRoom.IsWaiting(self));
    LeavePicture("Profile-waiting");
    serverRoom.Sit(2005, 5);
    serverRoom.Sit(self, 1);
    serverRoom.SetStage(STAGE_INTRO);
    serverRoom.SetVoice(self, true);
    Check();
    serverRoom.SetStage(STAGE_SELECT);
    serverRoom.SetLover(2005, self);
    Check();
    Click(SeatCtrl(5)->FindByName(u"chooseLover"));
    EXPECT_EQ(serverRoom.SeatOf(self)->love_uid(), 2005u);
    serverRoom.SetStage(STAGE_RESULT);
    Check();
    boxAnswers = {{MessageBoxResult::FirstButton}};
    Click(u"UpDownSeat");
    EXPECT_FALSE(serverRoom.SeatOf(self));
}
