#include "Platform/Core/WebOrigin.h"

#include "Platform/Core/Text.h"

#include <QHostAddress>
#include <QUrl>

std::optional<WebOrigin> WebOrigin::Of(std::u16string_view address)
{
    const QUrl url(QStringView(address).toString());
    const bool isSecure = url.scheme() == u"https";
    if (!url.isValid() || url.host().isEmpty() || !url.userInfo().isEmpty() ||
        (!isSecure && url.scheme() != u"http"))
        return std::nullopt;
    const int usualPort = isSecure ? 443 : 80;
    // The encoded form ("xn--…") unmasks letters of other scripts that look like those of a known name.
    return WebOrigin{isSecure, url.host(QUrl::FullyEncoded).toStdU16String(),
                     uint16_t(url.port(usualPort) == usualPort ? 0 : url.port())};
}

std::u16string WebOrigin::ShownHost() const
{
    constexpr size_t longest = 40;
    return host.size() <= longest ? host : u'…' + host.substr(host.size() - longest);
}

std::u16string WebOrigin::ToText() const
{
    return (isSecure ? u"https://" : u"http://") + host + (port ? u':' + Util::Text::FromNumber(port) : u"");
}

bool WebOrigin::KeepsSecrets() const
{
    return isSecure || host == u"localhost" || QHostAddress(QString::fromStdU16String(host)).isLoopback();
}

bool WebOrigin::Covers(const WebOrigin& other) const
{
    return host == other.host && port == other.port && (other.isSecure || !isSecure);
}
