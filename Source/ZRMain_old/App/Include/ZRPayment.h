#pragma once

#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"

namespace mavu::love
{
class GetBalanceReq;
}

// Whether the server uses its new pay service: off until a room has asked, then kept from room to room. A
// change is followed by a new balance, so views that show the currency follow OnFinanceChange.
namespace ZRPaySwitch
{
bool GetGiftSwitch();
void SetGiftSwitch(bool isOn);
// "金豆" if the switch is on, else "星豆".
std::u16string GetCurrencyName();
// The text of the key with "_GoldBean" or "_StarBean" after it.
std::u16string LoadCurrencyText(std::u16string_view keyStem);
} // namespace ZRPaySwitch

namespace ZRGift
{
// Adds the user's pay account to a request about money. Such requests have one of two sets of names for the
// account's fields, and some have a field for the switch.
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

// The store's domain of that name for the signed-in account, because accounts have different wallets.
std::u16string GetAccountDomain(std::u16string_view name);

// The balance has grown, or may have, by something else than a recharge: fetches the new balance.
void OnReward();
} // namespace ZRGift
