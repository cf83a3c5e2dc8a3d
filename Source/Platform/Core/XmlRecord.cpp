#include "Platform/Core/XmlRecord.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"

#include <QXmlStreamReader>

namespace
{
constexpr size_t deepestElement = 64;

void AddChild(IKZData& parent, const std::string& name, IKZData* child)
{
    auto list = parent.GetArray(name);
    if (!list)
        parent.Set(name, list = Make<IKZArray>());
    list->Append(child);
}
} // namespace

ComPtr<IKZData> LoadXmlRecord(std::u16string_view path)
{
    const auto content = FS::ReadFile(path);
    if (!content)
        return nullptr;
    QXmlStreamReader xml(QByteArray::fromStdString(*content));
    ComPtr<IKZData> root;
    std::vector<ComPtr<IKZData>> open;
    while (!xml.atEnd())
    {
        const auto token = xml.readNext();
        if (token == QXmlStreamReader::EndElement)
            open.pop_back();
        if (token != QXmlStreamReader::StartElement)
            continue;
        if (open.size() == deepestElement)
            xml.raiseError("too many elements within each other");
        const auto element = Make<IKZData>();
        for (const QXmlStreamAttribute& attribute : xml.attributes())
            element->Set(attribute.name().toUtf8().toStdString(),
                         attribute.value().toString().toStdU16String());
        if (open.empty())
            root = element;
        else
            AddChild(*open.back(), xml.name().toUtf8().toStdString(), element);
        open.push_back(element);
    }
    if (!xml.hasError())
        return root;
    Util::Log::Write(Util::Log::Failure, u"XmlRecord", u"%s:%lld: %s", path, xml.lineNumber(),
                     xml.errorString().toStdU16String());
    return nullptr;
}
