#include "Platform/Core/Xml.h"

#include <gtest/gtest.h>

TEST(Xml, JoinsThePiecesOfAText)
{
    const auto root = ParseXml(u"<a><b k='1&amp;'><![CDATA[ x]]]]><![CDATA[>]]>&lt;</b><c/></a>");
    ASSERT_TRUE(root && root->children.size() == 2);
    EXPECT_EQ(root->name, "a");
    EXPECT_EQ(root->children[0].text, u" x]]><");
    EXPECT_EQ(root->children[0].Attribute("k"), u"1&");
    EXPECT_FALSE(root->children[1].Attribute("k"));
}

TEST(Xml, RefusesWhatIsBrokenOrCouldGrowWithoutBound)
{
    std::u16string deep;
    for (int level = 0; level < 1000; ++level)
        deep = u"<a>" + deep + u"</a>";
    const std::u16string cases[] = {u"",
                                    u"<a>",
                                    u"<a></b>",
                                    u"<a/><a/>",
                                    u"<a>&unknown;</a>",
                                    u"<!DOCTYPE a [<!ENTITY e 'xx'>]><a>&e;</a>",
                                    deep};
    for (const std::u16string& xml : cases)
        EXPECT_FALSE(ParseXml(xml)) << &xml - cases;
}
