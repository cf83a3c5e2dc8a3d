#pragma once

#include "Host/HostSettings.h"
#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod/Include/ZR/Core/IZRKeyMgr.h"

// Gives the session key from the settings; without one the answer is an error.
class HostKeys final : public ComClass<IZRKeyMgr, IEventSrcImpl<IZRKeyMgrEvt>>
{
public:
    explicit HostKeys(const HostSettings& settings) : m_settings(settings) {}

    void RequestSKey() override { m_tasks.Post(0, &HostKeys::Answer); }

private:
    void Answer();

    const HostSettings& m_settings;
    AsyncTask::ScopedRunnableMethodFactory<HostKeys> m_tasks{this};
};
