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

TEST(HostSettingsTest, RandomBytesChangeNothing)
{
    std::mt19937 random(1);
    for (int file = 0; file < 200; ++file)
    {
        std::string bytes(2000, ' ');
        std::generate(bytes.begin(), bytes.end(), [&] { return char(random()); });
        HostSettings settings;
        const std::u16string mistake = ReadHostSettings(Util::Convert::WSFromUtf8(bytes), settings);
        EXPECT_TRUE(mistake.empty() || mistake.starts_with(u"there is no setting"));
        EXPECT_EQ(settings.uid, HostSettings().uid);
    }
}
