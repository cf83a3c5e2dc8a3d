#include "ZRMain_old/App/ZRBootData.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/Core.h"

// Times are ticks of the system. After a restart of the system the stored time lies ahead, which counts as a
// day or more.
void ZRBootData::Update(const IKZData& startValues)
{
    constexpr uint32_t day = 24 * 60 * 60 * 1000;

    std::map<std::string, std::u16string> values;
    for (const auto& [key, value] : startValues)
        values[key] = value.ToText();
    if (std::exchange(m_lastValues, values) == values)
        return;

    const auto domain = ZRUtil::Core::OpenStore(u"BootData");
    if (domain)
    {
        cycle = domain->GetInt("cycle");
        dayCycle = domain->GetInt("dayCycle");
        lastBootTime = domain->GetInt("lastBootTime");
    }

    channelId = startValues.GetNumber<uint32_t>("channelId");
    ++cycle;
    const uint32_t now = Clock::GetTickCount();
    if (now - lastBootTime >= day)
    {
        ++dayCycle;
        lastBootTime = now;
    }

    if (domain)
    {
        domain->SetInt("cycle", int32_t(cycle));
        domain->SetInt("dayCycle", int32_t(dayCycle));
        domain->SetInt("lastBootTime", int32_t(lastBootTime));
    }
}
