#include "Server/Features/Pay/PayFeature.h"

#include "Server/Demo.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"

#include <QJsonObject>
#include <QUuid>

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr uint32_t leastAmount = 30;
constexpr uint32_t mostAmount = 200'000;
constexpr size_t ordersKept = 16;

// The first-charge pack. FirstChargeGift.xml names the same gifts.
constexpr uint32_t packPrice = 30;
constexpr std::pair<uint32_t, uint32_t> packGifts[] = {
    {Shop::candy, 10}, {Shop::balloon, 5}, {Shop::teddy, 1}};

Web::Reply Result(uint32_t code, const QJsonObject& result = {})
{
    return Web::Json({{"retcode", qint64(code)}, {"result", result}});
}

// The recharge activity runs in the side room; in the main room the lottery has that place.
uint32_t GetActivity(Caller& caller, const GetActInfoReq& request, GetActInfoRsp& reply)
{
    constexpr uint32_t chargeActivity = 3;
    const Room* const room = caller.user.room;
    if (!room)
        return Refusal::NotInRoom;
    const bool isRunning = request.act_id() == chargeActivity && room->ShowNo() == Demo::sideRoom;
    reply.mutable_act_info()->set_value_1(0);
    reply.mutable_act_info()->set_status(isRunning ? ACT_RUNNING : ACT_NONE);
    return ErrorCode::Success;
}
} // namespace

PayFeature::PayFeature(RoomServer& server) : Feature(server), m_wallets(server.Get<WalletFeature>())
{
    Answer(Command::GetUinSkey, &PayFeature::GetKey);
    Serve(Web::Get, "/vq_pay_v2", &PayFeature::ShowPayPage);
    Serve(Web::Post, "/pay/order", &PayFeature::PayOrder);

    Serve(Web::Get, "/pay/switch", &PayFeature::ShowSwitch);
    Serve(Web::Get, "/pay/transfer", &PayFeature::Transfer);

    Answer(Command::GetUserLabel, &PayFeature::GetLabel);
    Answer(Command::FirstChargeGift, &PayFeature::DecideOnPack);
    Answer(Command::GetActInfo, GetActivity);
    Serve(Web::Get, "/activity/charge", &PayFeature::ShowActivity);
}

void PayFeature::PrepareUser(User& user)
{
    Wallet& wallet = m_wallets.Of(user);
    wallet.hasFirstChargeRight = m_server.settings.hasFirstChargeOffer;
    wallet.oldBalance = m_server.settings.oldBalance;
}

// --- Recharging

uint32_t PayFeature::GetKey(Caller& caller, const GetUinSkeyReq& request, GetUinSkeyResp& reply)
{
    if (!m_wallets.IsPayAccountOf(caller.user, request))
        return ErrorCode::SignInExpired;
    const Credentials& credentials = *m_server.CredentialsOf(caller.user.Uid());
    reply.set_uin(credentials.account);
    reply.set_skey(credentials.sessionKey);
    return ErrorCode::Success;
}

Web::Reply PayFeature::ShowPayPage(const Web::Request& request, User& user)
{
    std::deque<Order>& orders = m_orders[user.Uid()];
    if (orders.size() == ordersKept)
        orders.pop_front();
    // Nobody can guess the id, so no other page can pay in the user's name.
    const Order& order =
        orders.emplace_back(QUuid::createUuid().toString(QUuid::Id128).toStdString(),
                            request.Value("list") == std::to_string(packPrice) ? packPrice : mostAmount);

    Web::Values texts = m_wallets.Describe(user);
    texts.insert({{"order", order.id},
                  {"least", std::to_string(leastAmount)},
                  {"most", std::to_string(order.most)},
                  {"sandbox", request.Value("sandbox") == "true" ? "" : "hidden"},
                  {"banner", request.Value("show_header") == "true" ? "" : "hidden"}});
    return Web::Page("Pay/Recharge.html", texts);
}

// An order that is sent again gets its receipt again.
Web::Reply PayFeature::PayOrder(const Web::Request& request, User& user)
{
    std::deque<Order>& orders = m_orders[user.Uid()];
    const auto order = std::ranges::find(orders, request.Value("order"), &Order::id);
    if (order == orders.end())
        return Result(Refusal::NotOffered);
    if (!order->paid)
    {
        const uint32_t amount = QByteArrayView(request.Value("amount")).toUInt();
        if (amount < leastAmount || amount > order->most || !m_wallets.Credit(user, amount))
            return Result(Refusal::BadRequest);
        order->paid = amount;
    }
    return Result(ErrorCode::Success,
                  {{"amount", qint64(order->paid)}, {"balance", qint64(m_wallets.Of(user).balance)}});
}

// --- The old balance

Web::Reply PayFeature::ShowSwitch(const Web::Request&, User& user)
{
    const Wallet& wallet = m_wallets.Of(user);
    return Result(ErrorCode::Success, {{"gift_switch", int(m_server.settings.giftSwitch)},
                                       {"is_ios", int(m_server.settings.hasIPhone)},
                                       {"is_transfered", int(wallet.isOldBalanceMoved)},
                                       {"balance", qint64(wallet.oldBalance)}});
}

// The balance goes into the same wallet, whichever client is named. "is_transfered" tells the state before
// the request, so 0 means that the balance has been moved now.
Web::Reply PayFeature::Transfer(const Web::Request& request, User& user)
{
    Wallet& wallet = m_wallets.Of(user);
    const std::string& client = request.Value("client");
    if (!m_server.settings.giftSwitch || (client != "1" && client != "2") || wallet.isOldBalanceMoved ||
        !m_wallets.Credit(user, wallet.oldBalance))
        return Result(Refusal::NotNow,
                      {{"transfor_balance", 0}, {"is_transfered", int(wallet.isOldBalanceMoved)}});
    wallet.isOldBalanceMoved = true;
    return Result(ErrorCode::Success,
                  {{"transfor_balance", qint64(std::exchange(wallet.oldBalance, 0))}, {"is_transfered", 0}});
}

// --- The offers

uint32_t PayFeature::GetLabel(Caller& caller, const GetUserLabelReq& request, GetUserLabelRsp& reply)
{
    if (request.uid() != caller.user.Uid())
        return Refusal::BadRequest;
    reply.set_value_1(0);
    reply.mutable_user_label()->set_has_first_charge_right(m_wallets.Of(caller.user).hasFirstChargeRight);
    return ErrorCode::Success;
}

uint32_t PayFeature::DecideOnPack(Caller& caller, const FirstChargeGiftReq& request)
{
    if (!m_wallets.IsPayAccountOf(caller.user, request))
        return ErrorCode::SignInExpired;
    Wallet& wallet = m_wallets.Of(caller.user);
    if (!wallet.hasFirstChargeRight)
        return Refusal::NotNow;
    if (!request.give_up())
    {
        if (!m_wallets.Spend(caller.user, packPrice))
            return ErrorCode::BalanceTooLow;
        for (const auto& [giftId, count] : packGifts)
            wallet.stock[giftId] += count;
    }
    wallet.hasFirstChargeRight = false;
    return ErrorCode::Success;
}

Web::Reply PayFeature::ShowActivity(const Web::Request&, User& user)
{
    return Web::Page("Pay/Activity.html", m_wallets.Describe(user));
}
} // namespace Server
