#include "Platform/Core/Clock.h"
#include "Platform/SanitizerOptions.h"

#include <QApplication>
#include <gtest/gtest.h>

int main(int count, char** arguments)
{
    testing::InitGoogleTest(&count, arguments);
    const QApplication application(count, arguments);
    Clock::DriveByHand();
    return RUN_ALL_TESTS();
}
