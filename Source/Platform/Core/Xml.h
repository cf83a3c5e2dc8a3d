#pragma once

#include "Platform/Com/Types.h"

#include <vector>

struct XmlElement
{
    // Nothing when it is missing.
    std::optional<std::u16string_view> Attribute(std::string_view key) const;
    // Empty when it is missing.
    std::u16string_view Get(std::string_view key) const { return Attribute(key).value_or(u""); }

    std::string name;
    int32_t line = 0;
    std::vector<std::pair<std::string, std::u16string>> attributes;
    // The element's own pieces of text and CDATA sections, joined. A line break reads as LF.
    std::u16string text;
    std::vector<XmlElement> children;
};

// The root of XML from anywhere; nothing when it is broken, or declares entities of its own.
std::optional<XmlElement> ParseXml(std::u16string_view xml);
// The same of a file. The log tells what is wrong with it.
std::optional<XmlElement> LoadXml(std::u16string_view path);
