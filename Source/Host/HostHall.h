#pragma once

#include "Host/HostWindow.h"
#include "Platform/Core/Timer.h"

#include <map>

class RoomServer;
namespace Server
{
class Room;
}

// The page behind the window's tab "TB_Hall": a card for each room of the server. The page is built when it
// is first shown, and kept up to date while it is visible.
class HostHall
{
public:
    using IsOpen = std::function<bool(const Server::Room& room)>;

    // `isOpen` tells which room the window has; `enter` gets the number of another that the user has chosen.
    HostHall(HostWindow& window, RoomServer& server, IsOpen isOpen,
             std::function<void(uint32_t showNo)> enter);

private:
    void OnShownOrHidden();
    void ShowRooms();
    ComPtr<IQVElement> GetCard(uint32_t roomId);
    void Choose(uint32_t roomId);

    HostWindow& m_window;
    RoomServer& m_server;
    const IsOpen m_isOpen;
    const std::function<void(uint32_t showNo)> m_enter;
    const ComPtr<IQVElement> m_frame;
    std::map<uint32_t, ComPtr<IQVElement>> m_cards; // by room id
    QVListener m_listener;
    CKZTimerCallbackPtr m_refresh{[this](uint32_t) { ShowRooms(); }};
};
