#pragma once

#include "VUdod_old/Protocol/gift.pb.h"
#include "VUdod_old/Protocol/pkrecordlist.pb.h"
#include "VUdod_old/Protocol/zrpush.pb.h"

// What a server may say about rankings, contest and lottery, for tests that play the server.
namespace SideNews
{
struct Score
{
    uint64_t uid;
    uint32_t value = 0;
    uint32_t level = 0;
    std::string name = "U" + std::to_string(uid);
};
using Scores = std::vector<Score>;

// Odd uids are men's.
inline void Fill(google::protobuf::RepeatedPtrField<mavu::love::UserScoreItem>& items, const Scores& scores,
                 bool isWealth)
{
    for (const Score& score : scores)
    {
        mavu::love::UserScoreItem& item = *items.Add();
        item.set_uid(score.uid);
        item.set_name(score.name);
        item.set_avatar(score.uid % 2 ? "man" : "woman");
        item.set_gender(score.uid % 2 ? mavu::love::GENDER_MALE : mavu::love::GENDER_FEMALE);
        item.set_wealth(isWealth ? score.value : 0);
        item.set_glamour(isWealth ? 0 : score.value);
        item.set_dating_level_new(score.level);
    }
}

inline mavu::love::GetRoomUserScoreListRsp Rankings(const Scores& charm, const Scores& wealth)
{
    mavu::love::GetRoomUserScoreListRsp reply;
    Fill(*reply.mutable_user_glamour_item_list(), charm, false);
    Fill(*reply.mutable_user_wealth_item_list(), wealth, true);
    return reply;
}

inline constexpr uint32_t wealthList = 1;
inline constexpr uint32_t charmList = 2;

inline mavu::love::RoomUserScorePush Change(uint32_t list, const Scores& changed, const Scores& removed = {})
{
    mavu::love::RoomUserScorePush push;
    push.set_room_id(10888);
    push.set_rank_type(list);
    Fill(*push.mutable_changed_item_list(), changed, list == wealthList);
    Fill(*push.mutable_removed_item_list(), removed, list == wealthList);
    return push;
}

// A ranking with so many places, in which the user at place n has the uid n.
inline Scores LongRanking(uint32_t places)
{
    Scores scores;
    for (uint32_t rank = 1; rank <= places; ++rank)
        scores.push_back({rank, 10 * (places + 1 - rank), 101 + rank % 11 * 100});
    return scores;
}

struct Contest
{
    uint32_t state = 1;
    uint64_t own = 0;
    uint64_t other = 0;
    uint64_t seconds = 60;
    uint64_t interval = 0;
    uint64_t boundTo = 0;
};

inline com::corvane::marble::love::proto::PkStateRsp State(const Contest& contest)
{
    com::corvane::marble::love::proto::PkStateRsp state;
    state.set_state(contest.state);
    state.set_self_value(contest.own);
    state.set_other_value(contest.other);
    state.set_left_time(contest.seconds);
    state.set_query_interval(contest.interval);
    state.set_bind_host(contest.boundTo != 0);
    state.set_host_uid(contest.boundTo);
    return state;
}

inline mavu::love::RawMessagePush Raw(uint32_t type, const std::string& body)
{
    mavu::love::RawMessagePush push;
    push.set_type(type);
    push.set_body(body);
    return push;
}

inline mavu::love::RawMessagePush Win(const std::string& name, uint32_t count, uint32_t giftId = 1)
{
    mavu::love::BizDrawlotteryBody win;
    win.set_nick(name);
    win.set_gender(2);
    win.set_avatar("woman");
    win.set_gift_id(giftId);
    win.set_gift_count(count);
    return Raw(1, win.SerializeAsString());
}

inline mavu::love::RawMessagePush Call(const std::string& text)
{
    mavu::love::BizDrawlotteryActivityMsgBody call;
    call.set_text(text);
    return Raw(2, call.SerializeAsString());
}
} // namespace SideNews
