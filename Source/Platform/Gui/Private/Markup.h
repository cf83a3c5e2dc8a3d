#pragma once

#include "Platform/Com/Types.h"

#include <memory>
#include <vector>

// One node of a layout or style file.
struct QVMarkup
{
    struct Attribute
    {
        std::string name;
        std::u16string value;
    };

    std::string tag;
    int32_t line = 0;
    std::vector<Attribute> attributes;
    std::vector<QVMarkup> children;

    std::u16string_view Get(std::string_view name) const;
    const QVMarkup* FindChild(std::u16string_view name) const;
};

// The root of a file, read again only when the file has changed; null for a missing or broken one, which is
// logged.
std::shared_ptr<const QVMarkup> LoadMarkup(std::u16string_view path);
