#include "VUdod/Base/Util/Text.h"

#include <gmock/gmock.h>

using namespace ZRUtil;
using testing::ElementsAre;
using testing::Pair;

TEST(SplitText, CutsAtTheSeparator)
{
    EXPECT_THAT(Text::Split(u"a,,b,", u","), ElementsAre(u"a", u"b"));
    EXPECT_THAT(Text::Split(u"a,,b,", u",", true), ElementsAre(u"a", u"", u"b", u""));
    EXPECT_THAT(Text::Split(u"a,b", u""), ElementsAre(u"a,b"));
    EXPECT_THAT(Text::Split(u"", u","), ElementsAre());
}

TEST(ShortenText, CutsNoCharacterInTwo)
{
    struct
    {
        const char16_t* text;
        size_t longest;
        const char16_t* expected;
    } const cases[] = {{u"你好吗", 3, u"你好吗"},
                       {u"你好吗", 2, u"你好…"},
                       {u"a😀b", 2, u"a…"},
                       {u"ab👨‍👩‍👧", 4, u"ab…"},
                       {u"a🇨🇳b", 3, u"a…"}};
    for (const auto& [text, longest, expected] : cases)
        EXPECT_EQ(Text::Shorten(text, longest), expected);
}

TEST(CompareVersion, ComparesNumberByNumber)
{
    struct
    {
        const char16_t* a;
        const char16_t* b;
        int expected;
    } const cases[] = {{u"1.10", u"1.9", 1},
                       {u"1.2", u"1.2.0", -1},
                       {u"1.2", u"1.2", 0},
                       {u"1.x", u"1.2", 0},
                       {u"", u"1", -1}};
    for (const auto& [a, b, expected] : cases)
        EXPECT_EQ(Text::CompareVersion(a, b), expected);
}

TEST(Url, SplitsQueries)
{
    EXPECT_THAT(Url::ParseQuery(u"a=1&b&a=2&c=x=y"),
                ElementsAre(Pair(u"a", u"2"), Pair(u"b", u""), Pair(u"c", u"x=y")));
}
