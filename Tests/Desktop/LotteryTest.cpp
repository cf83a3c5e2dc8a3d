#include "Tests/Desktop/DesktopTest.h"

TEST_F(DesktopTest, ARankingFollowsThePointerAndTheLotteryOpensOverTheRoom)
{
    Open({.settings = "[Pay]\nFirstChargeOffer = 0\n[Host]\nPeople = 0"});
    Point(Find("BtnWealthRanking").Middle());
    Point(Find("RankingListCtrl").Middle());
    Point(Find("RoomID").Middle());
    SOON(!Look("RankingListCtrl"));

    Click("ShowLotteryImg");
    ExpectOverRoom(Find("LotteryWindow").window);
    Click("LotteryWindow/closeBtn");
    SOON(!Look("LotteryWindow"));
}
