#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

std::u16string ZRUserTexts::GetNickOrDefault(IZRUser& user)
{
    const std::u16string nick(Util::Text::Trim(user.GetNick()));
    return nick.empty() ? Format(KZLoadString(u"DefaultUser", u"platform"), user.GetUid()) : nick;
}

std::u16string ZRUserTexts::GetOrigin(const std::u16string& country, const std::u16string& province,
                                      const std::u16string& city)
{
    const auto word = [](std::u16string_view key) { return KZLoadString(key, u"platform"); };
    if (country.empty())
        return word(u"Alien") + u"/" + word(u"Martian");
    return (country == word(u"China") ? u"" : country) + province + city;
}
