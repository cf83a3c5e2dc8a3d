#include "Server/Features/Adore/AdoreFeature.h"

#include "Server/Demo.h"
#include "Server/Features/LiveApp/LiveAppFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Server/Today.h"

#include <algorithm>
#include <ranges>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr uint32_t whomIAdore = 1;
constexpr uint32_t whoAdoresMe = 2;
constexpr uint32_t longestPage = 100;
// To make friends with somebody, a user needs `adoredForFriends` likes from that person, or a single one
// after giving `adoringForFriends`.
constexpr uint32_t adoredForFriends = 6;
constexpr uint32_t adoringForFriends = 10;

uint32_t GetRooms(Caller& caller, const GetRoomsByUsersReq& request, GetRoomsByUsersRsp& reply)
{
    for (const uint64_t uid : request.uid_list())
        if (const User* const user = caller.server.FindUser(uid); user && user->room)
        {
            Room4User& place = *reply.add_room_list();
            place.set_uid(uid);
            place.set_room_id(user->room->Id());
        }
    return ErrorCode::Success;
}
} // namespace

AdoreFeature::AdoreFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetUserAdoreList, &AdoreFeature::GetList);
    Answer(Command::AddUserAdore, &AdoreFeature::Add);
    Answer(Command::CheckMakeFriendsPermission, &AdoreFeature::GetPermissions);
    Answer(Command::GetRoomsByUsers, GetRooms);
}

AdoreFeature::Adoration AdoreFeature::Find(const User& from, const User& to) const
{
    const auto found = m_adorations.find({from.Uid(), to.Uid()});
    return found == m_adorations.end() ? Adoration() : found->second;
}

uint32_t AdoreFeature::ValueOf(const User& from, const User& to) const { return Find(from, to).value; }

// Field 37 of a profile counts the admirers.
void AdoreFeature::SetValue(const User& from, User& to, uint32_t value)
{
    const uint32_t before = std::exchange(m_adorations[{from.Uid(), to.Uid()}].value, value);
    to.profile.set_value_37(to.profile.value_37() + (value > 0) - (before > 0));
    to.Touch();
}

// Field 36 counts the likes that somebody has sent.
uint32_t AdoreFeature::Like(User& from, User& to, bool isSuper)
{
    if (Find(from, to).lastDay[isSuper] == Today())
        return isSuper ? ErrorCode::SuperAdoreLimit : ErrorCode::AdoreLimit;
    if (isSuper && !m_server.Get<WalletFeature>().Spend(from, superLikePrice))
        return ErrorCode::BalanceTooLow;
    SetValue(from, to, ValueOf(from, to) + 1);
    m_adorations[{from.Uid(), to.Uid()}].lastDay[isSuper] = Today();
    from.profile.set_value_36(from.profile.value_36() + 1);
    from.Touch();
    return ErrorCode::Success;
}

uint32_t AdoreFeature::GetList(Caller& caller, const GetUserAdoreListReq& request, GetUserAdoreListRsp& reply)
{
    const bool isOwnAdoring = request.need_type() == whomIAdore;
    if (!isOwnAdoring && request.need_type() != whoAdoresMe)
        return Refusal::BadRequest;
    // In the list of people whom the user likes, those who were liked today come first.
    std::vector<std::pair<std::pair<bool, uint32_t>, const User*>> list;
    for (const auto& [pair, adoration] : m_adorations)
        if (adoration.value && (isOwnAdoring ? pair.first : pair.second) == caller.user.Uid())
            list.emplace_back(
                std::pair(isOwnAdoring && std::ranges::count(adoration.lastDay, Today()), adoration.value),
                m_server.FindUser(isOwnAdoring ? pair.second : pair.first));
    std::ranges::stable_sort(list, std::greater(), [](const auto& entry) { return entry.first; });

    reply.set_total_count(uint32_t(list.size()));
    for (const User* const user : list | std::views::values | std::views::drop(request.start()) |
                                      std::views::take(std::min(request.limit(), longestPage)))
    {
        UserAdoreInfo& entry = *reply.add_user_adore_list();
        entry.set_uid(user->Uid());
        entry.set_name(user->profile.name());
        entry.set_gender(user->profile.gender());
        entry.set_avatar(user->profile.avatar());
        entry.set_is_subscribe(followService.follows(caller.user.Uid(), user->Uid()));
        if (user->room)
            entry.mutable_room_info()->set_name(user->room->Name());
    }
    return ErrorCode::Success;
}

