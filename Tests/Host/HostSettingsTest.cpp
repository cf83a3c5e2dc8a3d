#include "Host/HostSettings.h"

#include "Platform/Core/Text.h"

#include <gtest/gtest.h>
#include <random>

TEST(HostSettingsTest, TakesTheDevicesThatAreListed)
{
    HostSettings settings;
    EXPECT_EQ(
        ReadHostSettings(u"[Audio]\nMicrophones = mic1 Desk microphone ; mic2;;\nSpeakers =\n", settings),
        u"");
    ASSERT_EQ(settings.microphones.size(), 2u);
    EXPECT_EQ(settings.microphones[0].id, "mic1");
    EXPECT_EQ(settings.microphones[0].name, u"Desk microphone");
    EXPECT_EQ(settings.microphones[1].id, "mic2");
    EXPECT_TRUE(settings.speakers.empty());
}

TEST(HostSettingsTest, RefusesALineWithItsNumberAndTheWayOutAndQuotesNoValue)
{
    const std::pair<std::u16string_view, std::string_view> cases[] = {
        {u"; remark\r\n\r\n[user]\r\nname = Anna\r\nGender=2", ""},
        {u"[User]\n\nName: Anna", R"(line 3: it has to read "Key = value" or "[Section]")"},
        {u"[User]\nSessionKey: c2VjcmV0==", R"(line 2: it has to read "Key = value" or "[Section]")"},
        {u"[User\nUid=5", R"(line 1: it has to read "Key = value" or "[Section]")"},
        {u"[User]\nU\x1B[2Jid=5", R"(line 2: it has to read "Key = value" or "[Section]")"},
        {u"Uid=5", R"(line 1: "Uid" has to stand under [User], [Pay], [Pictures], [Host] or [Audio])"},
        {u"[Pictures]\nKey=1", R"(line 2: there is no setting "Key" in [Pictures], only AppId, Signature)"},
        {u"[Pay]\nGiftSwitch=on", R"x(line 2: "GiftSwitch" in [Pay] has to be 0 (no) or 1 (yes))x"},
        {u"[User]\nGender=7", R"x(line 2: "Gender" in [User] has to be 1 (a man) or 2 (a woman))x"},
        {u"[User]\nUid=0", R"(line 2: "Uid" in [User] has to be a number from 1 to 18446744073709551615)"},
        {u"[User]\nName=", R"(line 2: "Name" in [User] has to be a name, without control characters)"},
        {u"[Host]\nLinkMode=-1", R"(line 2: "LinkMode" in [Host] has to be a number from 0 to 1)"},
    };
    for (const auto& [text, says] : cases)
    {
        HostSettings settings;
        EXPECT_EQ(Util::Convert::Utf8FromWS(ReadHostSettings(text, settings)), says);
    }
}

TEST(HostSettingsTest, RandomBytesChangeNothing)
{
    std::mt19937 random(1);
    for (int file = 0; file < 200; ++file)
    {
        std::string bytes(2000, ' ');
        std::generate(bytes.begin(), bytes.end(), [&] { return char(random()); });
        HostSettings settings;
        const std::u16string mistake = ReadHostSettings(Util::Convert::WSFromUtf8(bytes), settings);
        EXPECT_TRUE(mistake.starts_with(u"line "));
        EXPECT_TRUE(std::ranges::all_of(mistake, [](char16_t c) { return c >= u' ' && c <= u'~'; }));
        EXPECT_EQ(settings.uid, HostSettings().uid);
    }
}
