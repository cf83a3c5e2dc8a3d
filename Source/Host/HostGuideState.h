#pragma once

#include "Platform/Com/ComClass.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"
#include "VUdod/Include/ZR/Core/IZRNewbieGuideState.h"

class HostGuideState final : public ComClass<IZRNewbieGuideState>
{
public:
    explicit HostGuideState(IZRKeyValueDB* store) : m_values(store->OpenDomain(u"NewbieGuide")) {}

    uint32_t GetEnterCount() override { return Get("EnterCount"); }
    void IncreaseEnterCount() override { Set("EnterCount", Get("EnterCount") + 1); }
    bool IsGuideShown() override { return Get("GuideShown"); }
    void SetGuideShown() override { Set("GuideShown", 1); }

private:
    int32_t Get(std::string_view name) { return m_values ? m_values->GetInt(name) : 0; }
    void Set(std::string_view name, int32_t value)
    {
        if (m_values)
            m_values->SetInt(name, value);
    }

    const ComPtr<IZRKeyValueDomain> m_values;
};
