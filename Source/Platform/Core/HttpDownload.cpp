#include "Platform/Core/HttpDownload.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Private/QtText.h"
#include "Platform/Core/Text.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QHttpMultiPart>
#include <QNetworkAccessManager>
#include <QNetworkProxyFactory>
#include <QNetworkReply>
#include <QPointer>
#include <QTemporaryFile>

namespace
{
// A transfer that moves no byte for so long has broken off.
constexpr std::chrono::milliseconds longestSilence{30'000};

// Qt 6.4 reads its socket without a buffer when it is told that there is no proxy. Then it can take a quick
// answer that breaks off for a whole one. With the default proxy, the socket finds out by itself that there
// is none, connects in the same way, and has a buffer.
class BufferedLines final : public QNetworkProxyFactory
{
    QList<QNetworkProxy> queryProxy(const QNetworkProxyQuery& query) override
    {
        QNetworkProxy undecided(QNetworkProxy::DefaultProxy);
        undecided.setCapabilities(QNetworkProxy::TunnelingCapability);
        QList<QNetworkProxy> proxies = proxyForQuery(query);
        std::ranges::replace(proxies, QNetworkProxy::NoProxy, undecided, &QNetworkProxy::type);
        return proxies;
    }
};

// Lives as long as the application, whose loop it needs. As a child of the application it would go a moment
// too late, and its thread could crash meanwhile.
QNetworkAccessManager* Network()
{
    static QPointer<QNetworkAccessManager> network;
    if (!network && QCoreApplication::instance())
    {
        network = new QNetworkAccessManager;
        qAddPostRoutine([] { delete network; });
        network->setProxyFactory(new BufferedLines);
    }
    return network;
}

QHttpPart Part(std::string_view name, const QByteArray& more = {})
{
    QHttpPart part;
    part.setRawHeader("Content-Disposition", "form-data; name=\"" + Bytes(name) + '"' + more);
    return part;
}
} // namespace

struct CKZHttpDownload::State
{
    OnDownloadComplete onComplete;
    std::vector<std::pair<std::string, std::string>> fields;
    std::unique_ptr<QTemporaryFile> file;
    std::string buffer;
    int64_t bytesTaken = 0;
    QPointer<QNetworkReply> reply;
    QObject receiver; // of the reply's signals

    static std::optional<QNetworkRequest> MakeRequest(std::u16string_view url)
    {
        QNetworkRequest request(QUrl(View(url).toString()));
        const QString scheme = request.url().scheme();
        if (!Network() || (scheme != "http" && scheme != "https") || request.url().host().isEmpty())
            return std::nullopt;
        request.setAttribute(QNetworkRequest::CookieLoadControlAttribute, QNetworkRequest::Manual);
        request.setAttribute(QNetworkRequest::CookieSaveControlAttribute, QNetworkRequest::Manual);
        request.setRawHeader("Accept-Encoding", "identity");
        // Over HTTP/2, the toolkit receives all that comes, whatever the limit of its buffer.
        request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);
        request.setTransferTimeout(int(longestSilence.count()));
        return request;
    }
    // For requests with credentials, which must not follow a redirection to another server.
    static void KeepToServer(QNetworkRequest& request)
    {
        request.setAttribute(QNetworkRequest::RedirectPolicyAttribute,
                             QNetworkRequest::SameOriginRedirectPolicy);
    }

    bool OpenFile()
    {
        FS::CreateDirectory(FSAlias::UserSysWinTemp);
        const auto pattern = FS::ConvertToPureFile(FS::CombineQNC(FSAlias::UserSysWinTemp, u"XXXXXX"));
        file = std::make_unique<QTemporaryFile>(View(pattern).toString());
        return file->open();
    }

    void Start(QNetworkReply* started)
    {
        reply = started;
        // Without a limit, the toolkit's thread goes on to receive while we are busy, however much comes.
        constexpr qint64 mostAhead = 1 << 20;
        reply->setReadBufferSize(mostAhead);
        bytesTaken = 0;
        QObject::connect(reply, &QNetworkReply::readyRead, &receiver,
                         [this]
                         {
                             if (!Take())
                                 reply->abort();
                         });
        QObject::connect(reply, &QNetworkReply::finished, &receiver, [this] { Finish(); });
    }

    // False when there is no room for what has come.
    bool Take()
    {
        const QByteArray bytes = reply->readAll();
        bytesTaken += bytes.size();
        if (bytesTaken > mostBytes)
            return false;
        if (file)
            return file->write(bytes) == bytes.size();
        buffer.append(bytes.data(), size_t(bytes.size()));
        return true;
    }

