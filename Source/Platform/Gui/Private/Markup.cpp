#include "Platform/Gui/Private/Markup.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"

#include <QDateTime>
#include <QFileInfo>
#include <QXmlStreamReader>

#include <map>

namespace
{
// Deeper files are broken or meant to do harm.
constexpr int maxDepth = 100;

void Read(QXmlStreamReader& reader, QVMarkup& node, int depth)
{
    node.tag = reader.name().toUtf8().toStdString();
    node.line = int32_t(reader.lineNumber());
    const auto attributes = reader.attributes();
    node.attributes.reserve(size_t(attributes.size()));
    for (const auto& attribute : attributes)
        node.attributes.push_back({attribute.name().toUtf8().toStdString(),
                                   {attribute.value().utf16(), size_t(attribute.value().size())}});
    if (depth > maxDepth)
        return reader.raiseError("nested too deeply");
    while (reader.readNextStartElement())
        Read(reader, node.children.emplace_back(), depth + 1);
}

std::shared_ptr<const QVMarkup> Parse(std::u16string_view path, const std::string& content)
{
    QXmlStreamReader reader(QByteArray::fromRawData(content.data(), qsizetype(content.size())));
    auto root = std::make_shared<QVMarkup>();
    if (reader.readNextStartElement())
        Read(reader, *root, 0);
    if (!reader.hasError())
        return root;
    Util::Log::Write(Util::Log::Failure, u"QVLayout", u"%s, line %d: %s", path, int32_t(reader.lineNumber()),
                     reader.errorString().toStdU16String());
    return nullptr;
}
} // namespace

std::u16string_view QVMarkup::Get(std::string_view name) const
{
    for (const auto& attribute : attributes)
        if (attribute.name == name)
            return attribute.value;
    return {};
}

const QVMarkup* QVMarkup::FindChild(std::u16string_view name) const
{
    for (const auto& child : children)
        if (child.Get("name") == name)
            return &child;
    return nullptr;
}

std::shared_ptr<const QVMarkup> LoadMarkup(std::u16string_view path)
{
    struct File
    {
        std::pair<QDateTime, qint64> version; // two may be written at the same time, as far as it is told
        std::shared_ptr<const QVMarkup> root;
    };
    static std::map<std::u16string, File> files;

    const std::u16string name = FS::ConvertToPureFile(path);
    const QFileInfo info(QString::fromStdU16String(name));
    const std::pair version(info.lastModified(), info.size());
    File& file = files[name];
    if (file.root && file.version == version)
        return file.root;
    const auto content = FS::ReadFile(name);
    if (!content)
        Util::Log::Write(Util::Log::Failure, u"QVLayout", u"%s cannot be read", path);
    file = {version, content ? Parse(path, *content) : nullptr};
    return file.root;
}
