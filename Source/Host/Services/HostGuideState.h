#pragma once

#include "Host/HostSettings.h"
#include "Platform/Com/ComClass.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"
#include "VUdod/Include/ZR/Core/IZRNewbieGuideState.h"

// Keeps the state among the stored values. While the settings allow no guides, the guide for newcomers counts
// as shown. That is not stored, so it opens once guides are allowed.
class HostGuideState final : public ComClass<IZRNewbieGuideState>
{
public:
    HostGuideState(IZRKeyValueDB* store, const HostSettings& settings) : m_store(store), m_settings(settings)
    {
    }

    uint32_t GetEnterCount() override { return Get("EnterCount"); }
    void IncreaseEnterCount() override { Set("EnterCount", Get("EnterCount") + 1); }
    bool IsGuideShown() override { return !m_settings.server.hasGuides || Get("GuideShown"); }
    void SetGuideShown() override { Set("GuideShown", 1); }

private:
    int32_t Get(std::string_view name)
    {
        const auto values = m_store->OpenDomain(u"NewbieGuide");
        return values ? values->GetInt(name) : 0;
    }
    void Set(std::string_view name, int32_t value)
    {
        if (const auto values = m_store->OpenDomain(u"NewbieGuide"))
            values->SetInt(name, value);
    }

    const ComPtr<IZRKeyValueDB> m_store;
    const HostSettings& m_settings;
};
