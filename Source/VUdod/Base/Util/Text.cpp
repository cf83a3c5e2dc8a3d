#include "VUdod/Base/Util/Text.h"

#include "Platform/Core/Clusters.h"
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

std::u16string Shorten(std::u16string_view text, size_t longest)
{
    if (text.size() <= longest)
        return std::u16string(text);
    return std::u16string(Util::Text::CutAtCluster(text, longest)) + u'…';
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
