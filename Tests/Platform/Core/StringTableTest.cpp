#include "Platform/Core/StringTable.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"
#include "Tests/Fixtures/LogRecords.h"

#include <gtest/gtest.h>

TEST(StringTable, TextsTakeTheValuesThatTheirCallersGive)
{
    const auto text = [](const char16_t* key) { return KZLoadString(key, u"platform"); };
    const std::u16string filled[] = {
        Format(text(u"OldTitleRoomInfo"), 42),
        Format(text(u"DefaultUser"), 42),
        Format(text(u"age"), 42),
        Format(text(u"Height"), 42),
        Format(text(u"Weight"), 42),
        Format(text(u"VipNumFormat"), 42),
        Format(text(u"NetLoveDayStarDayNo"), 42),
        Format(text(u"NetLoveDayStarToatalNo"), 42),
        Format(text(u"MaleDayRankNum"), 42),
        Format(text(u"FemaleDayRankNum"), 42),
        Format(text(u"MaleTotalRankNum"), 42),
        Format(text(u"FemaleTotalRankNum"), 42),
        Format(text(u"SubCount"), 42),
        Format(text(u"FirstVipSeatAdoreSuccWndStr"), u"42"),
        Format(text(u"VipSeatAdoreSuccWndStr"), u"42"),
        Format(text(u"GiftListPriceFmt_GoldBean"), 42),
        Format(text(u"GiftListPriceFmt_StarBean"), 42),
        Format(text(u"GiftStockTip"), 42),
        Format(text(u"GiftNumTemplate"), 42),
        Format(text(u"WeekWealthRank"), 42),
        Format(text(u"RoleVipTip"), 42, u"男"),
        Format(text(u"HowManyOnline"), 42),
        Format(text(u"FlyTicketTip"), u"42"),
        Format(text(u"CharmRankPerGame"), 42),
        Format(text(u"WealthRankPerGame"), 42),
        FormatNamed(text(u"URL_TransferBalance"), {{u"client", 42}}),
        FormatNamed(text(u"URL_FlyTicket"), {{u"roomid", 42}, {u"roomname", u"x"}}),
        FormatNamed(text(u"PaySwitchMsgBox_Tips_WithClient"), {{u"balance", 42}, {u"client", u"电脑"}}),
        FormatNamed(text(u"PaySwitchMsgBox_Tips_Text"), {{u"balance", 42}}),
        FormatNamed(text(u"strRichViewTips"), {{u"scale", 42}}),
        FormatNamed(text(u"TooOftenMsg"), {{u"LASTTIME", 42}}),
        FormatNamed(text(u"JinyanErrorMsg"), {{u"MSG", u"42"}}),
        FormatNamed(text(u"NetWorkErrorMsg"), {{u"MSG", u"42"}}),
    };
    for (const auto& shown : filled)
    {
        const std::string bytes = Util::Convert::Utf8FromWS(shown);
        EXPECT_NE(bytes.find("42"), std::string::npos) << bytes;
        EXPECT_EQ(bytes.find('{'), std::string::npos) << bytes;
    }
    LogRecords log;
    EXPECT_EQ(text(u"no such key"), u"");
    EXPECT_EQ(KZLoadString(u"OK", u"no such pack"), u"");
    EXPECT_EQ(log.Take("StringTable").size(), 2);
}

TEST(StringTable, AddressesFollowTheServerInTheSettings)
{
    const std::u16string before = KZLoadString(u"URL_Server", u"platform");
    KZSetString(u"URL_Server", u"platform", u"https://rooms.example");
    EXPECT_TRUE(KZLoadString(u"URL_UploadPic", u"platform").starts_with(u"https://rooms.example/"));
    KZSetString(u"URL_Server", u"platform", before);
}
