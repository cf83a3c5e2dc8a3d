/*
 * Reads the host's settings from text made of sections and lines, and packs the sign-in keys for
 * the simulated server. ReadHostSettings hands each line to Take, which finds section and key in a
 * table and calls the reader stored there. The reader writes the value into HostSettings, or gives
 * back a demand that says what the value has to be. An empty string means success at each of these
 * levels, and the first mistake ends the reading.
 */
#include "Host/HostSettings.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Text.h"

#include <algorithm>
#include <limits>

namespace
{
// What the value has to be, for the error message; empty when the value is fine.
using Demand = std::u16string;

// The limits do not take part in deducing T, so a plain 1 or 20'000 in the table converts to the
// type of the field. Without limits, a signed field still starts at 0.
template <std::integral T>
Demand Read(T& field, std::u16string_view value, std::type_identity_t<T> least = 0,
            std::type_identity_t<T> most = std::numeric_limits<T>::max())
{
    const auto number = Util::Text::ToNumber<T>(value);
    // The field keeps its old value when this fails. AnswerTime, with limits 0 and 60000, refuses
    // 60001 with "a number from 0 to 60000".
    if (!number || *number < least || *number > most)
        return Format(u"a number from %llu to %llu", uint64_t(least), uint64_t(most));
    field = *number;
    return {};
}
Demand Read(bool& field, std::u16string_view value)
{
    if (value != u"0" && value != u"1")
        return u"0 (no) or 1 (yes)";
    field = value == u"1";
    return {};
}
Demand Read(std::u16string& field, std::u16string_view value)
{
    field = value;
    return {};
}
Demand Read(std::string& field, std::u16string_view value)
{
    field = Util::Convert::Utf8FromWS(value);
    return {};
}
Demand ReadName(HostSettings& settings, std::u16string_view value)
{
    if (value.empty() || std::ranges::any_of(value, [](char16_t c) { return c < u' ' || c == 0x7F; }))
        return u"a name, without control characters";
    return Read(settings.name, value);
}
Demand ReadGender(HostSettings& settings, std::u16string_view value)
{
    return Read(settings.gender, value, 1, 2).empty() ? u"" : u"1 (a man) or 2 (a woman)";
}
// "mic1 Desk microphone; mic2 Headset"
Demand Read(std::vector<AudioDevice>& devices, std::u16string_view value)
{
    // The list in the file replaces the defaults instead of adding to them, so an empty value
    // leaves no device.
    devices.clear();
    while (!value.empty())
    {
        // In the example above, end is 20, and the first device splits at its first space into
        // "mic1" and "Desk microphone". Without a further semicolon, find gives npos, which min
        // turns into the rest of the text.
        const size_t end = std::min(value.find(u';'), value.size());
        const std::u16string_view device = Util::Text::Trim(value.substr(0, end));
        const size_t space = std::min(device.find(u' '), device.size());
        if (!device.empty())
            devices.push_back({Util::Convert::Utf8FromWS(device.substr(0, space)),
                               std::u16string(Util::Text::Trim(device.substr(space)))});
        // After the last device, end equals the size, so end + 1 has to be cut back: removing more
        // than the size is undefined.
        value.remove_prefix(std::min(end + 1, value.size()));
    }
    return {};
}

struct Entry
{
    std::u16string_view section;
    std::u16string_view key;
    Demand (*read)(HostSettings& settings, std::u16string_view value);
};

// For a number, the least and the largest value may follow the field.
#define FIELD(field, ...)                                                                                    \
    [](HostSettings& settings, std::u16string_view value)                                                    \
    { return Read(settings.field, value __VA_OPT__(, ) __VA_ARGS__); }
// A key is unique only within its section: Name stands under User and Host, AppId under Pay and
// Pictures. ListKeys names the keys in the order of this table.
constexpr Entry entries[] = {
    {u"User", u"Uid", FIELD(uid, 1)},
    {u"User", u"Account", FIELD(uin)},
    {u"User", u"Name", ReadName},
    {u"User", u"Gender", ReadGender},
    {u"User", u"Country", FIELD(country)},
    {u"User", u"Province", FIELD(province)},
    {u"User", u"City", FIELD(city)},
    {u"User", u"FromId", FIELD(fromId)},
    {u"User", u"SessionKey", FIELD(sessionKey)},
    {u"Pay", u"AppId", FIELD(payAccount.appId)},
    {u"Pay", u"OpenId", FIELD(payAccount.openId)},
    {u"Pay", u"OpenKey", FIELD(payAccount.openKey)},
    {u"Pay", u"Balance", FIELD(server.balance)},
    {u"Pay", u"FirstChargeOffer", FIELD(server.hasFirstChargeOffer)},
    {u"Pay", u"GiftSwitch", FIELD(server.giftSwitch)},
    {u"Pay", u"OldBalance", FIELD(server.oldBalance, 0, INT32_MAX)},
    {u"Pay", u"IPhone", FIELD(server.hasIPhone)},
    {u"Pictures", u"AppId", FIELD(imageCredentials.appId)},
    {u"Pictures", u"Signature", FIELD(imageCredentials.userSignature)},
    {u"Host", u"Name", FIELD(displayName)},
    {u"Host", u"Version", FIELD(version)},
    {u"Host", u"LinkMode", FIELD(linkMode, 0, 1)},
    {u"Host", u"ChannelTimeOut", FIELD(channelTimeOut, 1)},
    {u"Host", u"Room", FIELD(room, 1)},
    // To invent more people would take longer than a person waits for the room.
    {u"Host", u"People", FIELD(server.people, 0, 20'000)},
    {u"Host", u"AnswerTime", FIELD(server.answerTime, 0, 60'000)},
    {u"Host", u"Guides", FIELD(server.hasGuides)},
    {u"Audio", u"Microphones", FIELD(microphones)},
    {u"Audio", u"Speakers", FIELD(speakers)},
};
#undef FIELD

// The only names that error messages quote. Any other text may be a secret, or may control the terminal.
bool IsWord(std::u16string_view text)
{
    // Take refuses a longer key before it looks at the table, so the key of a new entry has to fit
    // in this and consist of ASCII letters and digits.
    constexpr size_t longest = 24;
    return text.size() <= longest &&
           std::ranges::all_of(text, [](char16_t c) { return c < 128 && std::isalnum(c); });
}

std::u16string ListKeys(std::u16string_view section)
{
    std::u16string keys;
    for (const Entry& entry : entries)
        if (Util::Text::EqualsNoCase(entry.section, section))
            keys.append(keys.empty() ? u"" : u", ").append(entry.key);
    return keys;
}

// What is wrong with the line; empty when it was taken.
std::u16string Take(const Util::Ini::Line& line, HostSettings& settings)
{
    if (!line.value || line.key.empty() || !IsWord(line.key))
        return u"it has to read \"Key = value\" or \"[Section]\"";
    // An empty list also means that the section is unknown. Past this check, line.section matches
    // a section of the table except for case, so the last message can quote it.
    const std::u16string keys = ListKeys(line.section);
    if (keys.empty())
        return Format(u"\"%s\" has to stand under [User], [Pay], [Pictures], [Host] or [Audio]", line.key);
    for (const Entry& entry : entries)
        if (Util::Text::EqualsNoCase(entry.section, line.section) &&
            Util::Text::EqualsNoCase(entry.key, line.key))
        {
            const Demand demand = entry.read(settings, *line.value);
            return demand.empty() ? u""
                                  : Format(u"\"%s\" in [%s] has to be %s", entry.key, entry.section, demand);
        }
    return Format(u"there is no setting \"%s\" in [%s], only %s", line.key, line.section, keys);
}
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

// Lines before the mistake have already changed the settings and are not undone. When a key comes
// twice, the later line wins.
std::u16string ReadHostSettings(std::u16string_view text, HostSettings& settings)
{
    for (const Util::Ini::Line& line : Util::Ini::Lines(text))
        if (const std::u16string mistake = Take(line, settings); !mistake.empty())
            return Format(u"line %u: %s", uint32_t(line.number), mistake);
    return {};
}
