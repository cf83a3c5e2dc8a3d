#pragma once

#include "Platform/Com/ComClass.h"
#include "Platform/Core/Timer.h"
#include "Server/Connection.h"
#include "VUdod/Include/ZR/Core/IZRCSChannel.h"

#include <vector>

// The client's end of the connection to the room server. Each request is answered once, with a reply or a
// time-out, and pushes go to the extensions: all from the loop, in the order in which the server sent them.
class HostChannel final : public ComClass<IZRCSChannel>, private IServerClient
{
public:
    HostChannel(IRoomServer& server, uint64_t uid, uint32_t timeOut);

    // Connects when there is no connection; fails when the server refuses it.
    HRESULT Send(IKZBuffer* request, uint32_t command, uint32_t flags, IZRNetSendSink* sink) override;

    // All open requests time out. The next request connects anew.
    void Close();

private:
    struct Request
    {
        uint32_t number;
        ComPtr<IKZBuffer> body;
        uint32_t command;
        ComPtr<IZRNetSendSink> sink;
        uint64_t due;
    };

    void OnAnswer(uint32_t request, uint32_t code, std::u16string_view text, IKZBuffer* body) override;
    void OnPush(uint32_t push, IKZBuffer* body) override;
    void OnClose() override;

    static void TimeOut(const Request& request);
    void TimeOutAll();
    void WatchTimeOuts();
    void TimeOutDue();

    IRoomServer& m_server;
    const uint64_t m_uid;
    const uint32_t m_timeOut;
    std::unique_ptr<ServerConnection> m_connection;
    // Open requests by number, and so in order of their time-outs.
    std::vector<Request> m_open;
    uint32_t m_lastNumber = 0;
    bool m_watching = false;
    CKZTimerCallbackPtr m_timer;
};
