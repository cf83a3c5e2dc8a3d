#include "VUdod_old/Kernel/RoomMgr/ZRWaitingList.h"

#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"
#include "VUdod_old/Protocol/host.pb.h"

using namespace mavu::love;

namespace
{
constexpr std::u16string_view logTag = u"ZRKernel|WaitingList";
}

HRESULT ZRWaitingList::Request(bool male, bool female)
{
    if ((!male || m_male.isUpdating) && (!female || m_female.isUpdating))
    {
        Util::Log::Write(Util::Log::Information, logTag, u"DoRequetWaitingList updating male=%d female=%d",
                         m_male.isUpdating, m_female.isUpdating);
        return E_FAIL;
    }
    GetWaitingListReq request;
    request.set_room_id(GetRoomId());
    request.set_need_male(male);
    request.set_need_female(female);
    const auto onReply = [=, this](const ZRReply& reply, const GetWaitingListRsp& news)
    {
        m_male.isUpdating &= !male;
        m_female.isUpdating &= !female;
        reply.Succeeded() ? m_patience.Reset() : void(m_patience.Wait());
        if (!reply.Succeeded())
            return Fire(&IZRWaitingListEvt::OnWaitingList, false);
        if (!news.has_waiting_info())
            Util::Log::Write(Util::Log::Information, logTag, u"waitinglist empty");
        ApplyWaitingInfo(news.waiting_info());
    };
    const bool isSent = m_requests.Send(Command::GetWaitingList, request, onReply);
    m_male.isUpdating |= male && isSent;
    m_female.isUpdating |= female && isSent;
    return S_OK;
}

void ZRWaitingList::OnHeartBeatInfo(const HeartbeatRsp& news)
{
    const bool male = news.male_waiting_seq() > m_male.seq;
    const bool female = news.female_waiting_seq() > m_female.seq;
    if ((male || female) && !m_patience.Left())
        Request(male, female);
}

void ZRWaitingList::ApplyWaitingInfo(const WaitingInfo& info)
{
    const bool male = Replace(m_male, info.male_seq(), info.male_users(), ZRGender::Male);
    const bool female = Replace(m_female, info.female_seq(), info.female_users(), ZRGender::Female);
    if (!std::exchange(m_isKnown, true) || male || female)
        NotifyWaitingListChanged();
}

bool ZRWaitingList::Replace(List& list, uint32_t seq, const Entries& entries, uint32_t gender)
{
    Util::Log::Write(Util::Log::Information, logTag, u"%s seq, %u->%u, count = %d",
                     gender == ZRGender::Male ? u"male" : u"female", list.seq, seq, entries.size());
    if (seq <= list.seq)
        return false;
    list.seq = seq;
    list.users.clear();
    const auto users = Util::Core::GetService<IZRUserMgr>();
    for (const WaitingUser& entry : entries)
    {
        const auto user = users ? users->GetUser(entry.uid(), true) : nullptr;
        if (!user)
            continue;
        user->SetGender(gender);
        user->SetWaitingFlag(entry.mic_flag());
        list.users.push_back(user);
    }
    return true;
}

void ZRWaitingList::NotifyWaitingListChanged() { Fire(&IZRWaitingListEvt::OnWaitingList, true); }

std::vector<ComPtr<IZRUser>> ZRWaitingList::GetUsers(ZRWaitingType type)
{
    std::vector<ComPtr<IZRUser>> users;
    if (type != ZRWaitingType::Female)
        users = m_male.users;
    if (type != ZRWaitingType::Male)
        users.insert(users.end(), m_female.users.begin(), m_female.users.end());
    return users;
}

uint32_t ZRWaitingList::GetCount(ZRWaitingType type)
{
    return uint32_t((type == ZRWaitingType::Female ? 0 : m_male.users.size()) +
                    (type == ZRWaitingType::Male ? 0 : m_female.users.size()));
}