uint32_t AdoreFeature::Add(Caller& caller, const AddUserAdoreReq& request)
{
    User* const target = m_server.FindUser(request.to_uid());
    if (!m_server.Get<WalletFeature>().IsPayAccountOf(caller.user, request))
        return ErrorCode::SignInExpired;
    if (!target)
        return Refusal::NoSuchUser;
    if (target == &caller.user || (request.type() != 1 && request.type() != 2))
        return Refusal::BadRequest;
    const uint32_t code = Like(caller.user, *target, request.type() == 2);
    if (code == ErrorCode::Success)
        MaybeLikeBack(*target, caller.user);
    return code;
}

uint32_t AdoreFeature::GetPermissions(Caller& caller, const checkMakeFriendsPermissionReq& request,
                                      checkMakeFriendsPermissionRsq& reply)
{
    const User* const other = m_server.FindUser(request.to_uid());
    if (!other)
        return Refusal::NoSuchUser;
    const Adoration mine = Find(caller.user, *other);
    const uint32_t theirs = ValueOf(*other, caller.user);
    const bool isOther = other != &caller.user;
    reply.set_value_1(0);
    reply.set_value_2(0);
    reply.set_to_love_value(mine.value);
    reply.set_be_love_value(theirs);
    reply.set_love_enabled(isOther && mine.lastDay[false] != Today());
    reply.set_super_love_enabled(isOther && mine.lastDay[true] != Today());
    reply.set_make_friends_enabled(theirs >= adoredForFriends || (theirs && mine.value >= adoringForFriends));
    return ErrorCode::Success;
}

// --- Simulated people

// An admirer likes back at once, and one in two of the others after a while.
void AdoreFeature::MaybeLikeBack(User& person, User& user)
{
    Crowd* const crowd = person.room ? person.room->crowd : nullptr;
    if (!crowd || !crowd->IsOwn(person.Uid()))
        return;
    if (ValueOf(person, user))
        Like(person, user, false);
    else if (crowd->Roll(2))
        crowd->After(Rhythm::likeBack, [this, &person, &user] { Like(person, user, false); });
}

void AdoreFeature::PrepareUser(User& user)
{
    constexpr uint32_t admirers = 13;
    constexpr uint32_t ardentGuests = 4;
    Crowd* const main = m_server.FindRoomByShowNo(Demo::mainRoom)->crowd;
    Crowd* const side = m_server.FindRoomByShowNo(Demo::sideRoom)->crowd;

    // The user's admirers. The first of them are guests, who are one like away from a friendship; the others
    // are whoever is in the room.
    std::vector<User*> people = main->Guests();
    people.resize(std::min<size_t>(people.size(), ardentGuests));
    for (User* const person : main->There())
        if (people.size() < admirers && !std::ranges::count(people, person))
            people.push_back(person);
    while (people.size() < admirers)
        people.push_back(&main->Invent());
    for (uint32_t place = 0; place < admirers; ++place)
        SetValue(*people[place], user, place < ardentGuests ? adoredForFriends - 1 : 4 - place / 4);

    // The user likes the other room's host, who is always there, and strangers who never come and belong to
    // no crowd.
    std::mt19937 dice(uint32_t(user.Uid()));
    std::vector<User*> adored{&side->Host()};
    for (uint64_t uid = 400'000'001; adored.size() < 4; ++uid)
    {
        adored.push_back(&m_server.AddUser(uid, "", GENDER_NONE));
        Invent(*adored.back(), uid % 2 ? GENDER_FEMALE : GENDER_MALE, dice);
    }
    adored.insert(adored.end(), people.end() - 3, people.end());
    for (size_t place = 0; place < adored.size(); ++place)
        SetValue(user, *adored[place], uint32_t(9 - place));
    followService.follow(user.Uid(), adored[0]->Uid());
    followService.follow(user.Uid(), adored[1]->Uid());
    m_server.Get<LiveAppFeature>().Move(*adored[3]);
    m_server.Get<LiveAppFeature>().Move(*people[1]);
}
} // namespace Server
