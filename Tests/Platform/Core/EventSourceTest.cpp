#include "Platform/Core/EventSource.h"

#include <gtest/gtest.h>

namespace
{
struct LampEvt final : EventSet<LampEvt>
{
    static constexpr GUID iid = "{22222222-0000-0000-0000-000000000001}"_guid;
    Event<int> OnChange{"OnChange (value)"};
};
struct DoorEvt final : EventSet<DoorEvt>
{
    static constexpr GUID iid = "{22222222-0000-0000-0000-000000000002}"_guid;
    Event<> OnOpen{"OnOpen ()"};
};

struct Lamp final : ComClass<IEventSrcImpl<LampEvt>>
{
    void Change(int value) { Fire(&LampEvt::OnChange, value); }
};

struct Listener
{
    Listener()
    {
        events->OnChange = [this](int value) { seen.push_back(value); };
    }
    std::vector<int> seen;
    EventSink<LampEvt> events;
};

class EventSourceTest : public testing::Test
{
protected:
    ~EventSourceTest() override { m_stop(); }

    ComPtr<KZCore> core = Make<KZCore>();
    std::vector<std::u16string> log;

private:
    std::function<void()> m_stop =
        Util::Log::Listen([this](const tagLogObj& record) { log.push_back(record.text); });
};
} // namespace

TEST_F(EventSourceTest, SubscribersKeepOneSourceUnderEachKey)
{
    const auto first = Make<Lamp>();
    const auto second = Make<Lamp>();
    auto listener = std::make_unique<Listener>();
    EXPECT_TRUE(listener->events.SetEvtSrc(first));
    EXPECT_TRUE(listener->events.SetEvtSrc(first));
    EXPECT_TRUE(log.empty());
    EXPECT_FALSE(listener->events.SetEvtSrc(second));
    EXPECT_EQ(log.size(), 1u);
    EXPECT_TRUE(listener->events.AddEvtSrc(second, 1));
    first->Change(1);
    second->Change(2);
    EXPECT_TRUE(listener->events.SetEvtSrc(second, true));
    first->Change(3);
    EXPECT_EQ(listener->seen, (std::vector{1, 2}));
    listener.reset();
    second->Change(4);
}

TEST_F(EventSourceTest, RefusesSinksOfOtherEvents)
{
    const auto lamp = Make<Lamp>();
    EventSink<DoorEvt> door;
    EXPECT_EQ(lamp->AddSink(door.Get()), E_FAIL);
    EXPECT_FALSE(door.SetEvtSrc(lamp));
    EXPECT_EQ(log.size(), 1u);
}

TEST_F(EventSourceTest, LivesUntilItsFanOutHasEnded)
{
    auto lamp = Make<Lamp>();
    Listener listener;
    EventSink<LampEvt> killer;
    killer->OnChange = [&](int)
    {
        killer.ResetEvtSrc();
        listener.events.ResetEvtSrc();
        lamp = nullptr;
    };
    killer.SetEvtSrc(lamp);
    listener.events.SetEvtSrc(lamp);
    lamp->Change(5);
    EXPECT_EQ(listener.seen, std::vector{5});
}

TEST_F(EventSourceTest, LetsGoOfSinksWhoseOwnersHaveGone)
{
    const auto lamp = Make<Lamp>();
    auto owner = std::make_unique<SinkPtr<LampEvt>>();
    const ComPtr<LampEvt> sink = owner->Get();
    lamp->AddSink(sink);
    owner.reset();
    lamp->Change(1);
    EXPECT_EQ(sink->AddRef(), 2u);
    sink->Release();
}

TEST_F(EventSourceTest, ReachesExtensionsOnlyWhenToldTo)
{
    const auto lamp = Make<Lamp>();
    int seen = 0;
    auto extension = std::make_unique<ExtensionPtr<LampEvt>>();
    (*extension)->OnChange = [&](int value) { seen += value; };
    extension->Register();

    lamp->Change(1);
    EXPECT_EQ(seen, 0);
    EXPECT_TRUE(log.empty());
    lamp->SetFireMode(true, true);
    lamp->Change(1);
    EXPECT_EQ(seen, 1);
    EXPECT_EQ(log, (std::vector<std::u16string>{u"*.ExtPt-CallExten<OnChange (value)>.Begin",
                                                u"*.ExtPt-CallExten<OnChange (value)>.End"}));
    extension.reset();
    lamp->Change(1);
    EXPECT_EQ(seen, 1);
}

TEST(WithoutACore, ServicesAreMissingAndSaidSoOnce)
{
    int asserts = 0;
    const auto stop = Util::Log::Listen([&](const tagLogObj&) { ++asserts; });
    void* service = &asserts;
    EXPECT_FALSE(Util::Core::GetService(LampEvt::iid, &service));
    EXPECT_EQ(service, &asserts);
    EXPECT_EQ(asserts, 1);
    EXPECT_FALSE(Util::Core::UnregisterExtension(LampEvt::iid, nullptr));
    EXPECT_EQ(asserts, 1);
    stop();
}
