#include "Platform/Core/WebOrigin.h"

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
    return WebOrigin{isSecure, url.host().toStdU16String(),
                     uint16_t(url.port(usualPort) == usualPort ? 0 : url.port())};
}

bool WebOrigin::KeepsSecrets() const
{
    return isSecure || host == u"localhost" || QHostAddress(QString::fromStdU16String(host)).isLoopback();
}

bool WebOrigin::Covers(const WebOrigin& other) const
{
    return host == other.host && port == other.port && (other.isSecure || !isSecure);
}
