#pragma once

#include "Host/HostWindow.h"
#include "Platform/Gui/IQVLabel.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HostTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Include/IZRPluginCenter.h"
#include "ZRMain_old/App/Include/IZRSession.h"
#include "ZRMain_old/App/Plugin/PluginTable.h"

#include <gmock/gmock.h>

struct FeatureSetup
{
    int32_t percent = 100; // of the screen's density
    int32_t seatsPerRow = 4;
    bool womenFirst = true; // they have the seats from 1 on, as in the demo
    std::vector<ZRPluginRow> plugins = PluginTable();
};

// The room as a person meets it: the module with its plugins in the host's window, the simulated server and
// its web server behind, and the clock in the test's hand. Only people whom the test brings are there.
//
//     TEST_F(HandsTest, ShowsWhoAsks)
//     {
//         FillRoom();
//         Enter();
//         person.Click(u"RaiseHand");
//         Turn();
//         EXPECT_EQ(TextOf(u"HandCount"), "1");
//         LeavePicture("Hands-raised");
//     }
class FeatureTest : public HostTest
{
protected:
    static constexpr uint64_t self = 1001;
    static constexpr uint64_t hostUid = 2000;

    explicit FeatureTest(FeatureSetup setup = {});
    ~FeatureTest() override;

    // --- The own user

    // The room's window comes up.
    void Enter(uint32_t showNo = 888);
    // Enters and takes the host's seat.
    void EnterAsHost();
    void Leave();

    // --- Other people, who may come before or after the own user

    // Somebody new sits there: the host on seat 0, and on a guest's seat a man or a woman as its row wants.
    Server::User& Seat(uint64_t uid, const std::string& name, int32_t seatNo);
    Server::User& Wait(uint64_t uid, const std::string& name, mavu::love::GENDER gender, bool hasMic = false);
    // Full seats and waiting lists, 30 people in all: see StillCrowd.h.
    void FillRoom();

    // --- Time

    // Lets time pass, in which the server's answers and pushes arrive.
    static void Turn(uint64_t milliseconds = 20) { Clock::Advance(milliseconds); }
    // For pages and downloads, which take real time; the clock stands still. False after half a minute.
    [[nodiscard]] bool Await(const std::function<bool()>& condition);
    void AwaitDownloads();

    // --- What is seen

    template <class I = IQVElement>
    ComPtr<I> Find(std::u16string_view name)
    {
        return hostWindow->FindByName<I>(name);
    }
    std::string TextOf(std::u16string_view name) { return Util::Convert::Utf8FromWS(person.GetText(name)); }
    // The element exists, and neither it nor anything around it is hidden.
    static bool IsSeen(const ComPtr<IQVElement>& element);
    // Takes a picture once the downloads have come; see GuiDriver.
    void LeavePicture(std::string_view name);

private:
    // The screen's density, set before the first window is made and reset after the last has gone.
    struct Density
    {
        explicit Density(int32_t percent);
        ~Density();
    };
    const Density m_density;

protected:
    Server::Room& serverRoom;
    Server::User& me;

    const ComPtr<HostWindow> hostWindow = Make<HostWindow>();
    const ComPtr<IZRSession> session;
    GuiDriver person{hostWindow};
    // Null until Enter.
    ComPtr<IZRRoom> room;
    ComPtr<IZRMainWnd> window;
    ComPtr<IZRPluginCenter> center;
};

// The same at 100 and at 150 percent:
//
//     using HandsLookTest = ScaledFeatureTest;
//     INSTANTIATE_TEST_SUITE_P(At, HandsLookTest, bothDensities);
//     TEST_P(HandsLookTest, …)
class ScaledFeatureTest : public testing::WithParamInterface<int32_t>, public FeatureTest
{
protected:
    ScaledFeatureTest() : FeatureTest({.percent = GetParam()}) {}
};
inline const auto bothDensities = testing::Values(100, 150);
