#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Ctrls/Animation/ElementAnimations.h"

#include <gtest/gtest.h>

#include <functional>

TEST(Easing, FollowsItsCurves)
{
    const struct
    {
        TweenType type;
        EaseMode mode;
        float progress;
        float value;
    } cases[] = {
        {TweenType::Cubic, EaseMode::InOut, 0.5f, 0.5f},  {TweenType::Quadratic, EaseMode::In, 0.5f, 0.25f},
        {TweenType::Line, EaseMode::Out, 0.3f, 0.3f},     {TweenType::Sine, EaseMode::Out, 1, 1},
        {TweenType::Back, EaseMode::Out, 0.5f, 0.96875f}, {TweenType::Bounce, EaseMode::Out, 0.5f, 0.765625f},
        {TweenType::Bounce, EaseMode::Out, 1, 1},         {TweenType::SwingSoftly, EaseMode::Out, 0, 0},
        {TweenType::Arch, EaseMode::Out, 0.5f, 1},        {TweenType::Arch, EaseMode::Out, 1, 0},
        {TweenType::Swell, EaseMode::Out, 1, 1.38f},      {TweenType::Strike, EaseMode::Out, 0.5f, 0.9775f},
        {TweenType::SwingAtOnce, EaseMode::In, 1, 1},     {TweenType::Smooth, EaseMode::InOut, 0.25f, 0.25f},
    };
    for (const auto& [type, mode, progress, value] : cases)
        EXPECT_NEAR(Ease(type, mode, progress), value, 1e-5) << int(type) << " at " << progress;
}

namespace
{
struct Recorder final : AnimationDelegate
{
    void OnAnimationStep(Animation* animation) override
    {
        steps.push_back(animation->GetCurrentValue());
        if (onStep)
            std::exchange(onStep, nullptr)();
    }
    void OnAnimationEnded(Animation*) override { outcome += "ended "; }
    void OnAnimationCanceled(Animation*) override { outcome += "canceled "; }

    std::vector<float> steps;
    std::string outcome;
    std::function<void()> onStep;
};

class AnimationTest : public testing::Test
{
protected:
    AsyncTask::MessageLoop loop;
    Recorder recorder;
    std::unique_ptr<TweenAnimation> tween =
        std::make_unique<TweenAnimation>(60, TweenType::Line, EaseMode::Out, &recorder);
};
} // namespace

TEST_F(AnimationTest, StepsEachFrameUntilItsEnd)
{
    tween->SetDelay(200);
    tween->Start();
    Clock::Advance(199);
    EXPECT_TRUE(recorder.steps.empty());
    Clock::Advance(1000);
    EXPECT_EQ(recorder.steps, (std::vector{10 / 60.f, 25 / 60.f, 40 / 60.f, 55 / 60.f, 1.f}));
    EXPECT_EQ(recorder.outcome, "ended ");
    EXPECT_TRUE(loop.IsIdle()) << "no timer without an animation";

    tween->SetDelay(0);
    tween->SetDuration(5); // one frame at least
    tween->Start();
    Clock::Advance(14);
    tween->Stop();
    EXPECT_EQ(recorder.outcome, "ended canceled ");
}

TEST_F(AnimationTest, EndsWithoutAWordWhenItIsDestroyed)
{
    tween->Start();
    Clock::Advance(30);
    tween = nullptr;
    EXPECT_EQ(recorder.outcome, "");
    EXPECT_TRUE(loop.IsIdle());
}

TEST_F(AnimationTest, MayEndItselfItsNeighboursAndItsContainerInAStep)
{
    for (const bool stopsOnly : {false, true})
    {
        auto container = Make<AnimationContainer>();
        Recorder other;
        auto neighbour = std::make_unique<TweenAnimation>(60, TweenType::Line, EaseMode::Out, &other);
        tween = std::make_unique<TweenAnimation>(60, TweenType::Line, EaseMode::Out, &recorder);
        for (TweenAnimation* animation : {tween.get(), neighbour.get()})
        {
            animation->SetContainer(container);
            animation->Start();
        }
        EXPECT_EQ(container->Add(tween.get()), S_FALSE);
        container = nullptr;
        recorder.steps.clear();
        recorder.onStep = [&]
        {
            neighbour = nullptr;
            if (stopsOnly)
                tween->Stop();
            else
                tween = nullptr;
        };
        Clock::Advance(100);
        EXPECT_EQ(recorder.steps.size(), 1u);
        EXPECT_TRUE(other.steps.empty());
        EXPECT_TRUE(loop.IsIdle());
    }
    EXPECT_EQ(recorder.outcome, "canceled ");
}

TEST(AnElement, FollowsItsAnimation)
{
    const auto element = Make<IQVControl>();
    struct Half final : Animation
    {
        Half() : Animation(nullptr) {}
        void Step(uint64_t) override {}
        float GetCurrentValue() const override { return value; }
        float value = 0.5f;
    } half;

    QVAlphaSpanAnimationDelegate fade(element);
    fade.SetStartAlpha(255);
    fade.SetEndAlpha(0);
    fade.OnAnimationStep(&half);
    EXPECT_EQ(element->GetAlpha(), 127);

    QVRectChangeAnimationDelegate grow(element);
    grow.SetStartRect({10, 10, 20, 20});
    grow.SetEndRect({5, 5, 26, 26});
    grow.OnAnimationStep(&half);
    EXPECT_EQ(element->GetRect(), (RECT{7, 7, 23, 23}));
    QVMoveAnimationDelegate move(element);
    move.SetEndPos({100, 50});
    move.OnAnimationStep(&half);
    EXPECT_EQ(element->GetPos(), (POINT{50, 25}));
}

TEST_F(AnimationTest, WhileTheWindowIsMinimisedItTakesFewStepsAndStillEnds)
{
    const auto window = Make<IQVStandardWin>();
    window->Create(nullptr);
    window->Show();
    window->Minimize();
    Recorder seen;
    TweenAnimation tween(3000, TweenType::Line, EaseMode::Out, &seen);
    tween.Start();
    Clock::Advance(4000);
    EXPECT_EQ(seen.outcome, "ended ");
    EXPECT_LE(seen.steps.size(), 4u);

    tween.Start();
    window->Restore();
    Clock::Advance(2000);
    EXPECT_GT(seen.steps.size(), 60u);
    window->Destroy();
}
