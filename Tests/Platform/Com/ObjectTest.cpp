#include "Platform/Com/Event.h"

#include <gtest/gtest.h>

namespace
{
struct IShape : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{11111111-0000-0000-0000-000000000001}"_guid;
    virtual int Corners() = 0;
};
struct ISquare : IShape
{
    using Base = IShape;
    static constexpr GUID iid = "{11111111-0000-0000-0000-000000000002}"_guid;
};
struct IColour : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{11111111-0000-0000-0000-000000000003}"_guid;
    virtual int Red() { return 7; }
};

class Square : public ComClass<ISquare, IColour>
{
public:
    explicit Square(int* alive = nullptr) : m_alive(alive) {}
    ~Square() override
    {
        // Like the sinks and timers that a destructor releases, this touches the reference count once more.
        const ComPtr<ISquare> again = this;
        if (m_alive)
            --*m_alive;
    }
    int Corners() override { return 4; }

private:
    int* m_alive;
};

struct ILabel : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{11111111-0000-0000-0000-000000000004}"_guid;
};
class LabelledSquare final : public ComSubclass<Square, ILabel>
{
};

struct LightEvt final : EventSet<LightEvt>
{
    static constexpr GUID iid = "{11111111-0000-0000-0000-000000000005}"_guid;
    Event<int> OnChange;
    Event<int> OnBreak;
};
} // namespace

TEST(Objects, AnswerTheirInterfacesAndThoseBelow)
{
    const ComPtr<Square> square = Make<LabelledSquare>();
    IUnknown* const identity = Query<IUnknown>(static_cast<ISquare*>(square.Get()));

    EXPECT_EQ(Query<IShape>(identity)->Corners(), 4);
    EXPECT_EQ(Query<IColour>(identity)->Red(), 7);
    EXPECT_EQ(Query<IUnknown>(Query<IColour>(identity)).Get(), identity);
    EXPECT_EQ(Query<IUnknown>(Query<ILabel>(identity)).Get(), identity);
    EXPECT_FALSE(Query<Sink>(identity));
}

TEST(Objects, DieOnceThoughTheirDestructorTakesReferences)
{
    int alive = 1;
    auto square = Make<Square>(&alive);
    const ComPtr<ISquare> other = square.Get();
    square = nullptr;
    EXPECT_EQ(alive, 1);
    const_cast<ComPtr<ISquare>&>(other) = nullptr;
    EXPECT_EQ(alive, 0);
}

TEST(Guid, ReadsItsOwnTextAndNothingElse)
{
    constexpr GUID id = "{1510771D-1157-43BD-8C8F-1B6543396B03}"_guid;
    EXPECT_EQ(ToText(id), "{1510771D-1157-43BD-8C8F-1B6543396B03}");
    EXPECT_EQ(GUID::FromText("{1510771d-1157-43bd-8c8f-1b6543396b03}"), id);
    for (const char* broken :
         {"", "{}", "1510771D-1157-43BD-8C8F-1B6543396B03", "{1510771D-1157-43BD-8C8F-1B6543396B0G}",
          "{1510771D11157-43BD-8C8F-1B6543396B03}"})
        EXPECT_FALSE(GUID::FromText(broken)) << broken;
}

TEST(Sinks, RefuseTheirCallsOnceTheOwnerHasGone)
{
    SinkList<LightEvt> list;
    int seen = 0;
    {
        SinkPtr<LightEvt> owner;
        owner->OnChange = [&](int value) { seen = value; };
        list.Add(owner);
        list.Add(owner);
        list.Fire(&LightEvt::OnChange, 3);
        EXPECT_EQ(seen, 3);
        EXPECT_EQ(Call(owner.Get(), &LightEvt::OnBreak, 1), E_NOTIMPL);
    }
    list.Fire(&LightEvt::OnChange, 4);
    EXPECT_EQ(seen, 3);
}

TEST(Sinks, MayLeaveAndComeWhileTheyAreCalled)
{
    SinkList<LightEvt> list;
    std::string calls;
    SinkPtr<LightEvt> late;
    late->OnChange = [&](int) { calls += "late "; };
    auto second = std::make_unique<SinkPtr<LightEvt>>();
    (*second)->OnChange = [&](int) { calls += "second "; };
    SinkPtr<LightEvt> first;
    first->OnChange = [&](int)
    {
        calls += "first ";
        list.Remove(first);
        list.Add(late);
        list.Remove(*second);
        second.reset();
    };
    list.Add(first);
    list.Add(*second);
    list.Fire(&LightEvt::OnChange, 1);
    list.Fire(&LightEvt::OnChange, 2);
    EXPECT_EQ(calls, "first late ");
}
