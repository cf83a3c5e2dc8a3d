#pragma once

#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"

namespace mavu::love
{
class GetBalanceReq;
}

// Whether the server has switched to its new pay service. It is off until a room has asked, and lasts from
// room to room. A change is followed by a new balance, so what shows the currency follows OnFinanceChange.
namespace ZRPaySwitch
{
bool GetGiftSwitch();
void SetGiftSwitch(bool isOn);
// "金豆" with the switch, else "星豆".
std::u16string GetCurrencyName();
// The text of the key with "_GoldBean" or "_StarBean" after it.
std::u16string LoadCurrencyText(std::u16string_view keyStem);
} // namespace ZRPaySwitch

namespace ZRGift
{
// Signs any request that moves or shows money: with the user's pay account, under either of its two sets of
// names, and with the switch where the request has a field for it.
template <class Request>
void FillPayAccount(Request& request)
{
    using Util::Convert::Utf8FromWS;
    const auto core = ZRUtil::Core::GetCore();
    const ZRPayAccount account = core ? core->GetPayAccount() : ZRPayAccount();
    const auto appId = uint32_t(Util::Text::LeadingNumber(account.appId));
    if constexpr (requires { request.openid(); })
    {
        request.set_appid(appId);
        request.set_openid(Utf8FromWS(account.openId));
        request.set_openkey(Utf8FromWS(account.openKey));
    }
    else
    {
        request.set_auth_app_id(appId);
        request.set_auth_id(Utf8FromWS(account.openId));
        request.set_auth_key(Utf8FromWS(account.openKey));
    }
    if constexpr (requires { request.pay_flag(); })
        if (ZRPaySwitch::GetGiftSwitch())
            request.set_pay_flag(1);
}

mavu::love::GetBalanceReq MakeGetBalanceReq();

// The store's domain of that name that belongs to the signed-in account: what is remembered there about one
// wallet is not true of another.
std::u16string GetAccountDomain(std::u16string_view name);

// The user has been paid by something else than a recharge, or may have been: asks for the balance.
void OnReward();
} // namespace ZRGift
