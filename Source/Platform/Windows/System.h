#pragma once

#include "Platform/Com/Types.h"
#include "Platform/Core/Geometry.h"

// How the machine is connected to the network: over a LAN, unless a test says otherwise.
enum : uint32_t
{
    INTERNET_CONNECTION_MODEM = 1,
    INTERNET_CONNECTION_LAN = 2,
    INTERNET_CONNECTION_PROXY = 4,
    INTERNET_CONNECTION_MODEM_BUSY = 8,
    INTERNET_CONNECTION_OFFLINE = 32,
    INTERNET_CONNECTION_CONFIGURED = 64
};
struct InternetState
{
    bool isConnected = true;
    uint32_t flags = INTERNET_CONNECTION_LAN;
};
InternetState InternetGetConnectedState();
void SetInternetState(const InternetState& state);

// The version of the host program, as four numbers with dots. A host says it when it starts.
std::u16string GetHostVersion();
void SetHostVersion(std::u16string_view version);

// Of the first screen, in pixels.
SIZE GetScreenSize();

// Where the pointer is, in pixels of the screen …
POINT GetCursorPos();
// … or where a test, which has no pointer, says that it is.
void PretendCursorPos(POINT screen);

// The longest time between the two presses of a double click, in milliseconds.
uint32_t GetDoubleClickTime();
// The time that a hand takes to press what its owner has seen, in milliseconds. Whatever has changed
// meanwhile was not seen.
constexpr uint64_t reactionTime = 300;