    uint32_t Outcome()
    {
        const uint32_t status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toUInt();
        if (status >= 400)
            return status;
        const bool isWhole = reply->error() == QNetworkReply::NoError && Take();
        const bool isKept = !file || (file->flush() && file->error() == QFile::NoError);
        if (!isWhole || !isKept)
            return broken;
        // "No content", "not modified" or a part of the file is no file.
        const bool isDownload = reply->operation() == QNetworkAccessManager::GetOperation;
        return isDownload && status != 200 ? status : complete;
    }

    void Finish()
    {
        const uint32_t code = Outcome();
        reply->deleteLater();
        reply = nullptr;
        if (code != complete)
            Forget();
        const auto handler = onComplete; // it may destroy this transfer
        handler(code);
    }

    void Cancel()
    {
        if (!reply)
            return;
        reply->disconnect(&receiver);
        reply->abort();
        reply->deleteLater();
        reply = nullptr;
    }

    void Forget()
    {
        file.reset();
        buffer.clear();
    }
};

CKZHttpDownload::CKZHttpDownload(OnDownloadComplete onComplete) : m_state(std::make_unique<State>())
{
    m_state->onComplete = std::move(onComplete);
}
CKZHttpDownload::~CKZHttpDownload() { CancelDownload(); }

bool CKZHttpDownload::Download(std::u16string_view url)
{
    CancelDownload();
    const auto request = State::MakeRequest(url);
    if (!request || !m_state->OpenFile())
        return false;
    m_state->Start(Network()->get(*request));
    return true;
}

bool CKZHttpDownload::DownloadToBuffer(std::u16string_view url, std::string_view header,
                                       std::string_view value)
{
    CancelDownload();
    auto request = State::MakeRequest(url);
    if (!request || value.find_first_of("\r\n") != std::string_view::npos)
        return false;
    request->setRawHeader(Bytes(header), Bytes(value));
    State::KeepToServer(*request);
    m_state->Start(Network()->get(*request));
    return true;
}

bool CKZHttpDownload::UploadFormData(std::u16string_view url, std::string_view fileField,
                                     std::u16string_view path)
{
    CancelDownload();
    auto form = std::make_unique<QHttpMultiPart>(QHttpMultiPart::FormDataType);
    for (const auto& [name, value] : std::exchange(m_state->fields, {}))
    {
        QHttpPart part = Part(name);
        part.setBody(Bytes(value));
        form->append(part);
    }
    auto* content = new QFile(View(FS::ConvertToPureFile(path)).toString(), form.get());
    const QByteArray fileName = QFileInfo(*content).fileName().toUtf8().toPercentEncoding(" ()");
    QHttpPart part = Part(fileField, "; filename=\"" + fileName + '"');
    part.setHeader(QNetworkRequest::ContentTypeHeader, "application/octet-stream");
    part.setBodyDevice(content);
    form->append(part);

    auto request = State::MakeRequest(url);
    if (!request || !content->open(QIODevice::ReadOnly) || !m_state->OpenFile())
        return false;
    State::KeepToServer(*request);
    QNetworkReply* reply = Network()->post(*request, form.get());
    form.release()->setParent(reply);
    m_state->Start(reply);
    return true;
}

void CKZHttpDownload::AddFormData(std::string_view name, std::u16string_view value)
{
    m_state->fields.emplace_back(name, Util::Convert::Utf8FromWS(value));
}

void CKZHttpDownload::CancelDownload()
{
    m_state->Cancel();
    m_state->Forget();
}
bool CKZHttpDownload::IsRunning() const { return m_state->reply; }
bool CKZHttpDownload::IsAnyRunning()
{
    return Network() &&
           !std::ranges::all_of(Network()->findChildren<QNetworkReply*>(), &QNetworkReply::isFinished);
}

std::u16string CKZHttpDownload::GetDownloadedFilePath() const
{
    return m_state->file && !IsRunning() ? m_state->file->fileName().toStdU16String() : u"";
}

bool CKZHttpDownload::MoveDownloadFile(std::u16string_view target)
{
    if (IsRunning() || !m_state->file || !FS::MoveFile(GetDownloadedFilePath(), target))
        return false;
    m_state->file->setAutoRemove(false);
    m_state->file.reset();
    return true;
}

const std::string& CKZHttpDownload::GetBuffer() const { return m_state->buffer; }
