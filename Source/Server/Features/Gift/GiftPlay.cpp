#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"

using namespace mavu::love;

namespace Server
{
namespace
{
// The prices of gifts that people give all the time, and of gifts that they give to be noticed.
constexpr uint32_t dearestSmallGift = 20;
constexpr uint32_t cheapestGreatGift = 99;
constexpr uint32_t dearestGreatGift = 2000;
constexpr uint32_t usualCounts[] = {1, 1, 1, 1, 1, 10, 10, 30};

uint32_t PickGift(Crowd& crowd, uint32_t leastPrice, uint32_t mostPrice)
{
    std::vector<uint32_t> gifts;
    for (const Shop::Article& article : Shop::Articles())
        if (article.price >= leastPrice && article.price <= mostPrice)
            gifts.push_back(article.id);
    return crowd.Pick(gifts);
}

struct Pair
{
    User* giver;
    User* receiver;
};
// Somebody of the crowd, and somebody else on a seat, who may be a client. Each is null when there is nobody.
Pair PickPair(Crowd& crowd, RoomServer& server)
{
    User* const giver = crowd.Somebody();
    std::vector<uint64_t> seated;
    for (const VipUser& seat : crowd.room.Dating().vip_users())
        if (giver && seat.uid() && seat.uid() != giver->Uid())
            seated.push_back(seat.uid());
    return {giver, seated.empty() ? nullptr : server.FindUser(crowd.Pick(seated))};
}
} // namespace

uint32_t GiftFeature::Treat(User& person, User& receiver, uint32_t giftId, uint32_t count,
                            const ComboReq* combo)
{
    if (const Shop::Article* const article = Shop::Find(giftId))
        m_wallets.Provide(person, uint64_t(article->price) * count);
    return Give(person, receiver, giftId, count, combo);
}

void GiftFeature::PreparePerson(Crowd& crowd, User& user)
{
    m_wallets.Of(user).flowers.SetTime(crowd.Roll(FlowerBed::most * FlowerBed::timeOfOne));
}

void GiftFeature::Play(Crowd& crowd)
{
    const auto [giver, receiver] = PickPair(crowd, m_server);
    if (!receiver)
        return;
    if (crowd.Happens(Rhythm::greatGift))
        crowd.AfterTheResult([this, &crowd] { GiveGreatGift(crowd); });
    else if (crowd.Happens(Rhythm::flowers))
        Give(*giver, *receiver, Shop::flower, m_wallets.Of(*giver).flowers.Count());
    else if (crowd.Happens(Rhythm::combo))
    {
        ComboReq combo;
        combo.set_combo_seq(++m_combos);
        combo.set_combo_gift_id(PickGift(crowd, 1, dearestSmallGift));
        PlayCombo(crowd, *giver, *receiver, combo, 2 + crowd.Roll(3));
    }
    else if (crowd.Happens(Rhythm::smallGift))
    {
        const uint32_t gift = PickGift(crowd, 1, dearestSmallGift);
        Treat(*giver, *receiver, gift, crowd.Pick(usualCounts));
    }
}

void GiftFeature::GiveGreatGift(Crowd& crowd)
{
    const auto [giver, receiver] = PickPair(crowd, m_server);
    if (receiver)
        Treat(*giver, *receiver, PickGift(crowd, cheapestGreatGift, dearestGreatGift), 1);
}

// Sends a combo as a client does: the first click at once, then each second the clicks that came meanwhile.
void GiftFeature::PlayCombo(Crowd& crowd, User& person, User& receiver, ComboReq step, size_t stepsLeft)
{
    const uint32_t clicks = step.combo_total_count() ? 2 + uint32_t(crowd.Roll(4)) : 1;
    step.set_combo_gift_number(clicks);
    step.set_combo_times(clicks);
    step.set_combo_total_count(step.combo_total_count() + clicks);
    step.set_combo_over(stepsLeft == 0);
    if (Treat(person, receiver, step.combo_gift_id(), clicks, &step) == ErrorCode::Success && stepsLeft)
        crowd.After(1, [=, this, &crowd, &person, &receiver]
                    { PlayCombo(crowd, person, receiver, step, stepsLeft - 1); });
}
} // namespace Server
