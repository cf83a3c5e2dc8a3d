#include "VUdod/Base/Util/Json.h"

#include <gtest/gtest.h>
#include <json/json.h>

using namespace ZRUtil::Json;

TEST(Json, ReadersTakeMembersOfTheirOwnKindOnly)
{
    const auto value =
        Parse(R"({"i": 7, "neg": -1, "big": 4294967296, "real": 1.0, "flag": true, "text": "x"})");
    ASSERT_TRUE(value);
    EXPECT_EQ(GetInt(*value, "i"), 7);
    EXPECT_EQ(GetInt(*value, "flag"), 1);
    EXPECT_EQ(GetUInt(*value, "i"), 7u);
    EXPECT_EQ(GetString(*value, "text"), "x");
    EXPECT_EQ(GetBool(*value, "flag"), true);
    for (const char* name : {"big", "real", "text", "missing"})
        EXPECT_FALSE(GetInt(*value, name)) << name;
    EXPECT_FALSE(GetUInt(*value, "neg"));
    EXPECT_FALSE(GetBool(*value, "i"));
    EXPECT_FALSE(GetString(*value, "i"));
}

TEST(Json, GivesNothingForTextOfAnotherShape)
{
    for (const std::string& text : {std::string(), std::string("{"), std::string("\xFF\x00\x01", 3),
                                    std::string("[1, 2]"), std::string("7"), std::string(10'000, '[')})
    {
        EXPECT_FALSE(ParseSurvivalTime(text));
        if (const auto value = Parse(text))
        {
            EXPECT_FALSE(ParseLayout(*value));
            EXPECT_EQ(ToQueryString(*value), u"");
        }
    }
    EXPECT_EQ(ParseSurvivalTime(R"({"survival_time": 60 /* seconds */})"), 60);
}

TEST(Json, ReadsAnimationLayouts)
{
    const auto parse = [](const std::string& more)
    {
        return ParseLayout(
            *Parse(R"({"width": true, "height": 20, "offsetx": -3, "offsety": 4, )" + more + "}"));
    };
    const auto absolute =
        parse(R"("layoutType": "absolute", "horzAlign": "rightAlign", "nativeWidgetName": "座位")");
    ASSERT_TRUE(absolute);
    EXPECT_EQ(absolute->width, 1);
    EXPECT_EQ(absolute->offsetX, -3);
    EXPECT_EQ(absolute->horzAlign, ZRLayoutInfo::Left);
    EXPECT_EQ(absolute->vertAlign, ZRLayoutInfo::Top);
    EXPECT_EQ(absolute->nativeWidgetName, u"座位");

    const auto adaptive =
        parse(R"("layoutType": "adaptive", "horzAlign": "middleAlign", "vertAlign": "bottomAlign")");
    ASSERT_TRUE(adaptive);
    EXPECT_EQ(adaptive->horzAlign, ZRLayoutInfo::Middle);
    EXPECT_EQ(adaptive->vertAlign, ZRLayoutInfo::Bottom);

    EXPECT_FALSE(parse(R"("layoutType": "adaptive", "horzAlign": "middleAlign")"));
    EXPECT_FALSE(parse(R"("layoutType": "floating")"));
}

TEST(Json, MakesQueriesInOrderOfTheNames)
{
    EXPECT_EQ(ToQueryString(*Parse(R"({"b": "x&y", "a": true, "c": 5})")), u"a=true&b=x%26y&c=");
}
