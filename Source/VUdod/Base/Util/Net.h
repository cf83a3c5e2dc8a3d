#pragma once

#include <cstdint>

// How the machine is connected to the internet, as the system tells it.
enum class ZRNetworkState : uint32_t
{
    Unknown = 0, // connected in no way that the system names
    Modem = 1,
    Lan = 2,
    Proxy = 4,
    Dialling = 8, // the modem is busy, and there is no connection yet
    ModemBusy = 16,
    Offline = 32,
    Configured = 64, // there could be a connection
    None = 65
};

namespace ZRUtil::Net
{
ZRNetworkState GetNetworkState();
// A modem that is dialling counts as connected, a connection of an unknown kind does not.
bool IsConnected();
} // namespace ZRUtil::Net
