#pragma once

#include "Platform/Core/Data.h"

// Reads an XML file as a record: attributes become texts, and the child elements of one name a list of
// records under that name, in the order of the file. Null when the file is missing or broken.
ComPtr<IKZData> LoadXmlRecord(std::u16string_view path);

struct XmlElement
{
    // Nothing when it is missing.
    std::optional<std::u16string_view> Attribute(std::string_view key) const;

    std::string name;
    std::vector<std::pair<std::string, std::u16string>> attributes;
    // Its own pieces of text and its CDATA sections, joined. A line break reads as LF.
    std::u16string text;
    std::vector<XmlElement> children;
};

// The root of XML from anywhere; nothing when it is broken, or declares entities of its own.
std::optional<XmlElement> ParseXml(std::u16string_view xml);
