#include "Tests/Fixtures/FeatureTest.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"

using namespace testing;

namespace
{
class WindowHolderTest : public FeatureTest
{
protected:
    WindowHolderTest()
    {
        Enter();
        seats = center->GetPlugin(ZRPluginKey::VipSeats);
        holder->onGone = [this](int key) { gone.push_back(key); };
    }

    ComPtr<IQVWin> Open(int key, IZRPlugin* plugin)
    {
        return holder->Open(
            plugin,
            [this]
            {
                const auto made = Make<IQVStandardWin>();
                made->Create(nullptr);
                made->Show();
                ++built;
                return made;
            },
            key);
    }

    ComPtr<IZRPlugin> seats;
    std::optional<ZRWindowHolder<IQVWin, int>> holder{std::in_place};
    std::vector<int> gone;
    int built = 0;
};
} // namespace

TEST_F(WindowHolderTest, KeepsOneWindowForAKeyUntilItGoes)
{
    const auto first = Open(1, seats);
    const auto second = Open(2, seats);
    EXPECT_EQ(Open(1, seats).Get(), first.Get());
    EXPECT_EQ(built, 2);

    first->Destroy();
    EXPECT_FALSE(holder->Get(1));
    EXPECT_EQ(holder->GetAll().size(), 1u);
    holder->Close(2);
    EXPECT_TRUE(second->IsDestroyed());
    EXPECT_THAT(gone, ElementsAre(1, 2));
    EXPECT_TRUE(Open(1, seats)->IsShown());
}

TEST_F(WindowHolderTest, KeepsNothingThatCouldNotBeBuilt)
{
    ZRWindowHolder<> one;
    const auto broken = Make<IQVStandardWin>();
    broken->Destroy();
    EXPECT_FALSE(one.Open(seats, [] { return nullptr; }));
    EXPECT_FALSE(one.Open(seats, [&] { return broken; }));
    const auto sound = Open(1, seats);
    EXPECT_EQ(one.Open(seats, [&] { return sound; }).Get(), sound.Get());
}

TEST_F(WindowHolderTest, LetsNoWindowOutliveItsPluginOrItself)
{
    const auto stubborn = Open(1, seats);
    QVListener listener;
    listener.On(stubborn, QVEvent::Closing, [](IKZData* answer) { answer->Set("bCancelClose", 1); });
    Leave();
    EXPECT_TRUE(stubborn->IsDestroyed());
    EXPECT_FALSE(Open(1, seats));
    EXPECT_EQ(built, 1);

    const auto ofNoRoom = Open(1, nullptr);
    holder.reset();
    EXPECT_TRUE(ofNoRoom->IsDestroyed());
    EXPECT_THAT(gone, IsEmpty());
}
