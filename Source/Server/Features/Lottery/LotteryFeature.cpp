#include "Server/Features/Lottery/LotteryFeature.h"

#include "Platform/Core/Clock.h"
#include "Server/Demo.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Server/WebPicture.h"
#include "VUdod_old/Protocol/zrpush.pb.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QUuid>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr LotteryFeature::Prize prizes[] = {
    {Shop::candy, 3, 330}, {Shop::teddy, 1, 30},     {Shop::balloon, 1, 230}, {Shop::goldenRose, 1, 2},
    {Shop::kiss, 1, 240},  {Shop::purpleRose, 1, 8}, {Shop::candy, 10, 100},  {Shop::kiss, 5, 60}};
constexpr size_t winsKept = 7;

constexpr uint32_t winBody = 1;
constexpr uint32_t textBody = 2;

// In the side room the recharge activity has the entrance's place.
bool IsOpenIn(const Room* room) { return room && room->ShowNo() == Demo::mainRoom; }

size_t PrizeOf(size_t lot)
{
    size_t prize = 0;
    while (lot >= prizes[prize].chance)
        lot -= prizes[prize++].chance;
    return prize;
}

RawMessagePush Wrap(uint32_t type, const google::protobuf::MessageLite& body)
{
    RawMessagePush push;
    push.set_type(type);
    push.set_body(body.SerializeAsString());
    return push;
}

Web::Reply ShowEntrance(const Web::Request&) { return Web::Picture(u"platformres:Lottery/festive.svg"); }
} // namespace

std::span<const LotteryFeature::Prize> LotteryFeature::Prizes() { return prizes; }

LotteryFeature::LotteryFeature(RoomServer& server)
    : Feature(server),
      m_dice(uint32_t(Clock::UnixMilliseconds()))
{
    Answer(Command::GetUserDrawlotteryConfig, &LotteryFeature::GetEntrance);
    Serve(Web::Get, "/activity/lottery/entrance.png", ShowEntrance);
    Serve(Web::Get, "/activity/lottery", &LotteryFeature::ShowPage);
    Serve(Web::Get, "/activity/lottery/state", &LotteryFeature::TellState);
    Serve(Web::Post, "/activity/lottery/draw", &LotteryFeature::TakeDraw);
}

uint32_t LotteryFeature::GetEntrance(Caller& caller, const GetUserDrawlotteryConfigReq&,
                                     GetUserDrawlotteryConfigRsp& reply)
{
    if (!caller.user.room)
        return Refusal::NotInRoom;
    reply.set_show_lottery(IsOpenIn(caller.user.room));
    if (reply.show_lottery() && m_server.web.Port())
        reply.set_entrance_pic(m_server.web.Url("/activity/lottery/entrance.png"));
    return ErrorCode::Success;
}

// --- The draw

uint32_t LotteryFeature::Draw(User& user)
{
    if (const uint32_t refusal = DrawLot(user, Roll(m_dice, lots)))
        return refusal;
    m_spinning[++m_draws] = m_wins.front();
    m_spins.SetTimeout(spinTime, m_draws);
    return ErrorCode::Success;
}

uint32_t LotteryFeature::DrawLot(User& user, size_t lot)
{
    WalletFeature& wallets = m_server.Get<WalletFeature>();
    if (!IsOpenIn(user.room))
        return Refusal::NotNow;
    if (!wallets.Spend(user, stake))
        return ErrorCode::BalanceTooLow;
    const Win win{&user, user.room, PrizeOf(lot)};
    wallets.Of(user).stock[prizes[win.prize].giftId] += prizes[win.prize].count;
    m_wins.push_front(win);
    if (m_wins.size() > winsKept)
        m_wins.pop_back();
    return ErrorCode::Success;
}

void LotteryFeature::EndSpin(uint32_t draw) { Announce(m_spinning.extract(draw).mapped()); }

void LotteryFeature::Announce(const Win& win)
{
    const UserInfo& profile = win.winner->profile;
    BizDrawlotteryBody body;
    body.set_uid(profile.uid());
    body.set_nick(profile.name());
    body.set_gender(profile.gender());
    body.set_avatar(profile.avatar());
    body.set_gift_id(prizes[win.prize].giftId);
    body.set_gift_count(prizes[win.prize].count);
    m_server.Push(*win.room, Push::Lottery, Wrap(winBody, body));
}

void LotteryFeature::Call(const Room& room, const std::string& text)
{
    BizDrawlotteryActivityMsgBody body;
    body.set_text(text);
    m_server.Push(room, Push::Lottery, Wrap(textBody, body));
}

// --- The page

Web::Reply LotteryFeature::ShowPage(const Web::Request&, User& user)
{
    Web::Values texts = m_server.Get<WalletFeature>().Describe(user);
    texts["stake"] = std::to_string(stake);
    return Web::Page("Lottery/Wheel.html", texts);
}

Web::Reply LotteryFeature::TellState(const Web::Request&, User& user) { return Web::Json(Describe(user)); }

// After a draw that succeeds, its prize is the first of the wins in the answer.
Web::Reply LotteryFeature::TakeDraw(const Web::Request& request, User& user)
{
    const auto ticket = m_tickets.find(user.Uid());
    const bool hasTicket = ticket != m_tickets.end() && ticket->second == request.Value("ticket");
    const uint32_t code = hasTicket ? Draw(user) : Refusal::BadRequest;
    if (code == ErrorCode::Success)
        m_tickets.erase(ticket);
    QJsonObject answer = Describe(user);
    answer["retcode"] = qint64(code);
    return Web::Json(answer);
}

QJsonObject LotteryFeature::Describe(const User& user)
{
    QJsonArray wheel;
    for (const Prize& prize : prizes)
        wheel.append(QJsonObject{{"gift", qint64(prize.giftId)},
                                 {"name", QString::fromUtf8(QByteArrayView(Shop::Find(prize.giftId)->name))},
                                 {"count", qint64(prize.count)},
                                 {"chance", 100.0 * prize.chance / lots}});
    QJsonArray wins;
    for (const Win& win : m_wins)
        wins.append(QJsonObject{{"uid", QString::number(win.winner->Uid())},
                                {"name", QString::fromStdString(win.winner->profile.name())},
                                {"prize", qint64(win.prize)}});
    std::string& ticket = m_tickets[user.Uid()];
    if (ticket.empty())
        ticket = QUuid::createUuid().toString(QUuid::Id128).toStdString();
    return {{"prizes", wheel},
            {"spinTime", qint64(spinTime)},
            {"wins", wins},
            {"ticket", QString::fromStdString(ticket)},
            {"balance", qint64(m_server.Get<WalletFeature>().Of(user).balance)}};
}

// --- The simulated people

void LotteryFeature::PrepareRoom(Crowd& crowd)
{
    constexpr int earlierWins = 4;
    for (int win = 0; win < earlierWins; ++win)
        LetSomebodyWin(crowd);
}

void LotteryFeature::Play(Crowd& crowd)
{
    if (crowd.Happens(Rhythm::lotteryWin))
        LetSomebodyWin(crowd);
    if (IsOpenIn(&crowd.room) && crowd.Happens(Rhythm::lotteryCall))
        Call(crowd.room, "幸运转盘转起来，次次都有礼物");
}

void LotteryFeature::LetSomebodyWin(Crowd& crowd)
{
    if (User* const person = IsOpenIn(&crowd.room) ? crowd.Somebody() : nullptr)
    {
        m_server.Get<WalletFeature>().Provide(*person, stake);
        if (DrawLot(*person, crowd.Roll(lots)) == ErrorCode::Success)
            Announce(m_wins.front());
    }
}
} // namespace Server
