#include "Tests/Desktop/DesktopTest.h"

TEST_F(DesktopTest, TheOfferAndThePagesForRechargingOpenOverTheRoom)
{
    Open({.options = {"--room", "520"}, .settings = "[Pay]\nBalance = 7"});
    const Window offer = Find("FirstChargeGiftWindow").window;
    ExpectOverRoom(offer);
    Click("FirstChargeGiftWindow/packPrice");
    SOON(Active() == offer);
    Key("Escape");
    SOON(!Look("FirstChargeGiftWindow") && !Look("FirstChargeGiftFrame"));
    EXPECT_EQ(Find("financeText").text, "7");

    for (const auto& [entrance, name] : {std::pair<QString, QString>{"buyfinance", "PayWindow"},
                                         {"ShowChargeActivityImg", "ChargeActivityWindow"}})
    {
        Click(entrance);
        ExpectOverRoom(Find(name).window);
        Click(name + "/closebutton");
        SOON(!Look(name));
    }
}
