#pragma once

#include "Platform/Core/Clusters.h"

#include <algorithm>
#include <string>

// A nick as the chat shows it: in one line, and cut if it is too long.
inline std::u16string TidyNick(std::u16string_view nick)
{
    constexpr size_t longest = 64;
    constexpr char16_t lineSeparator = 0x2028, paragraphSeparator = 0x2029;
    const auto isControl = [](char16_t c)
    { return c < u' ' || (c >= 0x7F && c < 0xA0) || c == lineSeparator || c == paragraphSeparator; };
    std::u16string tidy(Util::Text::CutAtCluster(nick, longest));
    std::ranges::replace_if(tidy, isControl, u' ');
    return tidy;
}

// A nick within a message, where it leaves room for the words after it.
inline std::u16string ShortNick(std::u16string_view nick)
{
    constexpr size_t longest = 12;
    const std::u16string tidy = TidyNick(nick);
    return tidy.size() <= longest ? tidy : std::u16string(Util::Text::CutAtCluster(tidy, longest)) + u'…';
}
