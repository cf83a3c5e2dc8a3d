#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/gift.pb.h"

namespace Server
{
// The two rankings of a date: every gift counts for the giver's wealth and the receiver's charm, until the
// next date begins.
class RankingFeature final : public Feature
{
public:
    explicit RankingFeature(RoomServer& server);

    void OnGift(Room& room, const Present& gift) override;
    void OnStage(Room& room) override;

private:
    // The numbers are those of the pushes.
    enum List : uint32_t
    {
        Wealth = 1,
        Charm = 2
    };
    struct Score
    {
        const User* user;
        uint32_t beans = 0;
        uint32_t level = 0; // of the hat, at the last gift
    };

    uint32_t GetLists(Visitor& visitor, const mavu::love::GetRoomUserScoreListReq&,
                      mavu::love::GetRoomUserScoreListRsp& reply);
    void Raise(Room& room, List list, const User& user, uint64_t beans);
    void Empty(Room& room, List list);
    std::vector<Score>& Scores(const Room& room, List list) { return m_scores[{room.Id(), list}]; }
    static mavu::love::UserScoreItem Item(const Score& score, List list);

    // By room id and list. The highest score comes first; equal scores keep their order, as on the clients.
    std::map<std::pair<uint32_t, List>, std::vector<Score>> m_scores;
};
} // namespace Server
