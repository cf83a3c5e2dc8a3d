#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "ZRMain_old/App/Include/IZRCharmWealthRankingMgr.h"

#include <array>

class ZRCharmWealthRankingMgr_old
    : public ComClass<IZRCharmWealthRankingMgr, IKZComponent, IEventSrcImpl<IZRCharmWealthRankingMgrEvt>>
{
public:
    static constexpr GUID clsid = "{E19F7FBE-9CCF-4B39-A009-5F16F55EC285}"_guid;

    ZRCharmWealthRankingMgr_old();

    void SetRoomID(uint64_t roomId) override { m_roomId = uint32_t(roomId); }
    void RequestCharmWealthRankings() override;
    ZRRankingList GetCharmRankingList() override { return m_charm; }
    ZRRankingList GetWealthRankingList() override { return m_wealth; }
    bool SetHatUser(uint64_t uid, uint32_t level, uint32_t gender) override;
    std::optional<ZRHatUserInfo> GetHatUserInfo(uint64_t uid) override;
    void ClearRankingLists() override;

private:
    struct Hat
    {
        uint32_t gender;
        uint64_t uid = 0;
        uint32_t level = 0;
    };

    void ProcRsp(const ZRReply& reply, const mavu::love::GetRoomUserScoreListRsp& lists);
    void ProcPush(const mavu::love::RoomUserScorePush& push);
    void Apply(const mavu::love::RoomUserScorePush& push);
    Hat* FindHatOf(uint64_t uid);
    void Announce();

    uint32_t m_roomId = 0;
    std::vector<ZRCharmWealthRankingInfo> m_charm;
    std::vector<ZRCharmWealthRankingInfo> m_wealth;
    std::array<Hat, 2> m_hats;
    ZRQuestion m_question{ZRQuestion::KeptByPushes};
    // Each push tells of a few people only. While many gifts are given, no answer would come without a push
    // on its way, so the answer counts, and these pushes after it.
    std::vector<std::pair<uint64_t, mavu::love::RoomUserScorePush>> m_pushesSinceAsked;
    ZRPushes m_pushes;
};
