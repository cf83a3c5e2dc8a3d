#include "Platform/Core/Clock.h"

#include <QApplication>
#include <gtest/gtest.h>

int main(int count, char** arguments)
{
    testing::InitGoogleTest(&count, arguments);
    const QApplication application(count, arguments);
    Clock::DriveByHand();
    return RUN_ALL_TESTS();
}

// The sanitizers ask for these. The web engine and the font library are not ours to mend.
extern "C" const char* __asan_default_options() { return "new_delete_type_mismatch=0"; }
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libQt6WebEngineCore\nleak:libfontconfig\n";
}
