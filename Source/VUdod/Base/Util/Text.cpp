#include "VUdod/Base/Util/Text.h"

#include "Platform/Core/Text.h"

#include <algorithm>

namespace ZRUtil::Text
{
std::vector<std::u16string> Split(std::u16string_view text, std::u16string_view separator, bool keepEmpty)
{
    if (separator.empty())
        return {std::u16string(text)};
    std::vector<std::u16string> pieces;
    for (bool more = true; more;)
    {
        const size_t end = text.find(separator);
        more = end != std::u16string_view::npos;
        const std::u16string_view piece = text.substr(0, end);
        if (keepEmpty || !piece.empty())
            pieces.emplace_back(piece);
        if (more)
            text.remove_prefix(end + separator.size());
    }
    return pieces;
}

int32_t CompareVersion(std::u16string_view a, std::u16string_view b)
{
    const auto left = Split(a, u".");
    const auto right = Split(b, u".");
    for (size_t i = 0; i < std::min(left.size(), right.size()); ++i)
    {
        const auto x = Util::Text::ToNumber<int32_t>(left[i]);
        const auto y = Util::Text::ToNumber<int32_t>(right[i]);
        if (!x || !y)
            return 0;
        if (*x != *y)
            return *x > *y ? 1 : -1;
    }
    return left.size() == right.size() ? 0 : left.size() > right.size() ? 1 : -1;
}
} // namespace ZRUtil::Text

namespace ZRUtil::Url
{
std::string Encode(std::string_view bytes)
{
    constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : bytes)
    {
        if (plain.find(c) != std::string_view::npos)
            encoded += c;
        else
            encoded.append({'%', digits[uint8_t(c) >> 4], digits[uint8_t(c) & 15]});
    }
    return encoded;
}

std::u16string EncodeWide(std::u16string_view text)
{
    const std::string encoded = Encode(Util::Convert::Utf8FromWS(text.substr(0, text.find(u'\0'))));
    return {encoded.begin(), encoded.end()};
}

std::map<std::u16string, std::u16string> ParseQuery(std::u16string_view query)
{
    std::map<std::u16string, std::u16string> values;
    for (const std::u16string& piece : Text::Split(query, u"&"))
    {
        const size_t equals = piece.find(u'=');
        values[piece.substr(0, equals)] = equals == std::u16string::npos ? u"" : piece.substr(equals + 1);
    }
    return values;
}
} // namespace ZRUtil::Url
