// How the simulated people play the truth game: they bid, ask and answer whoever leads, and their host sells
// one guest after the introductions.
#include "Server/Features/TruthActGame/TruthActGameFeature.h"

#include "Server/Features/BigScreen/BigScreenFeature.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Features/TruthActGame/Library.h"
#include "Server/Features/Wallet/WalletFeature.h"

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr uint32_t priceStep = 10;
// More than a newcomer has, and no more than the smallest recharge brings.
constexpr uint32_t priceThatWinsForAClient = 30;

constexpr std::string_view answersToAnything[] = {"这个问题好犀利……等下台了我悄悄告诉你",
                                                  "说真心话，我还是头一回被人这么问",
                                                  "让我想想……答案和你猜的差不多"};

// The third auction of an evening, and each fourth from then on.
bool FindsNoBidder(size_t auction) { return auction % 4 == 3; }

std::string_view AnswerTo(Crowd& crowd, std::string_view question)
{
    const auto library = Library::Entries();
    const auto known = std::ranges::find(library, question, &Library::Entry::question);
    return known != library.end() ? known->answer : crowd.Pick(answersToAnything);
}

std::string SeatName(const Room& room, uint64_t guest)
{
    return std::to_string(room.SeatOf(guest)->seat_no()) + "号嘉宾";
}
} // namespace

void TruthActGameFeature::Play(Crowd& crowd)
{
    Game& game = GameOf(crowd.room);
    if (const Guest* const guest = game.OnSale())
        LetPeopleBid(crowd, *guest);
    for (const Guest& guest : game.state.user_list())
        LetPeopleTalk(crowd, guest, ++game.secondsInState[guest.uid()]);

    if (crowd.room.Host() != crowd.Host().Uid() || crowd.room.Stage() != STAGE_INTRO)
        return;
    if (Guest* const guest = game.Find(game.state.cur_uid()))
        Lead(crowd, *guest, game.secondsInState[guest->uid()]);
    else if (!game.hasHostSold && !m_server.Get<BigScreenFeature>().HoldsStage(crowd))
        Open(crowd);
}

bool TruthActGameFeature::HoldsStage(Crowd& crowd)
{
    const Game& game = GameOf(crowd.room);
    return crowd.room.Stage() == STAGE_INTRO && (!game.hasHostSold || game.state.cur_uid());
}

// --- The people

void TruthActGameFeature::LetPeopleBid(Crowd& crowd, const Guest& guest)
{
    auto& wallets = m_server.Get<WalletFeature>();
    // Bidders may have spent their beans since: they are given what they bid.
    for (const TruthActAuctionUser& bid : guest.auction_list())
        if (crowd.IsOwn(bid.uid()))
            wallets.Provide(*m_server.FindUser(bid.uid()), bid.price());

    const auto& best =
        guest.auction_list().empty() ? TruthActAuctionUser::default_instance() : guest.auction_list(0);
    const bool hasClientWon = !crowd.IsOwn(best.uid()) && best.price() >= priceThatWinsForAClient;
    if (hasClientWon || FindsNoBidder(GameOf(crowd.room).auctions) || !crowd.Happens(Rhythm::bid))
        return;
    const User* const bidder = crowd.Somebody();
    if (!bidder || bidder->Uid() == guest.uid() || bidder->Uid() == best.uid())
        return;
    const uint32_t price = best.price() + priceStep;
    wallets.Provide(*bidder, price);
    Bid(crowd.room, *bidder, guest.uid(), price);
}

void TruthActGameFeature::LetPeopleTalk(Crowd& crowd, const Guest& guest, int64_t seconds)
{
    if (guest.state() == TRUTH_ACT_STATE_ASKING && seconds == Rhythm::question)
    {
        const User& winner = *m_server.FindUser(guest.ask_list(0).uid());
        if (crowd.IsOwn(winner.Uid()) && crowd.room.Has(winner.Uid()))
            Ask(crowd.room, winner, guest.uid(), std::string(crowd.Pick(Library::Entries()).question));
    }
    else if (guest.state() == TRUTH_ACT_STATE_ASKED && seconds == Rhythm::answer && crowd.IsOwn(guest.uid()))
        m_server.Get<ChatFeature>().Say(*m_server.FindUser(guest.uid()),
                                        AnswerTo(crowd, guest.ask_list(0).question()));
}

// --- Their host

// A client on a seat is sold first, and after that has the same chance as the others.
void TruthActGameFeature::Open(Crowd& crowd)
{
    Room& room = crowd.room;
    Game& game = GameOf(room);
    game.hasHostSold = true;
    std::vector<uint64_t> guests;
    for (const VipUser& seat : room.Dating().vip_users())
        if (room.IsGuest(seat.uid()))
            guests.push_back(seat.uid());
    if (guests.empty())
        return;
    const auto newcomer = std::ranges::find_if(
        guests, [&](uint64_t uid) { return !crowd.IsOwn(uid) && !game.soldClients.contains(uid); });
    const uint64_t uid =
        newcomer != guests.end() ? *game.soldClients.insert(*newcomer).first : crowd.Pick(guests);
    PutOnSale(room, uid);
    m_server.Get<ChatFeature>().Say(crowd.Host(),
                                    "真心话时间！想问" + SeatName(room, uid) + "一个问题的朋友请出价");
}

void TruthActGameFeature::Lead(Crowd& crowd, Guest& guest, int64_t seconds)
{
    Room& room = crowd.room;
    const uint64_t uid = guest.uid();
    const auto say = [&](const std::string& line) { m_server.Get<ChatFeature>().Say(crowd.Host(), line); };
    const auto end = [&](const std::string& line)
    {
        say(line);
        Operate(room, uid, TRUTH_ACT_OP_END);
    };
    switch (guest.state())
    {
    case TRUTH_ACT_STATE_SELLING:
        if (!IsTimeUp(guest))
            break;
        if (guest.auction_list().empty())
            return end("没有人出价，" + SeatName(room, uid) + "的秘密保住了");
        // Only the simulated host closes the sale before selling. Closing stops the countdown, by which a
        // client who leads ends the auction.
        GameOf(room).Move(guest, TRUTH_ACT_STATE_SALE_CLOSED);
        return Announce(room);
    case TRUTH_ACT_STATE_SALE_CLOSED:
        if (seconds < Rhythm::lastCall)
            break;
        if (Sell(room, guest) != ErrorCode::Success)
            return end("这一轮没有成交，我们继续");
        return say("成交！请" + guest.ask_list(0).name() + "提问");
    case TRUTH_ACT_STATE_ASKING:
        if (seconds >= Rhythm::questionOfAClient || !room.Has(guest.ask_list(0).uid()))
            end("没有等到问题，我们继续");
        break;
    case TRUTH_ACT_STATE_ASKED:
        if (seconds >= (crowd.IsOwn(uid) ? Rhythm::answer : Rhythm::answerOfAClient) + Rhythm::applause)
            Operate(room, uid, TRUTH_ACT_OP_QUESTION_FINISHED);
        break;
    default:
        if (seconds >= Rhythm::applause)
            end("谢谢" + SeatName(room, uid) + "的真心话");
    }
}
} // namespace Server
