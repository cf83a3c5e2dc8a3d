/*
 * Lists the gifts, tells clients how to show them, and carries out the giving. A gift goes from
 * Send, which checks the request, to Give, which pays for it and raises the receiver's numbers,
 * and on to Announce, which tells the clients and then the other features. Wallets belong to
 * WalletFeature, so that feature has to exist before this one is made.
 */
#include "Server/Features/Gift/GiftFeature.h"

#include "Platform/Core/Text.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Server/WebPicture.h"

#include <QByteArrayView>

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr std::pair<uint32_t, const char*> countWords[] = {
    {1, "一心一意"}, {10, "十全十美"}, {30, "想你"},      {66, "一切顺利"},
    {188, "要抱抱"}, {520, "我爱你"},  {1314, "一生一世"}};
// The levels of a gift's effect: each is for gifts worth up to so many beans.
constexpr uint32_t effectAmounts[] = {50, 200, 1000, 5000, 20'000};
constexpr char movieLayout[] =
    R"({"layoutType":"absolute","width":900,"height":720,"offsetx":0,"offsety":0})";

// Adds in 64 bits and stops at the greatest 32-bit number, so that a popular user's count does not
// start again from zero.
uint32_t Add(uint32_t number, uint64_t more)
{
    return uint32_t(std::min<uint64_t>(number + more, UINT32_MAX));
}

// The address is "/gift/picture/" and the gift's id.
Web::Reply ShowPicture(const Web::Request& request)
{
    // An address without a proper number gives 0 here, and then Find decides as for any other id.
    const Shop::Article* const article = Shop::Find(QByteArrayView(request.rest).toUInt());
    if (!article)
        return Web::NotFound();
    return Web::Picture(u"platformres:Gift/" + Util::Convert::WSFromUtf8(article->picture) + u".png");
}
} // namespace

GiftFeature::GiftFeature(RoomServer& server) : Feature(server), m_wallets(server.Get<WalletFeature>())
{
    Answer(Command::GetGiftList, &GiftFeature::GetList);
    Answer(Command::GetGiftConfig, &GiftFeature::GetConfig);
    Answer(Command::SendGift, &GiftFeature::Send);
    Serve(Web::Get, "/gift/picture/*", ShowPicture);
}

uint32_t GiftFeature::GetList(Caller& caller, const GetGiftListReq&, GetGiftListRsp& reply)
{
    Wallet& wallet = m_wallets.Of(caller.user);
    for (const Shop::Article& article : Shop::Articles())
    {
        Gift& gift = *reply.add_gifts();
        gift.set_gift_id(article.id);
        gift.set_name(std::string(article.name));
        gift.set_pic(Address("/gift/picture/" + std::to_string(article.id)));
        gift.set_price(int32_t(article.price));
        // Reading with [] adds an entry of 0 for a gift the user never had. Give therefore cannot
        // take an entry in the stock to mean that there is something in it.
        gift.set_stock(wallet.stock[article.id]);
        if (article.id == Shop::flower)
            gift.set_online_time(uint32_t(wallet.flowers.Time() / 1000));
    }
    reply.set_default_gift_id(Shop::candy);
    return ErrorCode::Success;
}

uint32_t GiftFeature::GetConfig(Caller&, const GetGiftConfigReq&, GetGiftConfigRsp& reply)
{
    GiftConfig& config = *reply.mutable_config();
    for (const auto& [count, word] : countWords)
    {
        GiftWordConfig& entry = *config.add_word_config();
        entry.set_gift_num(count);
        entry.set_gift_word(word);
    }
    for (const uint32_t amount : effectAmounts)
    {
        GiftEffectConfig& effect = *config.add_effect_config();
        effect.set_gift_max_account(amount);
        // The entry is already in the list, so its size is the level, counted from 1: up to 50
        // beans is level 1 with time 2, up to 20'000 is level 5 with time 10.
        effect.set_effect_lvl(uint32_t(config.effect_config_size()));
        effect.set_effect_time(effect.effect_lvl() * 2);
    }
    const auto addMovie =
        [&](const Shop::Article& article, uint32_t least, uint32_t most, std::string_view movie)
    {
        GiftFlashConfig& entry = *config.add_flash_config();
        entry.set_gift_id(article.id);
        entry.set_min_num(least);
        entry.set_max_num(most);
        entry.set_gift_flash_effect(
            Address(std::string("/movies/").append(movie).append("?gift=").append(article.picture)));
        entry.set_gift_flash_desc(movieLayout);
    };
    for (const Shop::Article& article : Shop::Articles())
        if (!article.movie.empty())
        {
            // Up to nine at once play the gift's own movie; from ten on all gifts share "Shower",
            // which gets the gift's picture through the address. The ranges must not overlap, so
            // that one movie fits each number. Gifts without a movie get neither entry.
            addMovie(article, 1, 9, article.movie);
            addMovie(article, 10, 9999, "Shower");
        }
    return ErrorCode::Success;
}

// Empty while the web server does not run.
std::string GiftFeature::Address(std::string_view path) const
{
    return m_server.web.Port() ? m_server.web.Url(path) : "";
}

