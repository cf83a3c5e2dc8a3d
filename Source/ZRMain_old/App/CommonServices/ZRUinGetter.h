#pragma once

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Timer.h"
#include "VUdod/Base/Util/Requests.h"
#include "ZRMain_old/App/Include/IZRUinGetter.h"

#include <deque>
#include <map>

class ZRUinGetter_old : public ComClass<IZRUinGetter, IKZComponent>
{
public:
    static constexpr GUID clsid = "{7DFCA13D-B6DC-4284-878B-C39B9A23ABF8}"_guid;

    uint32_t GetUin(uint64_t uid, IKZZRUinGetterSink* sink) override;
    void CancelGetUin(IKZZRUinGetterSink* sink) override;
    bool IsWaiting(uint64_t uid, IKZZRUinGetterSink* sink) override;
    HRESULT Uninit() override;

private:
    struct Lookup
    {
        uint64_t uid;
        std::vector<ComPtr<IKZZRUinGetterSink>> sinks;
    };
    using Lookups = std::deque<Lookup>;

    Lookups::iterator Find(uint64_t uid);
    void Request();
    void OnReply(uint64_t uid, uint32_t code, uint32_t uin);
    void OnTimeOut();
    // The next lookup follows when the one under way is removed.
    void Remove(Lookups::iterator lookup);

    // The first one is under way.
    Lookups m_lookups;
    std::map<uint64_t, uint32_t> m_uins;
    ZRRequests m_requests;
    CKZTimerCallbackPtr m_timeOut{[this](uint32_t) { OnTimeOut(); }};
};
