#include "Server/Features/Peerage/PeerageFeature.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Digits.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"
#include "Server/Demo.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "VUdod_old/Protocol/AnimationType.h"

#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr struct Title
{
    const char* name;
    uint32_t price;
} titles[] = {{"骑士", 100'000}, {"男爵", 200'000},   {"子爵", 300'000},  {"伯爵", 500'000},
              {"侯爵", 800'000}, {"公爵", 1'200'000}, {"国王", 2'000'000}};
constexpr uint32_t highest = std::size(titles);

const Privilege_Time_Data& PeerageOf(const User& user)
{
    return user.profile.user_privilege().user_privilege();
}
// 0 for a lapsed title, too.
uint32_t LevelOf(const User& user)
{
    return PeerageOf(user).privilege_time_effective() ? PeerageOf(user).privilege_level() : 0;
}

AnimationPush Announce(uint32_t type, const Room& room, const User& peer)
{
    const QJsonObject values{{"nick_name", QString::fromStdString(peer.profile.name())},
                             {"level", int(LevelOf(peer))},
                             {"room_name", QString::fromStdString(room.Name())}};
    AnimationPush push;
    push.set_type(type);
    push.set_content(QJsonDocument(values).toJson(QJsonDocument::Compact).toStdString());
    return push;
}

Web::Reply ShowPage(const Web::Request&)
{
    Web::Values texts;
    for (uint32_t level = 1; level <= highest; ++level)
    {
        const Title& title = titles[level - 1];
        texts["name" + std::to_string(level)] = title.name;
        texts["price" + std::to_string(level)] =
            Util::Convert::Utf8FromWS(Util::Text::GroupDigits(title.price));
    }
    return Web::Page("Peerage/Levels.html", texts);
}

Web::Reply ShowBadge(const Web::Request& request)
{
    const uint64_t level = Util::Text::LeadingNumber(Util::Convert::WSFromUtf8(request.rest));
    const auto picture = FS::ReadFile(Format(u"platformres:Peerages\\%I64u.svg", level));
    return picture ? Web::Reply{200, "image/svg+xml", *picture} : Web::NotFound();
}
} // namespace

PeerageFeature::PeerageFeature(RoomServer& server) : Feature(server)
{
    Serve(Web::Get, "/peerages", ShowPage);
    Serve(Web::Get, "/peerages/badge/*", ShowBadge);
}

uint32_t PeerageFeature::PriceOf(uint32_t level) { return titles[level - 1].price; }

void PeerageFeature::SetSpent(User& user, uint64_t beans, bool isLapsed)
{
    constexpr uint32_t halfMonth = 15 * 24 * 3600;
    m_spent[user.Uid()] = isLapsed ? 0 : beans;
    const auto level = uint32_t(std::ranges::upper_bound(titles, beans, {}, &Title::price) - titles);
    if (level == 0)
        return;
    const uint32_t before = LevelOf(user);
    const auto now = uint32_t(Clock::UnixMilliseconds() / 1000);
    const auto amount = uint32_t(std::min<uint64_t>(beans, UINT32_MAX));
    Privilege_Time_Data& peerage = *user.profile.mutable_user_privilege()->mutable_user_privilege();
    peerage.set_privilege_type(2);
    peerage.set_privilege_effective(1);
    peerage.set_privilege_level(level);
    peerage.set_privilege_name(titles[level - 1].name);
    peerage.set_privilege_time_effective(!isLapsed);
    peerage.mutable_extended_info()->set_contribution(amount);
    peerage.mutable_extended_info()->set_month_con(isLapsed ? 0 : amount);
    user.Touch();
    if (LevelOf(user) == before && !isLapsed)
        return;
    peerage.set_fail_time(isLapsed ? now - halfMonth : now + 2 * halfMonth);
    if (user.room)
        user.room->TouchMember(user.Uid());
}

// Announces the peer to all who were there before.
void PeerageFeature::OnEnter(Room& room, User& user)
{
    if (!LevelOf(user))
        return;
    for (const User* const client : m_server.ClientsIn(room))
        if (client != &user)
            m_server.Push(*client, Push::Animation, Announce(AnimationType::PeerageEntrance, room, user));
}

void PeerageFeature::OnSpend(User& user, uint64_t beans)
{
    const uint32_t before = LevelOf(user);
    SetSpent(user, m_spent[user.Uid()] + beans);
    if (LevelOf(user) > before && user.room)
        m_server.Push(*user.room, Push::Animation, Announce(AnimationType::PeerageUpgrade, *user.room, user));
}

void PeerageFeature::Ennoble(Crowd& crowd, User& person, uint32_t level, bool isLapsed)
{
    SetSpent(person, PriceOf(level) + crowd.Roll(50'000), isLapsed);
}

void PeerageFeature::PreparePerson(Crowd& crowd, User& user)
{
    if (crowd.Roll(20) == 0)
        Ennoble(crowd, user, 1 + uint32_t(crowd.Roll(highest)));
}

// From the start, the room has a person with each title.
void PeerageFeature::PrepareRoom(Crowd& crowd)
{
    for (uint32_t index = 0; index < highest && index < crowd.There().size(); ++index)
    {
        User& person = *crowd.There()[index];
        Ennoble(crowd, person, highest - index);
        crowd.Keep(person);
    }
}

// The user has nearly the second title: to spend one large recharge is enough.
void PeerageFeature::PrepareUser(User& user)
{
    SetSpent(user, PriceOf(2) - 20'000);
    // One guest has a title that has lapsed.
    Crowd& crowd = *m_server.FindRoomByShowNo(Demo::mainRoom)->crowd;
    const std::vector<User*> guests = crowd.Guests();
    if (const auto guest = std::ranges::min_element(guests, {}, [](User* each) { return LevelOf(*each); });
        guest != guests.end())
    {
        Ennoble(crowd, **guest, 3, true);
        crowd.Keep(**guest);
    }
}

void PeerageFeature::Play(Crowd& crowd)
{
    if (crowd.There().empty())
        return;
    if (crowd.Happens(Rhythm::peerArrival) && !crowd.Away().empty())
    {
        User& peer = *crowd.Pick(crowd.Away());
        if (!LevelOf(peer))
            Ennoble(crowd, peer, 1 + uint32_t(crowd.Roll(highest)));
        if (!crowd.room.IsBanned(peer.Uid()))
            m_server.Enter(peer, crowd.room);
    }
    if (crowd.Happens(Rhythm::peerRise))
        crowd.AfterTheResult(
            [this, &crowd]
            {
                if (User* const person = crowd.Somebody())
                    LetRise(*person);
            });
}

// The person rises to the next title by spending beans outside the room.
void PeerageFeature::LetRise(User& person)
{
    if (LevelOf(person) == highest)
        return;
    WalletFeature& wallets = m_server.Get<WalletFeature>();
    const uint64_t missing = PriceOf(LevelOf(person) + 1) - m_spent[person.Uid()];
    wallets.Provide(person, missing);
    std::ignore = wallets.Spend(person, missing);
}
} // namespace Server
