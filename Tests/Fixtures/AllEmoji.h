#pragma once

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>
#include <string>
#include <vector>

// All emoji of the Unicode standard, as Debian's package unicode-data lists them; without the symbols that
// are text unless a selector follows.
inline std::vector<std::u16string> AllEmoji()
{
    std::vector<std::u16string> all;
    std::ifstream list("/usr/share/unicode/emoji/emoji-test.txt");
    EXPECT_TRUE(list);
    for (std::string line; std::getline(list, line);)
    {
        if (line.find("; component") != line.npos)
            continue; // a part of other emoji
        std::istringstream codes(line.substr(0, line.find(';')));
        std::u16string emoji;
        for (uint32_t code; codes >> std::hex >> code;)
            if (code < 0x10000)
                emoji += char16_t(code);
            else
                emoji.append({char16_t(0xD7C0 + (code >> 10)), char16_t(0xDC00 + (code & 0x3FF))});
        const bool isText = emoji.size() == 1 && line.find("; unqualified") != line.npos;
        if (!emoji.empty() && !isText)
            all.push_back(emoji);
    }
    return all;
}
