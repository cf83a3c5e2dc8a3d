#include "Server/Features/Audience/AudienceFeature.h"

#include "VUdod_old/Protocol/gift.pb.h"

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr size_t wornRanks = 10;
constexpr size_t listedGivers = 15;
constexpr size_t mostStrays = 2;

// A giver who is in no room, and comes to none.
constexpr uint64_t absentUid = 499'999'999;
constexpr size_t absentPlace = 12;

// Who gets which role, by place in the ranking of givers.
constexpr std::pair<size_t, USER_TYPE> staff[] = {{1, USER_TYPE_OWNER},
                                                  {4, USER_TYPE_SUPER_ADMIN},
                                                  {7, USER_TYPE_ROOM_MANAGER},
                                                  {9, USER_TYPE_ROOM_CONTROLLER}};
} // namespace

AudienceFeature::AudienceFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetWealthRank, &AudienceFeature::GetWealthRanking);
}

void AudienceFeature::SetWealthRanking(Room& room, std::vector<Wealth> ranking)
{
    std::vector<Wealth>& held = m_rankings[room.Id()];
    const auto letWear = [&](bool wears)
    {
        for (uint32_t place = 1; place <= std::min(wornRanks, held.size()); ++place)
            if (User* const user = m_server.FindUser(held[place - 1].uid))
                room.SetWealthRank(*user, wears ? place : 0);
    };
    letWear(false);
    held = std::move(ranking);
    letWear(true);
}

uint32_t AudienceFeature::GetWealthRanking(Visitor& visitor, const GetWealthRankReq&, GetWealthRankRsp& reply)
{
    for (const Wealth& wealth : m_rankings[visitor.room.Id()])
    {
        UserWealth& entry = *reply.add_user_wealths();
        entry.set_uid(wealth.uid);
        entry.set_wealth(wealth.beans);
    }
    return ErrorCode::Success;
}

void AudienceFeature::OnLeave(Room& room, User& user) { std::erase(m_strays[room.Id()], &user); }

// The first people in the room become the greatest givers, and stay: so they fill the first page of the
// members.
void AudienceFeature::PrepareRoom(Crowd& crowd)
{
    if (crowd.There().empty())
        return;
    User& greatest = *crowd.There().front();
    greatest.profile.set_name("披着晚霞去看海的星星收藏家");
    greatest.Touch();
    InventRanking(crowd);
    AppointStaff(crowd);
}

void AudienceFeature::InventRanking(Crowd& crowd)
{
    std::vector<Wealth> ranking;
    uint32_t beans = 500'000;
    for (auto next = crowd.There().begin(); next != crowd.There().end() && ranking.size() < listedGivers;)
    {
        const bool isAbsent = ranking.size() + 1 == absentPlace;
        const User& giver = isAbsent ? m_server.AddUser(absentUid, "远方的老朋友", GENDER_MALE) : **next++;
        beans = beans / 1000 * (600 + uint32_t(crowd.Roll(300))) + 10 * uint32_t(crowd.Roll(10));
        ranking.push_back({giver.Uid(), beans});
        if (ranking.size() <= wornRanks)
            crowd.Keep(giver);
    }
    SetWealthRanking(crowd.room, std::move(ranking));
}

// When the user leads the room, nobody in it has a higher role: the user can send everybody off the stage.
void AudienceFeature::AppointStaff(Crowd& crowd)
{
    const auto isTaken = [&](USER_TYPE role)
    { return m_server.settings.isHost && (role == USER_TYPE_OWNER || role == USER_TYPE_SUPER_ADMIN); };
    for (const auto& [place, role] : staff)
        if (place <= crowd.There().size() && !isTaken(role))
            crowd.room.SetRole(*crowd.There()[place - 1], role);
}

// Stray voices come only while a user leads the room and can remove them: the simulated host would ignore
// them.
void AudienceFeature::Play(Crowd& crowd)
{
    const Room& room = crowd.room;
    std::vector<const User*>& strays = m_strays[room.Id()];
    std::erase_if(strays, [&](const User* user) { return room.SeatOf(user->Uid()); });
    const bool isLedByUser = room.Host() && !crowd.IsOwn(room.Host());
    if (!isLedByUser || strays.size() >= mostStrays || !crowd.Happens(Rhythm::strayVoice))
        return;
    // Watchers, who have neither seat nor role, stand after the role holders in the list.
    const auto watchers = room.List().Range(room.List().RoleHolders(), 20);
    const User* const user = watchers.empty() ? nullptr : m_server.FindUser(crowd.Pick(watchers));
    if (!user || !crowd.IsOwn(user->Uid()) || std::ranges::count(strays, user))
        return;
    crowd.Keep(*user);
    AddStrayVoice(*user);
}
} // namespace Server
