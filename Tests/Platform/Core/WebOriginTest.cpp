#include "Platform/Core/WebOrigin.h"

#include "Platform/Core/Text.h"

#include <gtest/gtest.h>

using Util::Convert::Utf8FromWS;

TEST(WebOrigin, KeepsSecretsByHttpsOrOnThisMachine)
{
    const std::pair<const char16_t*, bool> cases[] = {
        {u"HTTPS://pay.example.com/a", true},
        {u"http://127.0.0.1:8710/", true},
        {u"http://[::1]/", true},
        {u"http://LocalHost/", true},
        {u"http://pay.example.com/", false},
        {u"http://127.0.0.1.example.com/", false},
        {u"http://127.0.0.1@example.com/", false},
        {u"http://example.com\\@127.0.0.1/", false},
        {u"http://10.0.0.1/", false},
        {u"ftp://127.0.0.1/", false},
        {u"https:///a", false},
    };
    for (const auto& [address, keeps] : cases)
    {
        const auto origin = WebOrigin::Of(address);
        EXPECT_EQ(origin && origin->KeepsSecrets(), keeps) << Utf8FromWS(address);
    }
}

TEST(WebOrigin, ShowsNoNameThatLooksLikeAnother)
{
    EXPECT_EQ(WebOrigin::Of(u"https://аррӏе.com/")->ShownHost(), u"xn--80ak6aa92e.com");
    EXPECT_EQ(WebOrigin::Of(u"https://pay.example.com.secure.session.of.today.stranger.com/")->ShownHost(),
              u"…com.secure.session.of.today.stranger.com");
}

TEST(WebOrigin, CoversTheSameServerOnALineThatIsNoWorse)
{
    const std::tuple<const char16_t*, const char16_t*, bool> cases[] = {
        {u"https://a.com:443/x", u"https://A.com/y?z", true},
        {u"http://a.com/", u"https://a.com/", true},
        {u"https://a.com/", u"http://a.com/", false},
        {u"https://a.com:81/", u"http://a.com:81/", false},
        {u"http://a.com/", u"http://a.com:81/", false},
        {u"http://a.com/", u"http://b.a.com/", false},
    };
    for (const auto& [home, other, covers] : cases)
        EXPECT_EQ(WebOrigin::Of(home)->Covers(*WebOrigin::Of(other)), covers)
            << Utf8FromWS(home) << ' ' << Utf8FromWS(other);
}
