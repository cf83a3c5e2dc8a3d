#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileForm.h"

#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"

ZRProfileForm ZRProfileForm::Of(IZRUser& user)
{
    return {.nick = ZRUserTexts::GetNickOrDefault(user),
            .gender = user.GetGender(),
            .birthYear = user.GetBirthYear(),
            .birthMonth = user.GetBirthMonth(),
            .birthDay = user.GetBirthDay(),
            .country = user.GetAddrCountry(),
            .province = user.GetAddrProvince(),
            .city = user.GetAddrCity(),
            .height = user.GetHeight(),
            .weight = user.GetWeight(),
            .heIs = user.GetDeclarationHeIs(),
            .wants = user.GetDeclarationWant(),
            .together = user.GetDeclarationTogether()};
}

void ZRProfileForm::WriteTo(IZRUserModify& profile) const
{
    profile.EditNick(nick);
    profile.EditGender(gender);
    profile.EditBirthYear(birthYear);
    profile.EditBirthMonth(birthMonth);
    profile.EditBirthDay(birthDay);
    profile.EditAddrCountry(country);
    profile.EditAddrProvince(province);
    profile.EditAddrCity(city);
    profile.EditHeight(height);
    profile.EditWeight(weight);
    profile.EditDeclarationHeIs(heIs);
    profile.EditDeclarationWant(wants);
    profile.EditDeclarationTogether(together);
}
