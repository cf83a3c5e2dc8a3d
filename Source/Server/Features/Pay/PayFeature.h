#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/activity.pb.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <deque>

namespace Server
{
class WalletFeature;

// Brings beans into a wallet: by the pay page, and from the old balance. Also has the two offers that lead to
// the pay page. All of it is play money.
class PayFeature final : public Feature
{
public:
    explicit PayFeature(RoomServer& server);

    void PrepareUser(User& user) override;

private:
    struct Order
    {
        std::string id;
        uint32_t most;
        uint32_t paid = 0;
    };

    uint32_t GetKey(Caller& caller, const mavu::love::GetUinSkeyReq& request,
                    mavu::love::GetUinSkeyResp& reply);
    // Each load of the page is a new order, which can be paid once.
    Web::Reply ShowPayPage(const Web::Request& request, User& user);
    Web::Reply PayOrder(const Web::Request& request, User& user);

    Web::Reply ShowSwitch(const Web::Request&, User& user);
    Web::Reply Transfer(const Web::Request& request, User& user);

    uint32_t GetLabel(Caller& caller, const mavu::love::GetUserLabelReq& request,
                      mavu::love::GetUserLabelRsp& reply);
    uint32_t DecideOnPack(Caller& caller, const mavu::love::FirstChargeGiftReq& request);
    Web::Reply ShowActivity(const Web::Request&, User& user);

    WalletFeature& m_wallets;
    std::unordered_map<uint64_t, std::deque<Order>> m_orders; // the latest ones, by uid
};
} // namespace Server
