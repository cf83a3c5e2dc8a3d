#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod/Include/ZR/Core/IZRSubscribe.h"

#include <map>

// Keeps whom the signed-in user follows for as long as the host runs.
class HostFollows final : public ComClass<IZRSubscribe, IEventSrcImpl<IZRSubscribeEvt>>
{
public:
    void Subscribe(uint64_t uid) override { m_tasks.Post(0, &HostFollows::Change, uid, true); }
    void CancelSubscribe(uint64_t uid) override { m_tasks.Post(0, &HostFollows::Change, uid, false); }
    void RequestSubscribeList() override;
    void RequestSubscriberCount(uint64_t uid) override;
    uint64_t GetSubscriberCount(uint64_t uid) override { return Find(uid).count; }
    bool IsSubscribed(uint64_t uid) override { return Find(uid).isFollowed; }

    // How many follow the user besides the signed-in one.
    void SetCount(uint64_t uid, uint64_t count) { m_users[uid].count = count + Find(uid).isFollowed; }
    // The result of the next requests. With anything but 0, they change nothing.
    uint32_t result = 0;

private:
    struct User
    {
        bool isFollowed = false;
        uint64_t count = 0;
    };

    User Find(uint64_t uid) const
    {
        const auto found = m_users.find(uid);
        return found == m_users.end() ? User() : found->second;
    }
    void Change(uint64_t uid, bool follow);
    void Answer(IZRSubscribeEvt::Result IZRSubscribeEvt::*event, uint64_t uid);

    std::map<uint64_t, User> m_users;
    AsyncTask::ScopedRunnableMethodFactory<HostFollows> m_tasks{this};
};