uint32_t GiftFeature::Send(Visitor& visitor, const SendGiftReq& request, SendGiftRsp& reply)
{
    if (!m_wallets.IsPayAccountOf(visitor.user, request))
        return ErrorCode::SignInExpired;
    if (request.uid() != visitor.user.Uid() || !Shop::Find(request.gift_id()))
        return Refusal::BadRequest;
    User* const receiver = m_server.FindUser(request.to_uid());
    if (!receiver)
        return Refusal::NoSuchUser;
    const ComboReq* const combo = request.has_combo_req() ? &request.combo_req() : nullptr;
    // The end of a combo comes as a request for 0 gifts. Give would refuse that number, so it is
    // skipped, and the reply just reports the wallet.
    const bool onlyEndsCombo = combo && combo->combo_over() && !request.number();
    if (!onlyEndsCombo)
        if (const uint32_t refusal =
                Give(visitor.user, *receiver, request.gift_id(), request.number(), combo))
            return refusal;

    // Read after Give, so that the balance and the stock are those left after the gift.
    Wallet& wallet = m_wallets.Of(visitor.user);
    reply.set_balance(wallet.balance);
    GiftStore& left = *reply.mutable_gift_store();
    left.set_gift_id(request.gift_id());
    left.set_store(wallet.stock[request.gift_id()]);
    left.set_online_time(request.gift_id() == Shop::flower ? uint32_t(wallet.flowers.Time()) : 0);
    return ErrorCode::Success;
}

// Takes the gifts from the stock first, then from the flower bed, and buys the rest. All refusals
// come before the first change, so a gift is given whole or not at all.
uint32_t GiftFeature::Give(User& giver, User& receiver, uint32_t giftId, uint32_t count,
                           const ComboReq* combo)
{
    const Shop::Article* const article = Shop::Find(giftId);
    if (!article || !count || &giver == &receiver)
        return Refusal::BadRequest;
    // The receiver has to sit in the giver's room, on a guest's seat or the host's.
    if (!giver.room || !giver.room->SeatOf(receiver.Uid()))
        return Refusal::NotNow;

    Wallet& wallet = m_wallets.Of(giver);
    const auto stocked = wallet.stock.find(giftId);
    const uint32_t fromStock = stocked == wallet.stock.end() ? 0 : std::min(count, stocked->second);
    // For 10 flowers with 3 in stock and 2 to pick, fromStock is 3, picked is min(7, 2) = 2, and 5
    // remain to be bought. Other gifts have nothing to pick.
    const uint32_t picked = giftId == Shop::flower ? std::min(count - fromStock, wallet.flowers.Count()) : 0;
    const uint64_t bought = count - fromStock - picked;
    // A price of 0 means that the gift cannot be bought, not that it is free: without this check
    // the missing ones would cost nothing.
    if (bought && !article->price)
        return ErrorCode::StockTooLow;
    // The last step that can fail, so it comes before the stock and the flowers are touched.
    if (!m_wallets.Spend(giver, bought * article->price))
        return ErrorCode::BalanceTooLow;
    // Also keeps the iterator from being used when the stock has no entry, as fromStock is 0 then.
    if (fromStock)
        stocked->second -= fromStock;
    wallet.flowers.Pick(picked);

    // The worth counts all the gifts, also those from the stock, and at least 1 for each: ten
    // gifts without a price are worth 10.
    const Present gift{giver, receiver, uint64_t(std::max(article->price, 1u)) * count, giftId, count};
    receiver.profile.set_gift_amount(Add(receiver.profile.gift_amount(), count));
    receiver.profile.set_popularity(Add(receiver.profile.popularity(), gift.worth));
    receiver.Touch();
    // Comes after the receiver's numbers are raised, since the push carries them.
    Announce(*giver.room, gift, combo);
    return ErrorCode::Success;
}

// The push has the names that the server knows, and not the giver's pay account.
void GiftFeature::Announce(Room& room, const Present& gift, const ComboReq* combo)
{
    SendGiftPush push;
    SendGiftReq& record = *push.mutable_send_gift_req();
    record.set_room_id(room.Id());
    record.set_uid(gift.giver.Uid());
    record.set_to_uid(gift.receiver.Uid());
    record.set_sender(gift.giver.profile.name());
    record.set_receiver(gift.receiver.profile.name());
    record.set_gift_id(gift.giftId);
    record.set_number(gift.count);
    record.set_openid("");
    record.set_openkey("");
    record.set_appid(0);
    if (combo)
        *record.mutable_combo_req() = *combo;
    *push.mutable_to_user_info() = gift.receiver.Numbers();
    m_server.Push(room, Push::SendGift, push);
    // After the push, so the gift goes out to the room before anything the features send because
    // of it, such as a new level.
    m_server.Tell(&Feature::OnGift, room, gift);
}

// A flower is ten seconds from ready, so that it is seen to grow.
void GiftFeature::PrepareUser(User& user)
{
    Wallet& wallet = m_wallets.Of(user);
    wallet.stock[Shop::kiss] = 3;
    // Three growing times less 10'000 milliseconds: two flowers can be picked at once, and the
    // third soon after.
    wallet.flowers.SetTime(3 * FlowerBed::timeOfOne - 10'000);
}
} // namespace Server
