#include "Platform/Core/Clock.h"
#include "Platform/SanitizerOptions.h"

#include <QApplication>
#include <gtest/gtest.h>

namespace
{
// Sets the date anew for each test. After a test that lets days pass, every new file would look old to the
// next test.
class TodayForEachTest final : public testing::EmptyTestEventListener
{
    void OnTestStart(const testing::TestInfo&) override { Clock::DriveByHand(); }
};
} // namespace

int main(int count, char** arguments)
{
    // Left to itself, the toolkit's screen would be smaller than some windows.
    if (!qEnvironmentVariableIsSet("ON_A_DESKTOP"))
        qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" SCREEN);
    testing::InitGoogleTest(&count, arguments);
    const QApplication application(count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new TodayForEachTest);
    return RUN_ALL_TESTS();
}
