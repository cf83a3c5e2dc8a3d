#include "ZRMain_old/App/CommonServices/ZRUinGetter.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <algorithm>

uint32_t ZRUinGetter_old::GetUin(uint64_t uid, IKZZRUinGetterSink* sink)
{
    if (const auto known = m_uins.find(uid); known != m_uins.end())
        return known->second;
    const auto found = Find(uid);
    if (found == m_lookups.end())
    {
        m_lookups.push_back({uid, {sink}});
        if (m_lookups.size() == 1)
            Request();
    }
    else if (!IsWaiting(uid, sink))
        found->sinks.push_back(sink);
    return 0;
}

void ZRUinGetter_old::CancelGetUin(IKZZRUinGetterSink* sink)
{
    for (Lookup& lookup : m_lookups)
        std::erase_if(lookup.sinks, [=](const auto& held) { return held.Get() == sink; });
}

bool ZRUinGetter_old::IsWaiting(uint64_t uid, IKZZRUinGetterSink* sink)
{
    const auto lookup = Find(uid);
    return lookup != m_lookups.end() &&
           std::ranges::find(lookup->sinks, sink, &ComPtr<IKZZRUinGetterSink>::Get) != lookup->sinks.end();
}

HRESULT ZRUinGetter_old::Uninit()
{
    m_lookups.clear();
    m_uins.clear();
    m_timeOut.Erase();
    return S_OK;
}

ZRUinGetter_old::Lookups::iterator ZRUinGetter_old::Find(uint64_t uid)
{
    return std::ranges::find(m_lookups, uid, &Lookup::uid);
}

void ZRUinGetter_old::Request()
{
    constexpr uint64_t timeOut = 3000;
    m_timeOut.SetTimeout(timeOut);
    const uint64_t uid = m_lookups.front().uid;
    mavu::love::RelaUinUid request;
    request.set_uid(uid);
    m_requests.Send(Command::GetUin, request,
                    [this, uid](const ZRReply& reply, const mavu::love::GetUinSkeyResp& account)
                    { OnReply(uid, reply.code, uint32_t(account.uin())); });
}

// A failed lookup stays until its time-out. Otherwise requests that fail at once would follow each other
// without a pause.
void ZRUinGetter_old::OnReply(uint64_t uid, uint32_t code, uint32_t uin)
{
    if (code == ErrorCode::SignInExpired)
        if (const auto core = ZRUtil::Core::GetCore())
            core->OnKeyError10015();
    if (code || !uin)
        return Util::Log::Write(Util::Log::Failure, u"ZRUinGetter", u"Get Uin error code = %d, from uid=%llu",
                                code, uid);
    const ComPtr<IZRUinGetter> held = this;
    m_uins[uid] = uin;
    const auto lookup = Find(uid);
    if (lookup == m_lookups.end())
        return;
    const auto sinks = lookup->sinks;
    Remove(lookup);
    for (const auto& sink : sinks)
        Call(sink.Get(), &IKZZRUinGetterSink::OnUinReadyNotify, uid, uin);
}

void ZRUinGetter_old::OnTimeOut()
{
    Util::Log::Write(Util::Log::Information, u"ZRUinGetter", u"任务执行超时, uid=%llu",
                     m_lookups.front().uid);
    Remove(m_lookups.begin());
}

void ZRUinGetter_old::Remove(Lookups::iterator lookup)
{
    const bool wasUnderWay = lookup == m_lookups.begin();
    m_lookups.erase(lookup);
    if (!wasUnderWay)
        return;
    m_timeOut.Erase();
    if (!m_lookups.empty())
        Request();
}
