#include "Server/Web.h"

#include "Platform/Core/Paths.h"

#include <QBuffer>
#include <QDir>
#include <QImage>
#include <QJsonDocument>
#include <QJsonObject>

namespace
{
constexpr std::pair<std::string_view, const char*> fileTypes[] = {{".html", "text/html; charset=utf-8"},
                                                                  {".css", "text/css; charset=utf-8"},
                                                                  {".js", "text/javascript; charset=utf-8"},
                                                                  {".json", "application/json"},
                                                                  {".svg", "image/svg+xml"},
                                                                  {".png", "image/png"},
                                                                  {".gif", "image/gif"}};

const char* TypeOf(std::string_view name)
{
    for (const auto& [ending, type] : fileTypes)
        if (name.ends_with(ending))
            return type;
    return "application/octet-stream";
}

std::string Escape(const std::string& text)
{
    return QString::fromStdString(text).toHtmlEscaped().replace('\'', "&#39;").toStdString();
}
} // namespace

namespace Server::Web
{
const std::string& Request::Value(std::string_view name) const
{
    static const std::string none;
    const auto found = values.find(name);
    return found == values.end() ? none : found->second;
}

Reply Page(std::string_view name, const Values& texts)
{
    Reply page = File(name);
    // Replaces in one pass, so that a "{{name}}" within a text stays as it is.
    for (size_t start = 0; (start = page.body.find("{{", start)) != std::string::npos;)
    {
        const size_t length = page.body.find("}}", start) - start + 2;
        const auto found = texts.find(std::string_view(page.body).substr(start + 2, length - 4));
        if (found == texts.end())
        {
            start += 2;
            continue;
        }
        const std::string text = Escape(found->second);
        page.body.replace(start, length, text);
        start += text.size();
    }
    return page;
}

Reply File(std::string_view name)
{
    const QString folder = QDir::cleanPath(QString::fromStdU16String(FS::GetResourceFolder())) + "/Web/";
    QFile file(QDir::cleanPath(folder + QString::fromUtf8(name.data(), qsizetype(name.size()))));
    if (!file.fileName().startsWith(folder) || !file.open(QIODevice::ReadOnly))
        return NotFound();
    return {200, TypeOf(name), file.readAll().toStdString()};
}

Reply Json(const QJsonObject& object)
{
    return {200, TypeOf(".json"), QJsonDocument(object).toJson(QJsonDocument::Compact).toStdString()};
}

Reply Png(const QImage& picture)
{
    QBuffer file;
    picture.save(&file, "PNG");
    return {200, TypeOf(".png"), file.data().toStdString()};
}

Reply NotFound() { return {404}; }
} // namespace Server::Web
