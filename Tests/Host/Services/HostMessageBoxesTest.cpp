#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVWin.h"
#include "Tests/Fixtures/HostTest.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{
class Box final : public ComSubclass<IQVStandardWin, IZRMessageBox>
{
public:
    void ShowNoShowAgain(bool show) override { hasChoice = show; }
    bool GetNoShowAgain() override { return hasChoice; }
    int32_t GetResult() override { return result; }

    bool hasChoice = false;
    int32_t result = MessageBoxResult::None;
};

struct Builder final : ComClass<IMessagaeBoxBuilder>
{
    ComPtr<IQVStandardWin> Build() override { return window; }
    ComPtr<IQVStandardWin> window;
};

class HostMessageBoxesTest : public HostTest
{
protected:
    HostMessageBoxesTest()
    {
        box->Create(nullptr);
        const auto text = Make<IQVLabel>();
        text->Create(box);
        text->SetName(u"ID_StaticText");
        text->SetText(u"Leave?");
        builder->window = box;
    }

    const ComPtr<Box> box = Make<Box>();
    const ComPtr<Builder> builder = Make<Builder>();
    const ComPtr<IZRMessageBoxService> service = Util::Core::GetService<IZRMessageBoxService>();
};
} // namespace

TEST_F(HostMessageBoxesTest, OnlyTheFirstButtonGivesOne)
{
    host.messageBoxes->answer = nullptr;
    bool noShowAgain = false;
    loop.PostTask(
        [&]
        {
            box->result = MessageBoxResult::FirstButton;
            box->Close();
        });
    EXPECT_EQ(service->Show(nullptr, builder, &noShowAgain), MessageBoxResult::FirstButton);
    EXPECT_TRUE(noShowAgain);

    const auto closed = Make<Box>();
    closed->Create(nullptr);
    builder->window = closed;
    loop.PostTask([&] { closed->Close(1); });
    EXPECT_EQ(service->Show(nullptr, builder), MessageBoxResult::None);

    const auto noBox = Make<IQVStandardWin>();
    noBox->Create(nullptr);
    builder->window = noBox;
    loop.PostTask([&] { noBox->Close(1); });
    EXPECT_EQ(service->Show(nullptr, builder), MessageBoxResult::None);
    EXPECT_TRUE(noBox->IsDestroyed());
    builder->window = nullptr;
    EXPECT_EQ(service->Show(nullptr, builder), MessageBoxResult::None);
}

TEST_F(HostMessageBoxesTest, TestsAnswerInAdvance)
{
    boxAnswers.push_back({MessageBoxResult::SecondButton, true});
    bool noShowAgain = false;
    EXPECT_EQ(service->Show(nullptr, builder, &noShowAgain), MessageBoxResult::SecondButton);
    EXPECT_TRUE(noShowAgain);
    EXPECT_THAT(TakeBoxes(), ElementsAre("Leave?"));
}
