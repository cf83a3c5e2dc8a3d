#include "Platform/Core/Format.h"

#include "Platform/Core/Text.h"

#include <algorithm>
#include <charconv>

namespace
{
struct Conversion
{
    bool leftAligned = false;
    bool zeroFilled = false;
    size_t width = 0;
    std::optional<size_t> precision;
    bool is64 = false;
    char16_t type = 0;
};

constexpr size_t widestField = 4096;

size_t ReadNumber(std::u16string_view format, size_t& at)
{
    size_t number = 0;
    for (; at < format.size() && format[at] >= u'0' && format[at] <= u'9'; ++at)
        number = std::min(number * 10 + size_t(format[at] - u'0'), widestField);
    return number;
}

Conversion ReadConversion(std::u16string_view format, size_t& at)
{
    Conversion conversion;
    for (; at < format.size() && (format[at] == u'-' || format[at] == u'0'); ++at)
        (format[at] == u'-' ? conversion.leftAligned : conversion.zeroFilled) = true;
    conversion.width = ReadNumber(format, at);
    if (at < format.size() && format[at] == u'.')
        conversion.precision = ReadNumber(format, ++at);
    for (const auto& [length, is64] :
         {std::pair(u"I64", true), std::pair(u"ll", true), std::pair(u"l", false), std::pair(u"h", false)})
        if (format.substr(at).starts_with(length))
        {
            at += std::u16string_view(length).size();
            conversion.is64 = is64;
            break;
        }
    if (at < format.size())
        conversion.type = format[at++];
    return conversion;
}

std::u16string Digits(uint64_t number, int base, bool upper)
{
    char digits[24];
    const auto end = std::to_chars(digits, std::end(digits), number, base).ptr;
    std::u16string text(digits, end);
    if (upper)
        std::transform(text.begin(), text.end(), text.begin(),
                       [](char16_t c) { return c >= u'a' && c <= u'f' ? char16_t(c - 32) : c; });
    return text;
}

void AppendNumber(std::u16string& out, const Conversion& conversion, uint64_t number)
{
    const bool isSigned = conversion.type == u'd' || conversion.type == u'i';
    const bool isHex = conversion.type == u'x' || conversion.type == u'X' || conversion.type == u'p';
    const bool is64 = conversion.is64 || conversion.type == u'p';
    int64_t value = is64 ? int64_t(number) : isSigned ? int64_t(int32_t(number)) : int64_t(uint32_t(number));
    const bool isNegative = isSigned && value < 0;
    std::u16string digits = Digits(isNegative ? uint64_t(0) - uint64_t(value) : uint64_t(value),
                                   isHex ? 16 : 10, conversion.type != u'x');

    size_t wanted = conversion.precision.value_or(conversion.type == u'p' ? 16 : 1);
    if (conversion.zeroFilled && !conversion.leftAligned && !conversion.precision)
        wanted = std::max(wanted, conversion.width - std::min<size_t>(conversion.width, isNegative));
    if (digits.size() < wanted)
        digits.insert(0, wanted - digits.size(), u'0');
    if (isNegative)
        digits.insert(0, 1, u'-');

    const size_t blanks = conversion.width - std::min(conversion.width, digits.size());
    out.append(conversion.leftAligned ? 0 : blanks, u' ').append(digits);
    out.append(conversion.leftAligned ? blanks : 0, u' ');
}

void AppendText(std::u16string& out, const Conversion& conversion, std::u16string_view text)
{
    text = text.substr(0, conversion.precision.value_or(text.size()));
    const size_t blanks = conversion.width - std::min(conversion.width, text.size());
    out.append(conversion.leftAligned ? 0 : blanks, u' ').append(text);
    out.append(conversion.leftAligned ? blanks : 0, u' ');
}
} // namespace

std::u16string FormatValue::Wide() const
{
    switch (m_kind)
    {
    case Kind::Wide: return std::u16string(m_wide);
    case Kind::Narrow: return Util::Convert::WSFromUtf8(m_narrow);
    case Kind::Number: break;
    }
    return m_isNegative ? u"-" + Digits(0 - m_number, 10, false) : Digits(m_number, 10, false);
}

std::u16string FormatText(std::u16string_view format, std::span<const FormatValue> values)
{
    std::u16string out;
    out.reserve(format.size() + values.size() * 8);
    for (size_t at = 0; at < format.size();)
    {
        const size_t percent = std::min(format.find(u'%', at), format.size());
        out.append(format.substr(at, percent - at));
        if (percent == format.size())
            break;
        at = percent + 1;
        const Conversion conversion = ReadConversion(format, at);
        if (conversion.type == u'%')
            out += u'%';
        else if (std::u16string_view(u"sSdiuxXp").find(conversion.type) == std::u16string_view::npos)
            out.append(format.substr(percent, at - percent));
        else if (values.empty())
            continue;
        else
        {
            if (conversion.type == u's' || conversion.type == u'S')
                AppendText(out, conversion, values.front().Wide());
            else
                AppendNumber(out, conversion, values.front().Number());
            values = values.subspan(1);
        }
    }
    return out;
}

std::u16string FormatNamed(std::u16string_view format, std::initializer_list<NamedValue> values)
{
    std::u16string out;
    while (true)
    {
        const size_t open = std::min(format.find(u'{'), format.size());
        out.append(format.substr(0, open));
        format.remove_prefix(open);
        const size_t close = format.find(u'}');
        if (close == std::u16string_view::npos)
            return out.append(format);

        const std::u16string_view name = format.substr(1, close - 1);
        const auto known =
            std::find_if(values.begin(), values.end(), [=](auto& value) { return value.name == name; });
        // When no value has this name, only the brace is copied, since the text after it may hold a known
        // {name}.
        const size_t taken = known == values.end() ? 1 : close + 1;
        out.append(known == values.end() ? u"{" : known->value.Wide());
        format.remove_prefix(taken);
    }
}
