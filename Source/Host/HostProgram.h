#pragma once

#include "Host/HostClient.h"
#include "Host/HostHall.h"
#include "Host/HostSignIn.h"
#include "Host/HostWindow.h"
#include "Host/Services/HostVoices.h"
#include "Server/Demo.h"
#include "ZRMain_old/App/Include/IZRSession.h"

// The program that a person starts: one window with a room in it, and the simulated server behind.
class HostProgram
{
public:
    // `server` runs the demo. The client connects to `line`, which is the same server or passes everything on
    // to it.
    HostProgram(HostSettings settings, ClassObjectSource module, RoomServer& server, IRoomServer& line);
    ~HostProgram();

    bool HasRoom(uint32_t showNo) { return m_server.FindRoomByShowNo(showNo); }

    // Opens the room of the settings and returns when the user has closed the window, or a signal ends it.
    void Run();
    // Opens the room, lets it run for a while and saves what the window shows. Gives what went wrong, or "".
    std::string SavePicture(const std::string& path);

    void Open(uint32_t showNo);
    // Leaves the room, and shows the text in its place.
    void Leave(std::u16string_view why);

private:
    class Shell;

    // Whether the user is in this room. The server alone cannot tell: on a slow line, it may still have the
    // user in the room before.
    bool IsOpen(const Server::Room& room) const;
    void StartServer();
    void ShowStatus(std::u16string_view text);
    void SayNoOpener(std::u16string_view link);
    void End();

    RoomServer& m_server;
    std::optional<Server::Demo> m_demo;
    HostClient m_client;
    std::unique_ptr<HostVoices> m_voices;
    const ComPtr<HostWindow> m_window = Make<HostWindow>();
    const ComPtr<IZRSession> m_session;
    HostHall m_hall;
    HostSignIn m_signIn;
    QVListener m_listener;
    uint32_t m_showNo = 0;
    // Why there is no room in the window; empty while there is one.
    std::u16string m_status;
};
