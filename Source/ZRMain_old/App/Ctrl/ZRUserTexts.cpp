#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

bool ZRUserTexts::IsKnown(IZRUser& user, ZRUserLevel level)
{
    return user.GetSeq(level) || user.GetDataSeq();
}

std::u16string ZRUserTexts::GetNickOrDefault(IZRUser& user)
{
    const std::u16string nick(Util::Text::Trim(user.GetNick()));
    return nick.empty() ? Format(KZLoadString(u"DefaultUser"), user.GetUid()) : nick;
}

std::u16string ZRUserTexts::GetGuestName(IZRSeat& seat, const std::u16string& nick)
{
    std::u16string number = Format(KZLoadString(u"VipNumFormat"), seat.GetId());
    // The dot separates number and nick, so it goes if there is no nick.
    if (nick.empty() && number.ends_with(u'·'))
        number.pop_back();
    return number + nick;
}

std::u16string ZRUserTexts::GetOrigin(const std::u16string& country, const std::u16string& province,
                                      const std::u16string& city)
{
    if (country.empty())
        return KZLoadString(u"Alien") + u"/" + KZLoadString(u"Martian");
    return (country == KZLoadString(u"China") ? u"" : country) + province + city;
}
