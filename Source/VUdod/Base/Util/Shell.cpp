#include "VUdod/Base/Util/Shell.h"

#include "Platform/Core/PlatformCore.h"

namespace Util::Shell
{
ComPtr<IZRShell> GetShell() { return Query<IZRShell>(Core::GetService<IZRShellService>()); }

void PostQuitEvent(bool flag)
{
    const auto shell = GetShell();
    if (!shell)
        return;
    Log::Write(Log::Failure, u"ZRExitLogFilter", u"Util::Shell::PostQuitEvent( %s )",
               flag ? "true" : "false");
    shell->PostQuitEvent(flag);
}
} // namespace Util::Shell

namespace ZRUtil::Shell
{
bool IsLinkModeShellExecute()
{
    constexpr int32_t shellExecute = 1;
    const auto shell = Util::Core::GetService<IZRShellService>();
    return !shell || shell->GetLinkMode() == shellExecute;
}

void OpenRoom(uint32_t roomId, int32_t channelId, int32_t fromId)
{
    if (const auto shell = Util::Core::GetService<IZRShellService>())
        shell->OpenRoom(roomId, channelId, fromId);
}
} // namespace ZRUtil::Shell
