#include "Tests/Fixtures/HostTest.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{
// What happens at the end of a host, in order.
std::vector<std::string> events;

struct ServiceUnderTest : IKZComponent
{
    using Base = IKZComponent;
    // The id of the user manager, so that the host makes this service.
    static constexpr GUID iid = "{9F1BE977-73DE-4054-838F-378C1F501CB6}"_guid;
};

// A service of a module: it holds the exit lock until its own request is answered, like a room that is left.
class Service final : public ComClass<ServiceUnderTest>
{
public:
    Service()
    {
        m_exit->OnExit = [this]
        {
            events.push_back("exit");
            Lock().m_nCount++;
            m_timer.SetTimeout(500);
        };
    }
    ~Service() override
    {
        events.push_back(Util::Core::GetPlatformCore() ? "released" : "released too late");
    }

    HRESULT Uninit() override
    {
        events.push_back("uninit");
        return S_OK;
    }

private:
    static XShell& Lock() { return *Util::Core::GetService<IZRCore>()->GetXShell(); }

    ExtensionPtr<IProcessExitEvt> m_exit;
    CKZTimerCallbackPtr m_timer{[](uint32_t)
                                {
                                    events.push_back("unlocked");
                                    Lock().m_nCount--;
                                }};
};

class Factory final : public ComClass<IClassFactory>
{
public:
    HRESULT CreateInstance(IUnknown*, const GUID& id, void** out) override
    {
        return Make<Service>()->QueryInterface(id, out);
    }
    HRESULT LockServer(bool) override { return S_OK; }
};

HRESULT ClassObject(const GUID& classId, const GUID& id, void** out)
{
    if (classId != "{20C2F73E-BB06-4DEF-BC6C-524715D235E1}"_guid)
        return CLASS_E_CLASSNOTAVAILABLE;
    return Make<Factory>()->QueryInterface(id, out);
}

// A task's owner, which the task alone holds.
struct Owner final : ComClass<IUnknown>
{
    ~Owner() override { events.push_back("task dropped"); }
};
} // namespace

TEST(HostClientTest, EndsInOrderAndOnlyWhenTheExitLockIsFree)
{
    events.clear();
    const OwnFolder folder;
    AsyncTask::MessageLoop loop;
    TestServer server;
    {
        HostClient host({}, ClassObject, server);
        EXPECT_TRUE(Util::Core::GetService<ServiceUnderTest>());
        EXPECT_FALSE(Util::Core::GetService<IZRMessageElement>());
        loop.PostDelayedTask([owner = Make<Owner>()] { events.push_back("task"); }, 3'600'000);
    }
    EXPECT_THAT(events, ElementsAre("exit", "unlocked", "task dropped", "uninit", "released"));
    EXPECT_FALSE(Util::Core::GetPlatformCore());
}
