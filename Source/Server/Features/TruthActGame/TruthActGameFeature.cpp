#include "Server/Features/TruthActGame/TruthActGameFeature.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Text.h"
#include "Server/Features/TruthActGame/Library.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Server/Rights.h"

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr size_t longestQuestion = 50; // UTF-16 units

// Removes the user from the list. True when the user was in it.
template <class Entry>
bool RemoveUser(google::protobuf::RepeatedPtrField<Entry>& list, uint64_t uid)
{
    const auto found = std::ranges::find(list, uid, &Entry::uid);
    if (found == list.end())
        return false;
    list.erase(found);
    return true;
}

uint32_t GetQuestions(Caller&, const GetQuestionsListReq& request, GetQuestionsListRsp& reply)
{
    const auto library = Library::Entries();
    reply.set_total_count(uint32_t(library.size()));
    for (size_t i = request.start(); i < library.size() && i - request.start() < request.limit(); ++i)
        reply.add_questions(std::string(library[i].question));
    return ErrorCode::Success;
}
} // namespace

TruthActGameFeature::TruthActGameFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetTruthActInfo, &TruthActGameFeature::GetState);
    Answer(Command::SetGameModel, &TruthActGameFeature::SetMode);
    Answer(Command::AdminTruthAct, &TruthActGameFeature::TakeOperation);
    Answer(Command::AddTruthActPrice, &TruthActGameFeature::TakeBid);
    Answer(Command::SubmitQuestion, &TruthActGameFeature::TakeQuestion);
    Answer(Command::GetQuestionsList, GetQuestions);
}

// --- The commands

uint32_t TruthActGameFeature::GetState(Visitor& visitor, const GetTruthActInfoReq&, GetTruthActInfoRsp& reply)
{
    *reply.mutable_truth_act_info() = StateOf(visitor.room);
    return ErrorCode::Success;
}

// Clients ask for the mode just before they put a guest on the screen. That has no effect yet: the mode
// changes with the guest.
uint32_t TruthActGameFeature::SetMode(Visitor& visitor, const SetGameModelReq& request,
                                      SetGameModelRsp& reply)
{
    if (const uint32_t refusal = CheckIsHost(visitor))
        return refusal;
    if (StateOf(visitor.room).cur_uid())
        visitor.room.SetGameModel(request.game_model());
    *reply.mutable_dating_info() = visitor.room.Dating();
    return ErrorCode::Success;
}

uint32_t TruthActGameFeature::TakeOperation(Visitor& visitor, const AdminTruthActReq& request,
                                            GetTruthActInfoRsp& reply)
{
    if (const uint32_t refusal = CheckIsHost(visitor))
        return refusal;
    const uint32_t code = Operate(visitor.room, request.uid(), request.op());
    *reply.mutable_truth_act_info() = StateOf(visitor.room);
    return code;
}

uint32_t TruthActGameFeature::TakeBid(Visitor& visitor, const AddTruthActPriceReq& request,
                                      GetTruthActInfoRsp& reply)
{
    if (!m_server.Get<WalletFeature>().IsPayAccountOf(visitor.user, request))
        return ErrorCode::SignInExpired;
    const uint32_t code = Bid(visitor.room, visitor.user, request.uid(), request.price());
    *reply.mutable_truth_act_info() = StateOf(visitor.room);
    return code;
}

uint32_t TruthActGameFeature::TakeQuestion(Visitor& visitor, const SubmitQuestionReq& request,
                                           SubmitQuestionRsp& reply)
{
    const uint32_t code = Ask(visitor.room, visitor.user, request.uid(), request.question());
    *reply.mutable_truth_act_info() = StateOf(visitor.room);
    return code;
}

// --- The moves

uint32_t TruthActGameFeature::Operate(Room& room, uint64_t uid, TruthActOp operation)
{
    Game& game = GameOf(room);
    Guest* const guest = game.Find(uid);
    if (operation == TRUTH_ACT_OP_0)
        return PutOnSale(room, uid);
    if (!guest)
        return Refusal::NotNow;
    switch (operation)
    {
    case TRUTH_ACT_OP_DONE: return guest == game.OnSale() ? Sell(room, *guest) : Refusal::NotNow;
    case TRUTH_ACT_OP_2:
        if (game.OnSale())
            return Refusal::NotNow;
        PutOnScreen(room, uid);
        break;
    case TRUTH_ACT_OP_QUESTION_FINISHED:
        if (guest->state() != TRUTH_ACT_STATE_ASKING && guest->state() != TRUTH_ACT_STATE_ASKED)
            return Refusal::NotNow;
        game.Move(*guest, TRUTH_ACT_STATE_FINISHED);
        break;
    default:
        RemoveUser(*game.state.mutable_user_list(), uid);
        game.secondsInState.erase(uid);
        if (game.state.cur_uid() == uid)
            PutOnScreen(room, 0);
    }
    Announce(room);
    return ErrorCode::Success;
}

// Only one guest is on sale at a time. Clients match the guests by their places in the list, so a guest who
// is sold again keeps the old place.
uint32_t TruthActGameFeature::PutOnSale(Room& room, uint64_t uid)
{
    Game& game = GameOf(room);
    Guest* const known = game.Find(uid);
    if (room.Stage() != STAGE_INTRO || !room.IsGuest(uid) || game.OnSale() ||
        (known && known->state() != TRUTH_ACT_STATE_FINISHED))
        return Refusal::NotNow;
    Guest& guest = known ? *known : *game.state.add_user_list();
    guest.Clear();
    guest.set_uid(uid);
    guest.set_start_time(Clock::UnixMilliseconds());
    guest.set_count_down(Rhythm::auction);
    game.Move(guest, TRUTH_ACT_STATE_SELLING);
    ++game.auctions;
    PutOnScreen(room, uid);
    Announce(room);
    return ErrorCode::Success;
}

