#include "Host/HostSettings.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Text.h"

#include <algorithm>

namespace
{
template <std::integral T>
bool Read(T& field, std::u16string_view value)
{
    const auto number = Util::Text::ToNumber<T>(value);
    field = number.value_or(field);
    return number.has_value();
}
bool Read(std::u16string& field, std::u16string_view value)
{
    field = value;
    return true;
}
bool Read(std::string& field, std::u16string_view value)
{
    field = Util::Convert::Utf8FromWS(value);
    return true;
}
// "mic1 Desk microphone; mic2 Headset"
bool Read(std::vector<AudioDevice>& devices, std::u16string_view value)
{
    devices.clear();
    while (!value.empty())
    {
        const size_t end = std::min(value.find(u';'), value.size());
        const std::u16string_view device = Util::Text::Trim(value.substr(0, end));
        const size_t space = std::min(device.find(u' '), device.size());
        if (!device.empty())
            devices.push_back({Util::Convert::Utf8FromWS(device.substr(0, space)),
                               std::u16string(Util::Text::Trim(device.substr(space)))});
        value.remove_prefix(std::min(end + 1, value.size()));
    }
    return true;
}

struct Entry
{
    std::u16string_view section;
    std::u16string_view key;
    bool (*read)(HostSettings& settings, std::u16string_view value);
};

#define FIELD(field)                                                                                         \
    [](HostSettings& settings, std::u16string_view value) { return Read(settings.field, value); }
constexpr Entry entries[] = {
    {u"User", u"Uid", FIELD(uid)},
    {u"User", u"Account", FIELD(uin)},
    {u"User", u"Name", FIELD(name)},
    {u"User", u"Gender", FIELD(gender)},
    {u"User", u"Country", FIELD(country)},
    {u"User", u"Province", FIELD(province)},
    {u"User", u"City", FIELD(city)},
    {u"User", u"FromId", FIELD(fromId)},
    {u"User", u"SessionKey", FIELD(sessionKey)},
    {u"Pay", u"AppId", FIELD(payAccount.appId)},
    {u"Pay", u"OpenId", FIELD(payAccount.openId)},
    {u"Pay", u"OpenKey", FIELD(payAccount.openKey)},
    {u"Pictures", u"AppId", FIELD(imageCredentials.appId)},
    {u"Pictures", u"Signature", FIELD(imageCredentials.userSignature)},
    {u"Host", u"Name", FIELD(displayName)},
    {u"Host", u"Version", FIELD(version)},
    {u"Host", u"LinkMode", FIELD(linkMode)},
    {u"Host", u"ChannelTimeOut", FIELD(channelTimeOut)},
    {u"Host", u"Room", FIELD(room)},
    {u"Host", u"People", FIELD(server.people)},
    {u"Audio", u"Microphones", FIELD(microphones)},
    {u"Audio", u"Speakers", FIELD(speakers)},
};
#undef FIELD
} // namespace

Server::Credentials HostSettings::Credentials() const
{
    using Util::Convert::Utf8FromWS;
    return {.account = uin,
            .sessionKey = Utf8FromWS(sessionKey),
            .payAppId = Utf8FromWS(payAccount.appId),
            .payOpenId = Utf8FromWS(payAccount.openId),
            .payOpenKey = Utf8FromWS(payAccount.openKey),
            .pictureSignature = imageCredentials.userSignature};
}

std::u16string ReadHostSettings(std::u16string_view text, HostSettings& settings)
{
    std::u16string mistake;
    Util::Ini::Read(text,
                    [&](std::u16string_view section, std::u16string_view key, std::u16string_view value)
                    {
                        const auto entry =
                            std::find_if(std::begin(entries), std::end(entries),
                                         [=](const Entry& entry) {
                                             return Util::Text::EqualsNoCase(entry.section, section) &&
                                                    Util::Text::EqualsNoCase(entry.key, key);
                                         });
                        if (!mistake.empty())
                            return;
                        if (entry == std::end(entries))
                            mistake = Format(u"there is no setting \"%s\" in [%s]", key, section);
                        else if (!entry->read(settings, value))
                            mistake = Format(u"\"%s\" in [%s] has to be a number", key, section);
                    });
    return mistake;
}
