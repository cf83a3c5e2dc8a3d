#include "ZRMain_old/App/Ctrl/FloatingLogic.h"

#include "Platform/Gui/IQVImage.h"
#include "Tests/ZRMain_old/App/Ctrl/CtrlTest.h"

namespace
{
class Panel final : public FloatingLogic
{
public:
    explicit Panel(IQVElement* window) : m_window(window) {}

    bool IsShown() const { return GetFloatingFrame() && !GetFloatingFrame()->IsHidden(); }
    int created = 0;
    ComPtr<IQVFrame> shared;
    uint64_t timeToCross = 0;

private:
    void OnLeaveTrigger() override { timeToCross ? HideAfter(timeToCross) : FloatingLogic::OnLeaveTrigger(); }
    ComPtr<IQVFrame> CreateFrame() override
    {
        if (const auto panel = shared ? shared : GetFloatingFrame())
            return panel;
        ++created;
        const auto panel = Make<IQVImage>();
        panel->SetSize(60, 60);
        panel->Create(m_window);
        return panel;
    }

    IQVElement* m_window;
};

class FloatingLogicTest : public CtrlTest
{
protected:
    FloatingLogicTest()
    {
        head->SetRect({100, 100, 140, 140});
        head->Create(window);
        panel.SetTriggerElement(head);
    }

    static constexpr POINT onHead{110, 110};
    static constexpr POINT onPanel{160, 160};
    static constexpr POINT beside{300, 20};

    const ComPtr<IQVImage> head = Make<IQVImage>();
    Panel panel{window};
};
} // namespace

TEST_F(FloatingLogicTest, ComesUpWhenThePointerRests)
{
    person.Move(onHead);
    Clock::Advance(400);
    person.Move(POINT{111, 110});
    Clock::Advance(400);
    EXPECT_FALSE(panel.IsShown());
    person.Move(beside);
    Clock::Advance(1000);
    EXPECT_FALSE(panel.IsShown());

    panel.SetEnabled(false);
    person.Move(onHead);
    Clock::Advance(1000);
    EXPECT_FALSE(panel.IsShown());
    panel.SetEnabled(true);
    person.Move(POINT{112, 110});
    Clock::Advance(500);
    ASSERT_TRUE(panel.IsShown());
    EXPECT_EQ(panel.GetFloatingFrame()->GetScreenRect().left, head->GetScreenRect().left + 12);
}

TEST_F(FloatingLogicTest, StaysWhileThePointerIsOnEitherOfTheTwo)
{
    person.Move(onHead);
    Clock::Advance(500);
    person.Move(onPanel);
    Clock::Advance(5000);
    EXPECT_TRUE(panel.IsShown());
    person.Move(beside);
    Clock::Advance(50);
    person.Move(onPanel);
    Clock::Advance(5000);
    EXPECT_TRUE(panel.IsShown()) << "a short way beside it does no harm";
    person.Move(beside);
    Clock::Advance(100);
    EXPECT_FALSE(panel.IsShown());

    person.Move(onHead);
    Clock::Advance(500);
    EXPECT_TRUE(panel.IsShown());
    EXPECT_EQ(panel.created, 1);
}

TEST_F(FloatingLogicTest, StaysHalfASecondOrAsLongAsItsLogicWants)
{
    const struct
    {
        uint64_t timeToCross, onHead, stays;
    } cases[] = {{0, 0, 500}, {0, 350, 150}, {0, 450, 100}, {1000, 2000, 1000}};
    for (const auto& each : cases)
    {
        panel.timeToCross = each.timeToCross;
        person.Move(onHead);
        Clock::Advance(500 + each.onHead);
        person.Move(beside);
        Clock::Advance(each.stays - 1);
        EXPECT_TRUE(panel.IsShown()) << each.onHead;
        Clock::Advance(1);
        EXPECT_FALSE(panel.IsShown()) << each.onHead;
    }
}

TEST_F(FloatingLogicTest, ASharedPanelIsHiddenOnlyByWhoShowedIt)
{
    const auto otherHead = Make<IQVImage>();
    otherHead->SetRect({280, 0, 320, 40});
    otherHead->Create(window);
    Panel other(window);
    other.SetTriggerElement(otherHead);
    panel.timeToCross = 1000;
    person.Move(onHead);
    Clock::Advance(500);
    other.shared = panel.GetFloatingFrame();

    person.Move(POINT{290, 10});
    Clock::Advance(500);
    person.Move(POINT{285, 5}); // on the head, beside the panel
    Clock::Advance(5000);
    panel.Hide();
    EXPECT_TRUE(other.IsShowing());
    EXPECT_FALSE(panel.IsShowing());
    other.Hide();
    EXPECT_FALSE(panel.IsShown());
}

TEST_F(FloatingLogicTest, OutlivesBoth)
{
    person.Move(onHead);
    Clock::Advance(500);
    head->Destroy();
    Clock::Advance(500);
    EXPECT_FALSE(panel.IsShown()) << "nobody will leave an element that is gone";

    const auto other = Make<IQVImage>();
    other->SetRect({100, 100, 140, 140});
    other->Create(window);
    panel.SetTriggerElement(other);
    panel.GetFloatingFrame()->Destroy();
    person.Move(onPanel);
    person.Move(onHead);
    Clock::Advance(500);
    EXPECT_TRUE(panel.IsShown());
    EXPECT_EQ(panel.created, 2);
}
