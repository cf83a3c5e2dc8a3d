#include "Tests/Desktop/DesktopTest.h"

// The user hosts the room, and also wins the auction: the others give up when the price is 30.
TEST_F(DesktopTest, TheQuestionsAndTheirLibraryOpenOverTheRoom)
{
    Open({.options = {"--host"}, .settings = "[Pay]\nFirstChargeOffer = 0\nBalance = 100000"});
    Click("我要当主持");
    Click("datingStage");
    Find("VipInfoSubPage");
    Click("femaleVipRow/name", Right);
    Click("开始真心话");
    const auto leads = [this]
    {
        const auto price = Look("SellingPrice");
        return price && std::stoi(price->text) >= 30 && Look("BiddingRow/小林");
    };
    const POINT bid = Find("AddPrice").Middle();
    SOON(leads() || (Click(bid), false));
    Click("BtnDone");

    Click("BtnAsk");
    const Seen questions = Find("AskingQuesWindow");
    EXPECT_NEAR(questions.Middle().x, Find("MainWnd").Middle().x, 1);
    ExpectOverRoom(questions.window);
    Click("selectQuesLib");
    const Seen library = Find("QuesLibWindow");
    EXPECT_EQ(PlaceOf(library.window).left, PlaceOf(questions.window).left + 44);
    SOON(IsAbove(library.window, questions.window));
    Click("QuesLibWindow/你上一次脸红是因为什么？");
    SOON(!Look("QuesLibWindow") && Active() == questions.window);
    Key("x");
    SOON(Find("TxtCount").text == "13/50");
    Click("BtnCommitQues");
    Click("BtnClose");
    Find("AskedFrm/你上一次脸红是因为什么？x");
}
