#include "Platform/Core/Xml.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Private/QtText.h"

#include <QXmlStreamReader>

namespace
{
constexpr size_t deepestElement = 64;

XmlElement StartOf(const QXmlStreamReader& xml)
{
    XmlElement element{.name = xml.name().toUtf8().toStdString(), .line = int32_t(xml.lineNumber())};
    for (const QXmlStreamAttribute& attribute : xml.attributes())
        element.attributes.emplace_back(attribute.name().toUtf8().toStdString(),
                                        attribute.value().toString().toStdU16String());
    return element;
}

std::optional<XmlElement> Read(QXmlStreamReader& xml)
{
    // The first one stands for the document.
    std::vector<XmlElement> open(1);
    while (!xml.atEnd())
        switch (xml.readNext())
        {
        case QXmlStreamReader::StartElement:
            open.push_back(StartOf(xml));
            if (open.size() > deepestElement + 1)
                xml.raiseError("too many elements within each other");
            break;
        case QXmlStreamReader::EndElement:
            open[open.size() - 2].children.push_back(std::move(open.back()));
            open.pop_back();
            break;
        case QXmlStreamReader::Characters: open.back().text += xml.text().toString().toStdU16String(); break;
        case QXmlStreamReader::DTD:
            if (!xml.entityDeclarations().isEmpty())
                xml.raiseError("entities of its own");
            break;
        default: break;
        }
    if (xml.hasError() || open.front().children.empty())
        return std::nullopt;
    return std::move(open.front().children.front());
}
} // namespace

std::optional<std::u16string_view> XmlElement::Attribute(std::string_view key) const
{
    for (const auto& [known, value] : attributes)
        if (known == key)
            return value;
    return std::nullopt;
}

std::optional<XmlElement> ParseXml(std::u16string_view text)
{
    QXmlStreamReader xml(View(text).toString());
    return Read(xml);
}

std::optional<XmlElement> LoadXml(std::u16string_view path)
{
    const auto content = FS::ReadFile(path);
    if (!content)
        return Util::Log::Write(Util::Log::Failure, u"Xml", u"%s cannot be read", path), std::nullopt;
    QXmlStreamReader xml(QByteArray::fromStdString(*content));
    auto root = Read(xml);
    if (!root)
        Util::Log::Write(Util::Log::Failure, u"Xml", u"%s, line %lld: %s", path, xml.lineNumber(),
                         xml.errorString().toStdU16String());
    return root;
}
