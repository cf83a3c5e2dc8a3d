#pragma once

#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Text.h"

#include <arpa/inet.h>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

// A real HTTP server on loopback: it answers by path, and keeps what it was sent.
//
//     HttpReceiver server;
//     server.Answer("/upload", {.body = R"({"errCode":0})"});
//     KZSetString(u"URL_UploadPic", u"platform", server.Url("/upload"));
//     …
//     EXPECT_TRUE(TurnUntil(loop, [&] { return uploaded; }));
//     EXPECT_EQ(server.Requests()[0].Field("uid"), "42");
class HttpReceiver
{
public:
    struct Reply
    {
        int status = 200;
        std::string headers = {}; // "Name: value\r\n"
        std::string body = {};
        size_t bytesSent = std::string::npos; // less than the body: the connection breaks off
    };

    struct Request
    {
        std::string head; // request line and headers
        std::string body;

        std::string Header(const std::string& name) const
        {
            return Between(head, "\r\n" + name + ": ", "\r\n");
        }
        // A field of an uploaded form.
        std::string Field(const std::string& name) const
        {
            const std::string boundary = "\r\n" + body.substr(0, body.find("\r\n"));
            const std::string part = Between(body, "; name=\"" + name + '"', boundary);
            return part.substr(std::min(part.find("\r\n\r\n"), part.size() - 4) + 4);
        }
    };

    HttpReceiver()
    {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        if (bind(m_socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(m_socket, 16) != 0 ||
            getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size) != 0)
            std::abort();
        m_port = ntohs(address.sin_port);
        m_accepting = std::thread([this] { Accept(); });
    }
    ~HttpReceiver()
    {
        Hold(false);
        shutdown(m_socket, SHUT_RDWR);
        m_accepting.join();
        // A browser keeps connections on which it has nothing to ask.
        for (const int client : m_clients)
            shutdown(client, SHUT_RDWR);
        for (auto& serving : m_serving)
            serving.join();
        for (const int client : m_clients)
            close(client);
        close(m_socket);
    }
    HttpReceiver(const HttpReceiver&) = delete;
    HttpReceiver& operator=(const HttpReceiver&) = delete;

    std::u16string Url(std::string_view path) const
    {
        return u"http://127.0.0.1:" + Util::Text::FromNumber(m_port) + Util::Convert::WSFromUtf8(path);
    }

    // A path without a query also answers requests with one. A path without an answer is refused with status
    // 404.
    void Answer(const std::string& path, Reply reply)
    {
        const std::lock_guard guard(m_lock);
        m_replies[path] = std::move(reply);
    }
    // While held, the second half of every answer stays away.
    void Hold(bool held)
    {
        const std::lock_guard guard(m_lock);
        m_held = held;
        m_released.notify_all();
    }
    // From now on, a client that connects gets these bytes at once, before it has asked for anything, and
    // then the connection ends.
    void Blurt(std::string bytes)
    {
        const std::lock_guard guard(m_lock);
        m_blurted = std::move(bytes);
    }
    std::vector<Request> Requests() const
    {
        const std::lock_guard guard(m_lock);
        return m_requests;
    }

private:
    static std::string Between(const std::string& text, const std::string& before, const std::string& after)
    {
        const size_t found = text.find(before);
        if (found == std::string::npos)
            return {};
        const size_t start = found + before.size();
        return text.substr(start, text.find(after, start) - start);
    }

    void Accept()
    {
        for (int client; (client = accept(m_socket, nullptr, nullptr)) >= 0;)
        {
            m_clients.push_back(client);
            if (const std::lock_guard guard(m_lock); !m_blurted.empty())
            {
                send(client, m_blurted.data(), m_blurted.size(), MSG_NOSIGNAL | MSG_MORE);
                shutdown(client, SHUT_WR);
                continue;
            }
            m_serving.emplace_back(
                [this, client]
                {
                    Serve(client);
                    shutdown(client, SHUT_RDWR);
                });
        }
    }

    void Serve(int client)
    {
        const auto request = Receive(client);
        if (!request)
            return;
        const Reply reply = FindReply(*request);
        std::string answer =
            "HTTP/1.1 " + std::to_string(reply.status) + " -\r\nConnection: close\r\n" + reply.headers;
        if (reply.headers.find("Transfer-Encoding") == std::string::npos)
            answer += "Content-Length: " + std::to_string(reply.body.size()) + "\r\n";
        const std::string body = reply.body.substr(0, reply.bytesSent);
        answer += "\r\n" + body;
        const size_t early = answer.size() - (body.size() + 1) / 2;
        Send(client, std::string_view(answer).substr(0, early));
        std::unique_lock held(m_lock);
        m_released.wait(held, [this] { return !m_held; });
        held.unlock();
        Send(client, std::string_view(answer).substr(early));
    }

    static std::optional<Request> Receive(int client)
    {
        std::string received;
        size_t headSize = std::string::npos;
        size_t size = std::string::npos;
        while (received.size() < size)
        {
            char bytes[65536];
            const ssize_t count = recv(client, bytes, sizeof bytes, 0);
            if (count <= 0)
                return std::nullopt;
            received.append(bytes, size_t(count));
            if (size != std::string::npos || (headSize = received.find("\r\n\r\n")) == std::string::npos)
                continue;
            headSize += 4;
            size =
                headSize + strtoull(Between(received, "\r\nContent-Length: ", "\r\n").c_str(), nullptr, 10);
        }
        return Request{.head = received.substr(0, headSize), .body = received.substr(headSize)};
    }

    static void Send(int client, std::string_view bytes)
    {
        while (!bytes.empty())
        {
            const ssize_t count = send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (count <= 0)
                return;
            bytes.remove_prefix(size_t(count));
        }
    }

    Reply FindReply(const Request& request)
    {
        const std::lock_guard guard(m_lock);
        m_requests.push_back(request);
        const std::string address = Between(request.head, " ", " ");
        const auto exact = m_replies.find(address);
        const auto found =
            exact == m_replies.end() ? m_replies.find(address.substr(0, address.find('?'))) : exact;
        return found == m_replies.end() ? Reply{.status = 404} : found->second;
    }

    const int m_socket = socket(AF_INET, SOCK_STREAM, 0);
    uint16_t m_port = 0;
    mutable std::mutex m_lock;
    std::condition_variable m_released;
    bool m_held = false;
    std::string m_blurted;
    std::map<std::string, Reply> m_replies;
    std::vector<Request> m_requests;
    std::vector<int> m_clients;
    std::vector<std::thread> m_serving;
    std::thread m_accepting;
};

// Turns the loop until the condition holds; false when that takes half a minute. For what comes from outside
// the process: a test of timers and tasks advances the clock.
template <class Condition>
bool TurnUntil(AsyncTask::MessageLoop& loop, Condition condition)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!condition() && std::chrono::steady_clock::now() < end)
        loop.RunPending();
    return condition();
}
