#include "Tests/Fixtures/HostTest.h"

HostTest::~HostTest()
{
    // Waits as the host does, but not for ever.
    host.AnnounceExit();
    int32_t& exitLock = host.core->GetXShell()->m_nCount;
    if (exitLock > 0)
        Clock::Advance(60'000);
    EXPECT_LE(exitLock, 0) << "the exit lock is still held";
    exitLock = 0;
}
