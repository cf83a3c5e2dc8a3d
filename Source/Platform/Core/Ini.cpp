#include "Platform/Core/Ini.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Text.h"

static int32_t SignedNumber(std::u16string_view text)
{
    const bool isNegative = text.starts_with(u'-');
    const auto digits = uint32_t(Util::Text::LeadingNumber(text.substr(isNegative)));
    return int32_t(isNegative ? 0 - digits : digits);
}

std::vector<Util::Ini::Line> Util::Ini::Lines(std::u16string_view text)
{
    std::vector<Line> lines;
    std::u16string_view section;
    for (size_t number = 1; !text.empty(); ++number)
    {
        const size_t end = std::min(text.find(u'\n'), text.size());
        const std::u16string_view line = Text::Trim(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.empty() || line.starts_with(u';') || line.starts_with(u'#'))
            continue;

        const size_t equals = line.find(u'=');
        if (line.starts_with(u'[') && line.ends_with(u']'))
            section = Text::Trim(line.substr(1, line.size() - 2));
        else if (equals == line.npos)
            lines.push_back({number, section, line});
        else
            lines.push_back({number, section, Text::TrimRight(line.substr(0, equals)),
                             Text::TrimLeft(line.substr(equals + 1))});
    }
    return lines;
}

void Util::Ini::Read(std::u16string_view text, const Take& take)
{
    for (const Line& line : Lines(text))
        if (line.value)
            take(line.section, line.key, *line.value);
}

std::optional<std::u16string> Util::Ini::Find(std::u16string_view text, std::u16string_view section,
                                              std::u16string_view key)
{
    for (const Line& line : Lines(text))
        if (line.value && Text::EqualsNoCase(line.section, section) && Text::EqualsNoCase(line.key, key))
            return std::u16string(*line.value);
    return std::nullopt;
}

int32_t GetPrivateProfileIntW(std::u16string_view section, std::u16string_view key, int32_t missing,
                              std::u16string_view path)
{
    const std::u16string text = Util::Convert::WSFromUtf8(FS::ReadFile(path).value_or(""));
    const auto value = Util::Ini::Find(text, section, key);
    return value ? SignedNumber(*value) : missing;
}
