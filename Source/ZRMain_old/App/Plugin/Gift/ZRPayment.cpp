#include "ZRMain_old/App/Include/ZRPayment.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Include/IZRGift.h"

namespace
{
bool giftSwitch = false;
}

bool ZRPaySwitch::GetGiftSwitch() { return giftSwitch; }

void ZRPaySwitch::SetGiftSwitch(bool isOn) { giftSwitch = isOn; }

std::u16string ZRPaySwitch::GetCurrencyName() { return LoadCurrencyText(u"Currency"); }

std::u16string ZRPaySwitch::LoadCurrencyText(std::u16string_view keyStem)
{
    return KZLoadString(std::u16string(keyStem) + (giftSwitch ? u"_GoldBean" : u"_StarBean"));
}

mavu::love::GetBalanceReq ZRGift::MakeGetBalanceReq()
{
    mavu::love::GetBalanceReq request;
    FillPayAccount(request);
    return request;
}

std::u16string ZRGift::GetAccountDomain(std::u16string_view name)
{
    return Format(u"%s %llu", name, ZRUtil::Core::GetSelfUin());
}

void ZRGift::OnReward()
{
    if (const auto pack = Util::Core::GetService<IZRFirstChargeMgr>())
        pack->OnReward();
    if (const auto gifts = Util::Core::GetService<IZRGift>())
        gifts->RequestBalance();
}
