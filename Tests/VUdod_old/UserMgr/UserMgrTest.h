#pragma once

#include "Platform/Core/EventSource.h"
#include "Tests/Fixtures/HostTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"
#include "ZRMain_old/Module.h"

#include <gmock/gmock.h>

// The module's users, and a server that the test plays. The changes of one user are counted.
class UserMgrTest : public HostTest
{
protected:
    static constexpr uint64_t bob = 2002;

    UserMgrTest() : HostTest(DllGetClassObject)
    {
        users->GetPropertyList(); // as after every entry; it connects
        m_userEvents->OnUserInfoChanged = [this](IZRUser*) { ++changes; };
        m_userEvents.SetEvtSrc(user);
    }

    static mavu::love::UserInfo Record(uint64_t uid, uint32_t seq = 1)
    {
        mavu::love::UserInfo record;
        record.set_uid(uid);
        record.set_seq(seq);
        return record;
    }

    // How often the watched user has changed since the last call.
    int TakeChanges() { return std::exchange(changes, 0); }

    const ComPtr<IZRUserMgr> users = Util::Core::GetService<IZRUserMgr>();
    const ComPtr<IZRUser> user = users->GetUser(bob, true);

private:
    int changes = 0;
    EventSink<IZRUserEvt> m_userEvents;
};
