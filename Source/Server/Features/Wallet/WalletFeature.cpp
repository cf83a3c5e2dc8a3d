#include "Server/Features/Wallet/WalletFeature.h"

using namespace mavu::love;

namespace Server
{
WalletFeature::WalletFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetBalance, &WalletFeature::GetBalance);
    Answer(Command::GetTruthActBalance, &WalletFeature::GetBalance);
}

Web::Values WalletFeature::Describe(const User& user)
{
    return {{"name", user.profile.name()},
            {"balance", std::to_string(Of(user).balance)},
            {"currency", m_server.settings.giftSwitch ? "金豆" : "星豆"}};
}

bool WalletFeature::Spend(User& user, uint64_t beans)
{
    Wallet& wallet = Of(user);
    if (beans > wallet.balance)
        return false;
    wallet.balance -= uint32_t(beans);
    wallet.spent += beans;
    if (beans)
        m_server.Tell(&Feature::OnSpend, user, beans);
    return true;
}

bool WalletFeature::Credit(const User& user, uint64_t beans)
{
    Wallet& wallet = Of(user);
    if (beans > UINT32_MAX - wallet.balance)
        return false;
    wallet.balance += uint32_t(beans);
    wallet.credited += beans;
    return true;
}

void WalletFeature::Provide(const User& person, uint64_t price)
{
    if (const uint32_t balance = Of(person).balance; balance < price)
        Credit(person, price - balance);
}

bool WalletFeature::IsPayAccountOf(const User& user, uint32_t appId, std::string_view id,
                                   std::string_view key) const
{
    const Credentials* const known = m_server.CredentialsOf(user.Uid());
    return known && !key.empty() && known->payAppId == std::to_string(appId) && known->payOpenId == id &&
           known->payOpenKey == key;
}

uint32_t WalletFeature::GetBalance(Caller& caller, const GetBalanceReq& request, GetBalanceRsp& reply)
{
    if (!IsPayAccountOf(caller.user, request))
        return ErrorCode::SignInExpired;
    reply.set_balance(Of(caller.user).balance);
    return ErrorCode::Success;
}

void WalletFeature::OnEnter(Room&, User& user) { Of(user).flowers.LetGrow(true); }

void WalletFeature::OnLeave(Room&, User& user) { Of(user).flowers.LetGrow(false); }

void WalletFeature::PrepareUser(User& user) { Of(user).balance = m_server.settings.balance; }
} // namespace Server
