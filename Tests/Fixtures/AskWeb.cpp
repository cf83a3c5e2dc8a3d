#include "Tests/Fixtures/AskWeb.h"

#include "Server/WebServer.h"
#include "Tests/Fixtures/HttpReceiver.h"

#include <QTcpSocket>
#include <gtest/gtest.h>

std::string AskWeb(const Server::WebServer& server, const std::string& line, const std::string& cookies,
                   const std::string& body)
{
    QTcpSocket socket;
    socket.connectToHost(QHostAddress::LocalHost, server.Port());
    socket.write(QByteArray::fromStdString(line + " HTTP/1.1\r\nHost: here\r\nCookie: " + cookies +
                                           "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
                                           body));
    std::string answer;
    const auto isWhole = [&]
    {
        answer += socket.readAll().toStdString();
        const size_t headEnd = answer.find("\r\n\r\n");
        return headEnd == std::string::npos
                   ? socket.state() == QTcpSocket::UnconnectedState
                   : answer.size() >= headEnd + 4 + std::stoul(answer.substr(answer.find("Length:") + 7));
    };
    EXPECT_TRUE(TurnUntil(*Util::Misc::GetMainThreadLoop(), isWhole));
    return answer;
}
