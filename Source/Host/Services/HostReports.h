#pragma once

#include "Platform/Com/ComClass.h"
#include "VUdod/Include/ZR/Core/IZRDataReport.h"

// Logs each usage record, under the tag "HostReports".
class HostReports final : public ComClass<IZRDataReport>
{
public:
    void ReportStart(IKZData* startValues) override;
    void ReportRecord(std::u16string_view name, IKZData* record) override;
    void ReportNumbers(std::u16string_view name, const std::array<uint32_t, 4>& numbers) override;
    void ReportAction(std::u16string_view action, uint64_t number, int32_t value1, int32_t value2,
                      std::u16string_view module, std::u16string_view extra) override;
};
