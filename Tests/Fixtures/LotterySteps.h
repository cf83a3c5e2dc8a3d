#pragma once

#include "Server/Features/Lottery/LotteryFeature.h"
#include "Tests/Fixtures/ContestSteps.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/PageDriver.h"

#include <gtest/gtest.h>

// Works the lottery of room 888. Its entrance is there once its picture has been downloaded.
//
//     AwaitDownloads();
//     LotterySteps lottery{hostWindow, person};
//     PageDriver page(lottery.Open());
//     lottery.Draw(page); // costs Server::LotteryFeature::stake
//     EXPECT_THAT(lottery.Toast(), StartsWith("Self "));
//     lottery.Close();
struct LotterySteps
{
    static ComPtr<IQVWin> Window() { return FindWindow(u"LotteryWindow"); }
    ComPtr<IQVWin> Open() const
    {
        person.Click(u"ShowLotteryImg");
        Clock::Advance(20);
        return Window();
    }
    static void Close()
    {
        GuiDriver(Window()).Click(u"closeBtn");
        Clock::Advance(20);
    }

    // Returns when the wheel stands still, and toast and balance have reached the room.
    void Draw(PageDriver& page) const
    {
        page.Click("#draw:enabled");
        EXPECT_TRUE(page.Shows("#result", "恭喜抽中"));
        Clock::Advance(Server::LotteryFeature::spinTime - 20);
        EXPECT_EQ(Toast(), "") << "it gives the prize away while the wheel turns";
        Clock::Advance(40);
    }

    // A win as name and count, "Ann 3个", or the text; "" while the toast is not shown.
    std::string Toast() const
    {
        const auto toast = window->FindByName(u"LotteryPushWindow");
        if (!toast || toast->IsHidden())
            return "";
        return toast->FindByName(u"lotteryFrame")->IsHidden()
                   ? ContestSteps::Read(toast, {u"platform_text"})
                   : ContestSteps::Read(toast, {u"name", u"amount"});
    }

    ComPtr<IQVWin> window;
    GuiDriver& person;
};
