#include "Platform/Core/Clusters.h"
#include "Tests/Fixtures/AllEmoji.h"

#include <gmock/gmock.h>

using namespace Util::Text;

TEST(Clusters, AreWhatAReaderTakesForOneCharacter)
{
    const std::vector<std::u16string_view> cases[] = {
        {},
        {u"a", u"你", u"，", u"b"},
        {u"e\u0301", u"x"},
        {u"👨‍👩‍👧", u"👍🏽", u"❤️", u"好"},
        {u"💪", u"🇨🇳", u"🇫🇷", u"🇫"},
        {u"3️⃣", u"号", u"❤︎", u"→", u"1"},
        {u"3\uFE0F", u"号"},
        {u"ที่", u"😀", u"น"},
        {u"a", u"\xD83D", u"b"},
        {u"(", u"๑", u"•\u0300", u"ㅂ", u"•\u0301", u")"},
        {u"ก", u"𝓐\u0301", u"क", u"𝓐", u"ក", u"𝓐"},
        {u"ก", u"\r\n", u"\u0301", u"a\u200D\uFE0F", u"b"},
        {u"😀\u0301", u"a"},
    };
    for (const auto& clusters : cases)
    {
        std::u16string text;
        for (const std::u16string_view cluster : clusters)
            text += cluster;
        EXPECT_EQ(SplitClusters(text), clusters);
    }
}

TEST(Clusters, AreNeverCut)
{
    const std::u16string_view text = u"a👍🏽e\u0301👩‍👧";
    const size_t kept[] = {0, 1, 1, 1, 1, 5, 5, 7, 7, 7, 7, 7, 12, 12};
    for (size_t units = 0; units < std::size(kept); ++units)
        EXPECT_EQ(CutAtCluster(text, units).size(), kept[units]) << units;
}

TEST(Clusters, AnEmojiIsOneWhateverStandsBesideIt)
{
    const std::vector<std::u16string> all = AllEmoji();
    ASSERT_GT(all.size(), 4000u);
    for (const std::u16string_view before : {u"a", u"😀", u"🇨🇳", u"3️⃣", u"ที่", u"न", u"ត", u"ا"})
        for (const std::u16string& emoji : all)
        {
            const std::u16string text = std::u16string(before).append(emoji).append(u"क");
            EXPECT_EQ(SplitClusters(text), (std::vector<std::u16string_view>{before, emoji, u"क"}));
        }
}
