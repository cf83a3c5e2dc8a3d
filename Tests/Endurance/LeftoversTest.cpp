#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/Visits.h"
#include "Tests/Platform/OwnFolder.h"

#include <gmock/gmock.h>

// The benchmark ThousandRooms does the same with every button and with living pages.
TEST(LeftoversTest, ARoomThatIsLeftWithAllOpenLeavesNothing)
{
    const OwnFolder folder;
    WholeProgram::LeavePagesEmpty();
    WholeProgram program;
    const auto visit = [&]
    {
        for (size_t round = 0; round < 4; ++round)
            EXPECT_TRUE(VisitAndLeaveInAHurry(program, round)) << round;
        return Leftovers(program);
    };
    const int64_t services = visit().objects;
    const Leftovers left = visit();
    EXPECT_EQ(left.objects, services);
    EXPECT_THAT(ListWindows(), testing::ElementsAre("HostWnd"));
    EXPECT_EQ(left.widgets, 0);
    EXPECT_EQ(left.timers, 0);
}