// Nothing is paid before the sale, and each bidder is listed once.
uint32_t TruthActGameFeature::Bid(Room& room, const User& bidder, uint64_t uid, uint32_t price)
{
    Guest* const guest = GameOf(room).Find(uid);
    if (!guest || guest->state() != TRUTH_ACT_STATE_SELLING || IsTimeUp(*guest))
        return Refusal::NotNow;
    auto& bids = *guest->mutable_auction_list();
    if (price <= (bids.empty() ? 0 : bids[0].price()))
        return Refusal::NotNow;
    if (price > m_server.Get<WalletFeature>().Of(bidder).balance)
        return ErrorCode::BalanceTooLow;
    RemoveUser(bids, bidder.Uid());
    TruthActAuctionUser& bid = *bids.Add();
    bid.set_uid(bidder.Uid());
    bid.set_name(bidder.profile.name());
    bid.set_price(price);
    std::rotate(bids.pointer_begin(), bids.pointer_end() - 1, bids.pointer_end());
    Announce(room);
    return ErrorCode::Success;
}

// Sells to the highest bidder who can still pay. Higher bids are removed, even if none is left: otherwise the
// host's client would try for ever.
uint32_t TruthActGameFeature::Sell(Room& room, Guest& guest)
{
    auto& bids = *guest.mutable_auction_list();
    if (bids.empty())
        return Refusal::NotNow;
    auto& wallets = m_server.Get<WalletFeature>();
    while (!bids.empty() && !wallets.Spend(*m_server.FindUser(bids[0].uid()), bids[0].price()))
        bids.erase(bids.begin());
    if (!bids.empty())
    {
        TruthActAskUser& asker = *guest.add_ask_list();
        asker.set_uid(bids[0].uid());
        asker.set_name(bids[0].name());
        asker.set_question("");
        GameOf(room).Move(guest, TRUTH_ACT_STATE_ASKING);
    }
    Announce(room);
    return bids.empty() ? ErrorCode::BalanceTooLow : ErrorCode::Success;
}

uint32_t TruthActGameFeature::Ask(Room& room, const User& asker, uint64_t uid, const std::string& question)
{
    Game& game = GameOf(room);
    Guest* const guest = game.Find(uid);
    if (!guest || guest->state() != TRUTH_ACT_STATE_ASKING)
        return Refusal::NotNow;
    if (guest->ask_list(0).uid() != asker.Uid())
        return ErrorCode::NoAuth;
    // An empty text comes from a click too early, and must not use up the question.
    const std::u16string text = Util::Convert::WSFromUtf8(question);
    if (text.size() > longestQuestion || Util::Text::Trim(text).empty())
        return Refusal::BadRequest;
    guest->mutable_ask_list(0)->set_question(question);
    game.Move(*guest, TRUTH_ACT_STATE_ASKED);
    Announce(room);
    return ErrorCode::Success;
}

// The mode is reset, too: clients get it with all news of the seats, and would show the last guest again.
void TruthActGameFeature::PutOnScreen(Room& room, uint64_t uid)
{
    GameOf(room).state.set_cur_uid(uid);
    room.SetGameModel(uid ? MODEL_TRUTH : MODEL_DEFAULT);
}

void TruthActGameFeature::Announce(const Room& room)
{
    TruthActPush push;
    *push.mutable_truth_act_info() = StateOf(room);
    m_server.Push(room, Push::TruthAct, push);
}

// --- What ends a game

void TruthActGameFeature::OnLeave(Room& room, User& user)
{
    if (Guest* const guest = GameOf(room).OnSale();
        guest && RemoveUser(*guest->mutable_auction_list(), user.Uid()))
        Announce(room);
}

void TruthActGameFeature::OnStandUp(Room& room, User& user) { Operate(room, user.Uid(), TRUTH_ACT_OP_END); }

// This also runs when the host leaves, which ends the stage.
void TruthActGameFeature::OnStage(Room& room)
{
    Game& game = GameOf(room);
    game.hasHostSold = false;
    if (game.state.user_list().empty())
        return;
    game.state.clear_user_list();
    game.secondsInState.clear();
    PutOnScreen(room, 0);
    Announce(room);
}

// --- The state

TruthActGameFeature::Game& TruthActGameFeature::GameOf(const Room& room)
{
    const auto [found, isNew] = m_games.try_emplace(room.Id());
    if (TruthActInfo& state = found->second.state; isNew)
    {
        state.set_value_1(0);
        state.set_room_id(room.Id());
        state.set_cur_uid(0);
    }
    return found->second;
}

bool TruthActGameFeature::IsTimeUp(const Guest& guest)
{
    return Clock::UnixMilliseconds() >= guest.start_time() + guest.count_down() * 1000;
}

TruthActUser* TruthActGameFeature::Game::Find(uint64_t uid)
{
    auto& guests = *state.mutable_user_list();
    const auto found = std::ranges::find(guests, uid, &Guest::uid);
    return found == guests.end() ? nullptr : &*found;
}

TruthActUser* TruthActGameFeature::Game::OnSale()
{
    Guest* const guest = Find(state.cur_uid());
    return guest && guest->state() < TRUTH_ACT_STATE_ASKING ? guest : nullptr;
}

void TruthActGameFeature::Game::Move(Guest& guest, TruthActUserState next)
{
    guest.set_state(next);
    secondsInState[guest.uid()] = 0;
}
} // namespace Server
