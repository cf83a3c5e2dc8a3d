#include "VUdod/Base/Util/Net.h"

#include "Platform/Windows/System.h"

ZRNetworkState ZRUtil::Net::GetNetworkState()
{
    using enum ZRNetworkState;
    // Of several flags, the first in this order counts.
    constexpr struct
    {
        bool isConnected;
        uint32_t flag;
        ZRNetworkState state;
    } states[] = {
        {true, INTERNET_CONNECTION_MODEM, Modem},
        {true, INTERNET_CONNECTION_LAN, Lan},
        {true, INTERNET_CONNECTION_PROXY, Proxy},
        {true, INTERNET_CONNECTION_MODEM_BUSY, ModemBusy},
        {false, INTERNET_CONNECTION_CONFIGURED, Configured},
        {false, INTERNET_CONNECTION_MODEM_BUSY, Dialling},
        {false, INTERNET_CONNECTION_OFFLINE, Offline},
    };
    const InternetState internet = InternetGetConnectedState();
    for (const auto& [isConnected, flag, state] : states)
        if (isConnected == internet.isConnected && (internet.flags & flag))
            return state;
    return internet.isConnected ? Unknown : None;
}

bool ZRUtil::Net::IsConnected()
{
    switch (GetNetworkState())
    {
    case ZRNetworkState::Modem:
    case ZRNetworkState::Lan:
    case ZRNetworkState::Proxy:
    case ZRNetworkState::Dialling:
    case ZRNetworkState::ModemBusy: return true;
    default: return false;
    }
}
