#include "Server/WebServer.h"

#include "Platform/Core/Xml.h"
#include "Server/RoomServer.h"

#include <QHttpServer>
#include <QTcpServer>
#include <QTcpSocket>

using namespace Server;

namespace
{
class Listener final : public QTcpServer
{
public:
    explicit Listener(std::function<void()> beforeFirstClient)
        : m_beforeFirstClient(std::move(beforeFirstClient))
    {
    }

private:
    void incomingConnection(qintptr descriptor) override
    {
        if (const auto prepare = std::exchange(m_beforeFirstClient, nullptr))
            prepare();

        // The HTTP server itself would keep a request of any size in memory.
        constexpr qint64 largestRequest = 16 << 20;
        auto* const socket = new QTcpSocket(this);
        socket->setSocketDescriptor(descriptor);
        const auto unanswered = std::make_shared<qint64>();
        connect(socket, &QTcpSocket::bytesWritten, socket, [=] { *unanswered = 0; });
        connect(socket, &QTcpSocket::readyRead, socket,
                [=]
                {
                    if ((*unanswered += socket->bytesAvailable()) > largestRequest)
                        socket->abort();
                });
        addPendingConnection(socket);
    }

    std::function<void()> m_beforeFirstClient;
};

// "a=1&b=2"
void ReadPairs(const QByteArray& text, char separator, Web::Values& values)
{
    for (const QByteArray& pair : text.split(separator))
        if (const qsizetype sign = pair.indexOf('='); sign >= 0)
            values.emplace(pair.left(sign).trimmed().toStdString(), pair.mid(sign + 1).toStdString());
}

void ReadQuery(QByteArray query, Web::Values& values)
{
    Web::Values encoded;
    ReadPairs(query.replace('+', ' '), '&', encoded);
    for (const auto& [name, value] : encoded)
        values.emplace(name, QByteArray::fromStdString(value).percentDecoded().toStdString());
}

// The first line is the boundary; each part has lines that name it, an empty one, and its content.
void ReadParts(const QByteArray& form, Web::Values& values)
{
    const QByteArray nameMark = "; name=\"";
    const QByteArray boundary = "\r\n" + form.left(form.indexOf("\r\n"));
    for (qsizetype start = 0, end; (end = form.indexOf(boundary, start + 1)) >= 0; start = end)
    {
        const QByteArray part = form.sliced(start, end - start);
        const qsizetype mark = part.indexOf(nameMark);
        const qsizetype headEnd = part.indexOf("\r\n\r\n");
        if (mark < 0 || headEnd < mark)
            continue;
        const qsizetype name = mark + nameMark.size();
        values.emplace(part.mid(name, part.indexOf('"', name) - name).toStdString(),
                       part.sliced(headEnd + 4).toStdString());
    }
}

Web::Request Read(const QHttpServerRequest& http, const QString& route)
{
    Web::Request request{.rest = http.url().path().mid(route.size()).toStdString()};
    ReadQuery(http.url().query(QUrl::FullyEncoded).toUtf8(), request.values);
    if (http.value("Content-Type").startsWith("multipart/form-data"))
        ReadParts(http.body(), request.values);
    else
        ReadQuery(http.body(), request.values);
    return request;
}

// The colours of the room's style file as variables, so that pages and windows have one look.
Web::Reply Colours(const Web::Request&)
{
    const auto styles = LoadXml(u"platformxtml:Style.xml");
    if (!styles)
        return Web::NotFound();
    QString variables;
    for (const XmlElement& node : styles->children)
        if (node.name == "colour")
        {
            const QStringView argb = node.Get("value");
            variables +=
                QString("--%1: #%2%3;\n").arg(QStringView(node.Get("name")), argb.mid(3), argb.mid(1, 2));
        }
    return {200, "text/css", ":root {\n" + variables.toStdString() + "}\n"};
}
} // namespace

WebServer::WebServer(RoomServer& server) : m_server(server)
{
    AddRoute(Web::Get, "/web/colours.css", Colours);
    AddRoute(Web::Get, "/web/*", [](const Web::Request& request) { return Web::File(request.rest); });
}

WebServer::~WebServer() = default;

bool WebServer::Listen(uint16_t wantedPort)
{
    // Making the HTTP server loads the libraries for TLS, which can wait until somebody asks.
    m_listener = std::make_unique<Listener>([this] { StartHttp(); });
    return m_listener->listen(QHostAddress::LocalHost, wantedPort) ||
           m_listener->listen(QHostAddress::LocalHost);
}

uint16_t WebServer::Port() const { return m_listener ? m_listener->serverPort() : 0; }

void WebServer::StartHttp()
{
    m_http = std::make_unique<QHttpServer>();
    m_http->bind(m_listener.get());
    for (const Route& route : m_routes)
    {
        const QString path = QString::fromStdString(route.path).remove('*');
        const auto method =
            route.method == Web::Get ? QHttpServerRequest::Method::Get : QHttpServerRequest::Method::Post;
        const auto answer = [this, path, answer = route.answer](const QHttpServerRequest& http)
        {
            Web::Values cookies;
            ReadPairs(http.value("Cookie"), ';', cookies);
            if (onRequest)
                onRequest(http.url().toEncoded(QUrl::RemoveScheme | QUrl::RemoveAuthority).toStdString(),
                          cookies);
            const Web::Reply reply = answer(Read(http, path), cookies);
            return QHttpServerResponse(QByteArray::fromStdString(reply.type),
                                       QByteArray::fromStdString(reply.body),
                                       QHttpServerResponse::StatusCode(reply.status));
        };
        if (route.path.ends_with('*'))
            m_http->route(path + "<arg>", method,
                          [answer](const QUrl&, const QHttpServerRequest& http) { return answer(http); });
        else
            m_http->route(path, method, [answer](const QHttpServerRequest& http) { return answer(http); });
    }
}

std::string WebServer::Url(std::string_view path) const
{
    return ("http://127.0.0.1:" + std::to_string(Port())).append(path);
}

void WebServer::AddRoute(Web::Method method, std::string path, Answer answer)
{
    m_routes.push_back({method, std::move(path),
                        [answer = std::move(answer)](const Web::Request& request, const Web::Values&)
                        { return answer(request); }});
}

void WebServer::AddRoute(Web::Method method, std::string path, AnswerForUser answer)
{
    const auto signInFirst =
        [this, answer = std::move(answer)](const Web::Request& request, const Web::Values& cookies)
    {
        if (User* const user = SignIn(cookies))
            return answer(request, *user);
        Web::Reply refusal = Web::Page("NotSignedIn.html");
        refusal.status = 403;
        return refusal;
    };
    m_routes.push_back({method, std::move(path), signInFirst});
}

User* WebServer::SignIn(const Web::Values& cookies)
{
    const auto uin = cookies.find("uin");
    const auto key = cookies.find("skey");
    if (uin == cookies.end() || key == cookies.end())
        return nullptr;
    // Some pages have an "o" before the number.
    const QByteArray digits = QByteArray::fromStdString(uin->second).mid(uin->second.starts_with('o'));
    return m_server.FindSignedIn(digits.toULongLong(), key->second);
}
