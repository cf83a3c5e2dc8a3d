#pragma once

#include "VUdod/Include/ZR/Core/IZRShellService.h"

// The way to the host's shell, asked anew at every call.
namespace Util::Shell
{
ComPtr<IZRShell> GetShell();
void PostQuitEvent(bool flag);
} // namespace Util::Shell

namespace ZRUtil::Shell
{
// Whether the operating system opens links to rooms. True if there is no shell.
bool IsLinkModeShellExecute();
// −1 stands for an id that is not known.
void OpenRoom(uint32_t roomId, int32_t channelId, int32_t fromId);
} // namespace ZRUtil::Shell
