#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Keys.h"
#include "Tests/Platform/Gui/GuiTest.h"

namespace
{
int alive = 0;

template <class Kind>
struct Counted final : Kind
{
    Counted() { ++alive; }
    ~Counted() override { --alive; }
};

struct Scene
{
    AsyncTask::MessageLoop loop;
    ComPtr<IQVWin> window = Make<Counted<IQVStandardWin>>();
    IQVElement* parent;
    IQVElement* element;
    std::unique_ptr<QVListener> listener = std::make_unique<QVListener>();
    std::unique_ptr<GuiDriver> person;

    Scene()
    {
        window->Create(nullptr);
        window->SetSize(200, 200);
        const auto outer = Make<Counted<IQVButton>>();
        outer->SetSize(100, 100);
        outer->Create(window);
        const auto inner = Make<Counted<IQVButton>>();
        inner->SetSize(50, 50);
        inner->Create(outer);
        parent = outer;
        element = inner;
        window->Show();
        person = std::make_unique<GuiDriver>(window);
    }
};

struct Cause
{
    const char* name;
    void (*listen)(Scene& scene, std::function<void()> handler);
    void (*happen)(Scene& scene);
};
template <uint32_t event>
void OnEvent(Scene& scene, std::function<void()> handler)
{
    scene.listener->On(scene.element, event, handler);
}
template <uint32_t message>
void OnMessage(Scene& scene, std::function<void()> handler)
{
    scene.listener->OnMessage(scene.element, message, [handler](QVMessage&) { handler(); });
}
void Click(Scene& scene) { scene.person->Click(scene.element); }
void Resize(Scene& scene) { scene.element->SetSize(20, 20); }

constexpr Cause causes[] = {
    {"click", OnEvent<QVEvent::Click>, Click},
    {"pointer enters", OnMessage<QVMsg::MouseEnter>, Click},
    {"pointer moves", OnMessage<QVMsg::MouseMove>, Click},
    {"button down", OnMessage<QVMsg::LeftDown>, Click},
    {"button up", OnMessage<QVMsg::LeftUp>, Click},
    {"hit test", OnMessage<QVMsg::HitTest>, Click},
    {"cursor", OnMessage<QVMsg::Cursor>, Click},
    {"wheel", OnMessage<QVMsg::Wheel>, [](Scene& scene) { scene.person->Wheel(scene.element, 1); }},
    {"key", OnMessage<QVMsg::KeyDown>,
     [](Scene& scene)
     {
         scene.element->SetFocus();
         scene.person->Key(QVKey::Return);
     }},
    {"paint", OnMessage<QVMsg::Paint>,
     [](Scene& scene) {
         scene.person->GetPixel({0, 0});
     }},
    {"size", OnMessage<QVMsg::Sized>, Resize},
    {"collapse", OnMessage<QVMsg::Sized>,
     [](Scene& scene)
     {
         const auto child = Make<Counted<IQVFrame>>();
         child->Create(scene.element);
         scene.element->SetAttribute("collapse", u"1");
         child->SetHidden(true);
     }},
    {"closing", OnEvent<QVEvent::Closing>, [](Scene& scene) { scene.element->Close(); }},
    {"closed", OnEvent<QVEvent::Closed>, [](Scene& scene) { scene.element->Close(); }},
    {"destroyed",
     [](Scene& scene, std::function<void()> handler) { scene.listener->OnDestroyed(scene.element, handler); },
     [](Scene& scene) { scene.element->Destroy(); }},
};

constexpr std::pair<const char*, void (*)(Scene& scene)> effects[] = {
    {"destroys the element", [](Scene& scene) { scene.element->Destroy(); }},
    {"destroys its parent", [](Scene& scene) { scene.parent->Destroy(); }},
    {"closes the window", [](Scene& scene) { scene.window->Close(); }},
    {"lets go of the window",
     [](Scene& scene)
     {
         scene.window->Destroy();
         scene.window = nullptr;
     }},
    {"ends the listener", [](Scene& scene) { scene.listener = nullptr; }},
};
} // namespace

TEST(AHandler, MayDestroyWhatCalledIt)
{
    for (const Cause& cause : causes)
        for (const auto& [effect, destroy] : effects)
        {
            SCOPED_TRACE(std::string(cause.name) + " " + effect);
            int calls = 0;
            {
                Scene scene;
                cause.listen(scene,
                             [&]
                             {
                                 if (++calls == 1)
                                     destroy(scene);
                             });
                cause.happen(scene);
                if (scene.window)
                    scene.window->Destroy();
                scene.window = nullptr;
                scene.person = nullptr;
                scene.loop.RunPending();
                EXPECT_TRUE(scene.loop.IsIdle());
            }
            EXPECT_GE(calls, 1);
            EXPECT_EQ(alive, 0);
        }
}

TEST(DestroyTest, AHandlerThatHoldsItsOwnElementDoesNotKeepIt)
{
    {
        Scene scene;
        scene.listener->On(scene.element, QVEvent::Click, [held = ComPtr(scene.element)] {});
        scene.window->Destroy();
    }
    EXPECT_EQ(alive, 0);
}

TEST(DestroyTest, WhatIsMadeInADyingElementDoesNotPointToIt)
{
    Scene scene;
    const auto late = Make<IQVFrame>();
    scene.listener->OnDestroyed(scene.element, [&] { late->Create(scene.parent); });
    scene.window->Destroy();
    EXPECT_FALSE(late->GetParent());
}
