#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"

#include <gtest/gtest.h>

TEST(Format, FollowsTheWindowsRules)
{
    const std::pair<std::u16string, std::u16string> cases[] = {
        {Format(u"%s|%d|%%", u"名字", -5), u"名字|-5|%"},
        {Format(u"%lu %u", -1, uint64_t(0x1'0000'0002)), u"4294967295 2"},
        {Format(u"%I64u %lld %llu", uint64_t(1) << 40, -3, 7u), u"1099511627776 -3 7"},
        {Format(u"%02d:%4d:%-4d:%08X:%.2x", 5, 42, 42, 0xBEEF, 5), u"05:  42:42  :0000BEEF:05"},
        {Format(u"%s", static_cast<const char16_t*>(nullptr)), u"(null)"},
        // A text that names the wrong width does not shift the values after it.
        {Format(u"%d %s", uint64_t(9), u"seat"), u"9 seat"},
        {Format(u"%d %d %q %", 1), u"1  %q %"},
        {Format(u"%99999999999d", 1).substr(0, 3), u"   "},
        {Format(u"%s", std::string("\xE4\xBD\xA0")), u"你"},
        {Format(u"%s", -12), u"-12"},
        {FormatNamed(u"{a}{b} {c {a}", {{u"a", u"{b}"}, {u"b", -1}}), u"{b}-1 {c {b}"},
    };
    for (const auto& [made, expected] : cases)
        EXPECT_EQ(made, expected) << Util::Convert::Utf8FromWS(made);
}

TEST(Text, ReadsWholeNumbersOnly)
{
    EXPECT_EQ(Util::Text::ToNumber<int32_t>(u"-12"), -12);
    EXPECT_EQ(Util::Text::ToNumber<uint64_t>(u"18446744073709551615"), ~uint64_t(0));
    for (const char16_t* wrong : {u"", u" 1", u"1 ", u"1x", u"+-1", u"4294967296", u"１"})
        EXPECT_FALSE(Util::Text::ToNumber<uint32_t>(wrong)) << Util::Convert::Utf8FromWS(wrong);
    EXPECT_EQ(Util::Text::LeadingNumber(u" 42px"), 42u);
}

TEST(Text, ConvertsAnyBytesWithoutHarm)
{
    const std::string zeros("a\0b", 3);
    EXPECT_EQ(Util::Convert::Utf8FromWS(Util::Convert::WSFromUtf8(zeros)), zeros);
    EXPECT_EQ(Util::Convert::WSFromUtf8("a\xFF\xE4"), u"a\xFFFD\xFFFD");
    EXPECT_EQ(Util::Convert::GbkFromWS(u"你好"), "\xC4\xE3\xBA\xC3");
    EXPECT_EQ(Util::Convert::GbkFromWS(u"你好", 3), "\xC4\xE3");
    EXPECT_EQ(Util::Convert::WSFromGbk("\xC4\xE3\xBA\xC3!"), u"你好!");
    EXPECT_EQ(Util::Convert::WSFromGbk("\xC4"), u"?");
}
