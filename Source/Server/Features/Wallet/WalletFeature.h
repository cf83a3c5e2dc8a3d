#pragma once

#include "Server/Feature.h"
#include "Server/Features/Wallet/Wallet.h"
#include "VUdod_old/Protocol/gift.pb.h"

namespace Server
{
// Everybody's wallet, and the only two ways by which beans move. Whatever costs something goes like this:
//
//     WalletFeature& wallets = m_server.Get<WalletFeature>();
//     if (!wallets.IsPayAccountOf(caller.user, request))
//         return ErrorCode::SignInExpired;
//     …all other reasons to refuse…
//     if (!wallets.Spend(caller.user, price))
//         return ErrorCode::BalanceTooLow;
class WalletFeature final : public Feature
{
public:
    explicit WalletFeature(RoomServer& server);

    // Empty at first.
    Wallet& Of(const User& user) { return m_wallets[user.Uid()]; }

    // For a page: the user's name and balance, and the currency, which is what the beans are called.
    Web::Values Describe(const User& user);

    // False, and nothing has changed, when the balance is too low or would be too high for its 32 bits.
    [[nodiscard]] bool Spend(User& user, uint64_t beans);
    bool Credit(const User& user, uint64_t beans);
    // A simulated person recharges what is missing for a price.
    void Provide(const User& person, uint64_t price);

    // Takes any request that carries a pay account. The fields are named in one of two ways.
    template <class Request>
    bool IsPayAccountOf(const User& user, const Request& request) const
    {
        if constexpr (requires { request.openid(); })
            return IsPayAccountOf(user, request.appid(), request.openid(), request.openkey());
        else
            return IsPayAccountOf(user, request.auth_app_id(), request.auth_id(), request.auth_key());
    }

    void OnEnter(Room& room, User& user) override;
    void OnLeave(Room& room, User& user) override;
    void PrepareUser(User& user) override;

private:
    bool IsPayAccountOf(const User& user, uint32_t appId, std::string_view id, std::string_view key) const;
    uint32_t GetBalance(Caller& caller, const mavu::love::GetBalanceReq& request,
                        mavu::love::GetBalanceRsp& reply);

    std::unordered_map<uint64_t, Wallet> m_wallets; // by uid
};
} // namespace Server
