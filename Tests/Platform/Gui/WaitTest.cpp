#include "Platform/Gui/Wait.h"

#include "Tests/Platform/Gui/GuiTest.h"

using WaitTest = GuiTest;

TEST_F(WaitTest, AButtonIsOffUntilEveryAnswerHasComeOrIsLate)
{
    Show(R"(<Button name="Pay" size="50,20"/>)");
    const auto pay = Find(u"Pay");
    int paid = 0;
    listener.On(pay, QVEvent::Click, [&] { ++paid; });
    auto first = WaitWith({pay, nullptr});
    auto second = WaitWith({pay});
    first.reset();
    pay->SetEnabled(true);
    EXPECT_FALSE(pay->IsEnabled());
    person->Click(pay);
    EXPECT_EQ(paid, 0);

    second.reset();
    EXPECT_TRUE(pay->IsEnabled());
    second = WaitWith({pay});
    Clock::Advance(longestWait);
    EXPECT_TRUE(pay->IsEnabled());
    second.reset();
    EXPECT_TRUE(pay->IsEnabled());
}
