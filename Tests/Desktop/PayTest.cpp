#include "Tests/Desktop/DesktopTest.h"

TEST_F(DesktopTest, TheOfferAndThePayWindowOpenOverTheRoom)
{
    Open({.settings = "[Pay]\nBalance = 7"});
    const Window offer = Find("FirstChargeGiftWindow").window;
    ExpectOverRoom(offer);
    Click("FirstChargeGiftWindow/packPrice");
    SOON(Active() == offer);
    Key("Escape");
    SOON(!Look("FirstChargeGiftWindow") && !Look("FirstChargeGiftFrame"));
    EXPECT_EQ(Find("financeText").text, "7");

    Click("buyfinance");
    ExpectOverRoom(Find("PayWindow").window);
    Click("PayWindow/closebutton");
    SOON(!Look("PayWindow"));
}

TEST_F(DesktopTest, TheRechargeActivityOpensOverTheRoom)
{
    Open({.options = {"--room", "520"}});
    Click("ShowChargeActivityImg");
    ExpectOverRoom(Find("ChargeActivityWindow").window);
    Click("ChargeActivityWindow/closebutton");
    SOON(!Look("ChargeActivityWindow"));
}
