#include "VUdod/Base/Util/Report.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Include/ZR/Core/IZRDataReport.h"

void ZRUtil::Report::ReportAction(std::u16string_view action, uint64_t number, int32_t value1, int32_t value2,
                                  std::u16string_view module, std::u16string_view extra)
{
    if (const auto report = Util::Core::GetService<IZRDataReport>())
        report->ReportAction(action, number, value1, value2, module, extra);
}

void ZRUtil::Report::ReportInRoom(std::u16string_view action, std::u16string_view module, IZRRoom* room,
                                  ZRUserRole targetRole)
{
    ReportAction(action, room ? room->GetId() : 0, int32_t(Kernel::GetSelfRoomRole(room)),
                 int32_t(targetRole), module);
}
