#include "Host/Services/HostReports.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/Text.h"

namespace
{
template <class... Values>
void Record(std::u16string_view format, const Values&... values)
{
    Util::Log::Write(Util::Log::Information, u"HostReports", format, values...);
}
} // namespace

// The values are personal and stay out of the log.
void HostReports::ReportStart(IKZData*) { Record(u"start"); }

void HostReports::ReportRecord(std::u16string_view name, IKZData* record)
{
    std::u16string values;
    for (const auto& [key, value] : *record)
        values += Format(u" %s=%s", key, value.ToText());
    Record(u"%s%s", name, values);
}

void HostReports::ReportNumbers(std::u16string_view name, const std::array<uint32_t, 4>& numbers)
{
    Record(u"%s %u %u %u %u", name, numbers[0], numbers[1], numbers[2], numbers[3]);
}

void HostReports::ReportAction(std::u16string_view action, uint64_t number, int32_t value1, int32_t value2,
                               std::u16string_view module, std::u16string_view extra)
{
    Record(u"%s %s %llu %d %d %s", action, module, number, value1, value2, extra);
}
