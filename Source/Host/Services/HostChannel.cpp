#include "Host/Services/HostChannel.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/PlatformCore.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"

#include <algorithm>

namespace
{
void Post(AsyncTask::Task task)
{
    if (auto* loop = Util::Misc::GetMainThreadLoop())
        loop->PostTask(std::move(task));
}
} // namespace

HostChannel::HostChannel(IRoomServer& server, uint64_t uid, uint32_t timeOut)
    : m_server(server),
      m_uid(uid),
      m_timeOut(timeOut),
      m_timer([this](uint32_t) { TimeOutDue(); })
{
}

HRESULT HostChannel::Send(IKZBuffer* request, uint32_t command, uint32_t, IZRNetSendSink* sink)
{
    if (!request || !sink)
        return E_POINTER;
    if (!m_connection)
        m_connection = m_server.Connect(m_uid, *this);
    if (!m_connection)
        return E_FAIL;
    const uint32_t number = ++m_lastNumber;
    m_open.push_back({number, request, command, sink, Clock::Now64() + m_timeOut});
    WatchTimeOuts();
    m_connection->Request(number, command, request);
    return S_OK;
}

void HostChannel::OnAnswer(uint32_t number, uint32_t code, std::u16string_view text, IKZBuffer* body)
{
    const auto found = std::ranges::find(m_open, number, &Request::number);
    if (found == m_open.end())
        return;
    Post(
        [request = std::move(*found), code, text = std::u16string(text), body = ComPtr(body)] {
            Call(request.sink.Get(), &IZRNetSendSink::OnRecvReply, body, request.body, request.command, code,
                 text);
        });
    m_open.erase(found);
}

void HostChannel::OnPush(uint32_t push, IKZBuffer* body)
{
    Post([push, body = ComPtr(body)] { Util::Core::FireExtensions(&IZRSvrPush::OnSvrPush, body, push); });
}

void HostChannel::OnClose()
{
    // The server is still inside the call that closes the connection, so the connection is destroyed later.
    Post([closed = std::shared_ptr(std::move(m_connection))] {});
    TimeOutAll();
}

void HostChannel::Close()
{
    m_connection.reset();
    TimeOutAll();
}

void HostChannel::TimeOutAll()
{
    Post(
        [open = std::exchange(m_open, {})]
        {
            for (const Request& request : open)
                TimeOut(request);
        });
}

void HostChannel::TimeOut(const Request& request)
{
    Call(request.sink.Get(), &IZRNetSendSink::OnTimeOut, request.body, request.command);
}

void HostChannel::WatchTimeOuts()
{
    if (m_watching || m_open.empty())
        return;
    m_watching = true;
    const uint64_t now = Clock::Now64();
    const uint64_t due = m_open.front().due;
    m_timer.SetTimeout(due > now ? due - now : 0);
}

void HostChannel::TimeOutDue()
{
    m_watching = false;
    const ComPtr<HostChannel> held = this;
    while (!m_open.empty() && m_open.front().due <= Clock::Now64())
    {
        const Request late = std::move(m_open.front());
        m_open.erase(m_open.begin());
        TimeOut(late);
    }
    WatchTimeOuts();
}
