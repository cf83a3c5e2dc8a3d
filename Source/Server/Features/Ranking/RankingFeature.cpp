#include "Server/Features/Ranking/RankingFeature.h"

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
RoomUserScorePush NewsOf(const Room& room, uint32_t list)
{
    RoomUserScorePush push;
    push.set_room_id(room.Id());
    push.set_rank_type(list);
    return push;
}
} // namespace

RankingFeature::RankingFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetRoomUserScoreList, &RankingFeature::GetLists);
}

uint32_t RankingFeature::GetLists(Visitor& visitor, const GetRoomUserScoreListReq&,
                                  GetRoomUserScoreListRsp& reply)
{
    for (const Score& score : Scores(visitor.room, Wealth))
        *reply.add_user_wealth_item_list() = Item(score, Wealth);
    for (const Score& score : Scores(visitor.room, Charm))
        *reply.add_user_glamour_item_list() = Item(score, Charm);
    return ErrorCode::Success;
}

// The date's feature has raised the receiver's level by now.
void RankingFeature::OnGift(Room& room, const Present& gift)
{
    Raise(room, Charm, gift.receiver, gift.worth);
    Raise(room, Wealth, gift.giver, gift.worth);
}

void RankingFeature::OnStage(Room& room)
{
    if (room.Stage() != STAGE_INTRO)
        return;
    Empty(room, Charm);
    Empty(room, Wealth);
}

void RankingFeature::Raise(Room& room, List list, const User& user, uint64_t beans)
{
    std::vector<Score>& scores = Scores(room, list);
    const auto found = std::ranges::find(scores, &user, &Score::user);
    Score& score = found == scores.end() ? scores.emplace_back(&user) : *found;
    score.beans = uint32_t(std::min<uint64_t>(score.beans + beans, UINT32_MAX));
    if (const VipUser* const seat = room.SeatOf(user.Uid()))
        score.level = seat->dating_level_new();

    RoomUserScorePush push = NewsOf(room, list);
    *push.add_changed_item_list() = Item(score, list);
    m_server.Push(room, Push::RoomUserScore, push);
    std::ranges::stable_sort(scores, std::greater(), &Score::beans);
}

void RankingFeature::Empty(Room& room, List list)
{
    RoomUserScorePush push = NewsOf(room, list);
    for (const Score& score : std::exchange(Scores(room, list), {}))
        *push.add_removed_item_list() = Item(score, list);
    if (push.removed_item_list_size())
        m_server.Push(room, Push::RoomUserScore, push);
}

UserScoreItem RankingFeature::Item(const Score& score, List list)
{
    const UserInfo& profile = score.user->profile;
    UserScoreItem item;
    item.set_uid(profile.uid());
    item.set_name(profile.name());
    item.set_avatar(profile.avatar());
    item.set_gender(profile.gender());
    item.set_dating_level_new(score.level);
    if (list == Wealth)
        item.set_wealth(score.beans);
    else
        item.set_glamour(score.beans);
    return item;
}
} // namespace Server
