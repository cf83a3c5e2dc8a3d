#include "Host/Services/HostFollows.h"

void HostFollows::RequestSubscribeList()
{
    m_tasks.Post(0, &HostFollows::Answer, &IZRSubscribeEvt::OnRequestSubscribeListCallback, uint64_t(0));
}

void HostFollows::RequestSubscriberCount(uint64_t uid)
{
    m_tasks.Post(0, &HostFollows::Answer, &IZRSubscribeEvt::OnRequestSubscriberCountCallback, uid);
}

void HostFollows::Change(uint64_t uid, bool follow)
{
    User& user = m_users[uid];
    if (result == 0 && user.isFollowed != follow)
    {
        user.isFollowed = follow;
        user.count += follow ? 1 : -1;
    }
    Answer(follow ? &IZRSubscribeEvt::OnSubscribeCallback : &IZRSubscribeEvt::OnCancelSubscribeCallback, uid);
    Answer(&IZRSubscribeEvt::OnUpdateCount, uid);
}

void HostFollows::Answer(IZRSubscribeEvt::Result IZRSubscribeEvt::*event, uint64_t uid)
{
    Fire(event, this, uid, result);
}
