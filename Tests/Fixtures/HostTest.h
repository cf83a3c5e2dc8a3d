#pragma once

#include "Host/HostClient.h"
#include "Platform/Core/Clock.h"
#include "Server/RoomServer.h"
#include "Tests/Fixtures/LogRecords.h"
#include "Tests/Fixtures/TestServer.h"
#include "Tests/Platform/OwnFolder.h"

#include <deque>
#include <gtest/gtest.h>

// A running host with a server that the test plays, on a clock that the test advances. With
// `server.behind = &roomServer` the simulated room server answers what the test does not.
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
    explicit HostTest(ClassObjectSource module = nullptr);
    ~HostTest() override;

    // The texts of the message boxes since the last call. Each box leaves its picture by itself.
    std::vector<std::string> TakeBoxes() { return std::exchange(m_boxes, {}); }
    // What the next boxes are answered with; without one, a box is closed.
    std::deque<HostMessageBoxes::Answer> boxAnswers;

    OwnFolder folder;
    LogRecords log;
    AsyncTask::MessageLoop loop;
    RoomServer roomServer;
    TestServer server;
    HostClient host;

private:
    std::vector<std::string> m_boxes;
};
