#include "Server/WebServer.h"

#include "Server/Portrait.h"

#include <QBuffer>
#include <QTcpServer>
#include <QTcpSocket>

namespace
{
constexpr qsizetype maxHeadSize = 16 << 10;
constexpr qsizetype maxBodySize = 16 << 20;
constexpr size_t maxUploads = 1000;
constexpr int maxPictureSize = 640; // also the size that uploads are kept in

// What lies between two marks; empty without them.
QByteArray Between(const QByteArray& text, const QByteArray& before, const QByteArray& after)
{
    const qsizetype start = text.indexOf(before);
    const qsizetype end = start < 0 ? -1 : text.indexOf(after, start + before.size());
    return end < 0 ? QByteArray() : text.mid(start + before.size(), end - start - before.size());
}

QByteArray FormField(const QByteArray& form, const QByteArray& name)
{
    const QByteArray boundary = "\r\n" + form.left(form.indexOf("\r\n"));
    const QByteArray part = Between(form, "; name=\"" + name + '"', boundary);
    const qsizetype headEnd = part.indexOf("\r\n\r\n");
    return headEnd < 0 ? QByteArray() : part.mid(headEnd + 4);
}

struct Gallery
{
    std::string_view path; // before the picture's key and size
    QImage (*draw)(std::string_view key, int size);
};
constexpr Gallery galleries[] = {{"/head/", Server::DrawPortrait},
                                 {"/picture/", Server::DrawPhoto},
                                 {"/mv_badge/0/mvbadge", Server::DrawBadge}};
} // namespace

struct Server::WebServer::State
{
    struct Reply
    {
        int status = 404;
        const char* type = "text/plain";
        QByteArray body = {};
    };

    explicit State(RoomServer& server) : server(server) {}

    void Accept();
    Reply Answer(const QByteArray& head, const QByteArray& body);
    Reply Upload(const QByteArray& form);

    RoomServer& server;
    std::map<std::string, QImage> uploads;
    QTcpServer listener;
};

Server::WebServer::WebServer(RoomServer& server, uint16_t port) : m_state(new State(server))
{
    QObject::connect(&m_state->listener, &QTcpServer::newConnection, &m_state->listener,
                     [this] { m_state->Accept(); });
    m_state->listener.listen(QHostAddress::LocalHost, port);
}

Server::WebServer::~WebServer() = default;

uint16_t Server::WebServer::Port() const { return m_state->listener.serverPort(); }

void Server::WebServer::State::Accept()
{
    while (QTcpSocket* client = listener.nextPendingConnection())
    {
        QObject::connect(client, &QTcpSocket::disconnected, client, &QObject::deleteLater);
        const auto read = [this, client, received = QByteArray()]() mutable
        {
            received += client->readAll();
            const qsizetype headSize = received.indexOf("\r\n\r\n") + 4;
            if (headSize < 4 ? received.size() > maxHeadSize : headSize > maxHeadSize)
                return client->abort();
            if (headSize < 4)
                return;
            const QByteArray head = received.left(headSize);
            const qsizetype bodySize =
                Between(head.toLower(), "\r\ncontent-length:", "\r\n").trimmed().toLongLong();
            if (bodySize < 0 || bodySize > maxBodySize)
                return client->abort();
            if (received.size() < headSize + bodySize)
                return;
            const Reply reply = Answer(head, received.mid(headSize, bodySize));
            client->write("HTTP/1.1 " + QByteArray::number(reply.status) + " -\r\nConnection: close\r\n" +
                          "Content-Type: " + reply.type + "\r\nContent-Length: " +
                          QByteArray::number(reply.body.size()) + "\r\n\r\n" + reply.body);
            client->disconnectFromHost();
        };
        QObject::connect(client, &QTcpSocket::readyRead, client, read);
    }
}

Server::WebServer::State::Reply Server::WebServer::State::Answer(const QByteArray& head,
                                                                 const QByteArray& body)
{
    const std::string path = Between(head, " ", " ").toStdString();
    if (head.startsWith("POST ") && path == "/upload/picture")
        return Upload(body);
    for (const Gallery& gallery : galleries)
    {
        const size_t sizeStart = path.rfind('/');
        if (!head.startsWith("GET ") || !path.starts_with(gallery.path) || sizeStart < gallery.path.size())
            continue;
        const std::string key = path.substr(gallery.path.size(), sizeStart - gallery.path.size());
        const int size = std::clamp(atoi(path.c_str() + sizeStart + 1), 1, maxPictureSize);
        const auto upload = uploads.find(key);
        const QImage picture =
            upload == uploads.end()
                ? gallery.draw(key, size)
                : upload->second.scaled(size, size, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
        Reply reply{200, "image/png"};
        QBuffer file(&reply.body);
        picture.save(&file, "PNG");
        return reply;
    }
    return {};
}

Server::WebServer::State::Reply Server::WebServer::State::Upload(const QByteArray& form)
{
    const QImage picture = QImage::fromData(FormField(form, "image"));
    if (picture.isNull() || uploads.size() >= maxUploads)
        return {200, "application/json", R"({"errCode": 1, "srvCode": 0})"};
    const std::string key = "upload" + std::to_string(uploads.size() + 1);
    uploads[key] =
        picture.scaled(maxPictureSize, maxPictureSize, Qt::KeepAspectRatio, Qt::SmoothTransformation);

    // Photos enter the album by themselves, head pictures with the next edit of the profile.
    constexpr const char* photo = "2";
    if (User* user = server.FindUser(FormField(form, "uid").toULongLong());
        user && FormField(form, "type") == photo)
        user->AddPhoto(key);
    return {200, "application/json",
            QByteArray::fromStdString(R"({"errCode": 0, "srvCode": 0, "data": {"fileId": ")" + key + "\"}}")};
}
