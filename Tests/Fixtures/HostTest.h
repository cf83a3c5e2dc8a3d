#pragma once

#include "Host/HostClient.h"
#include "Platform/Core/Clock.h"
#include "Tests/Fixtures/LogRecords.h"
#include "Tests/Fixtures/TestServer.h"
#include "Tests/Platform/OwnFolder.h"

#include <gtest/gtest.h>

// A running host with a server that the test plays, on a clock that the test advances:
//
//     class UserMgrTest : public HostTest
//     {
//     protected:
//         UserMgrTest() : HostTest(DllGetClassObject) {}
//     };
//
//     TEST_F(UserMgrTest, AsksForAUser)
//     {
//         …
//         server.Reply(Command::GetUserInfo, response);
//         Clock::Advance(0);
class HostTest : public testing::Test
{
protected:
    // The module's classes come from the function, if there is one. `behind` answers what the test does not.
    explicit HostTest(ClassObjectSource module = nullptr, IRoomServer* behind = nullptr);
    ~HostTest() override;

    OwnFolder folder;
    LogRecords log;
    TestServer server;
    HostClient host;
};
