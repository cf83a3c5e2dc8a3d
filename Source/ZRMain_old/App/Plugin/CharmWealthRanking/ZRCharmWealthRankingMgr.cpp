#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRCharmWealthRankingMgr.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/Text.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"

#include <algorithm>
#include <set>

using namespace mavu::love;

namespace
{
constexpr char16_t tag[] = u"CharmWealthRanking";

using Entry = ZRCharmWealthRankingInfo;
using List = std::vector<Entry>;
using Items = google::protobuf::RepeatedPtrField<UserScoreItem>;

std::optional<ZRRankingType> ChangedList(const RoomUserScorePush& push)
{
    switch (push.rank_type())
    {
    case 1: return ZRRankingType::Wealth;
    case 2:
    case 3:
    case 4: return ZRRankingType::Charm;
    default: return std::nullopt;
    }
}

// Finds the first entry of each of these users in a single pass through the list.
std::map<uint64_t, std::optional<size_t>> FindPlaces(const List& list, const Items& items)
{
    std::map<uint64_t, std::optional<size_t>> places;
    for (const UserScoreItem& item : items)
        places[item.uid()];
    for (size_t place = list.size(); place-- > 0;)
        if (const auto found = places.find(list[place].uid); found != places.end())
            found->second = place;
    return places;
}

// The wealth list brings no hats: users wear the hat that they have in the charm list.
List ReadEntries(const Items& items, ZRRankingType type, const List& charm)
{
    const bool isCharm = type == ZRRankingType::Charm;
    List entries;
    for (const UserScoreItem& item : items)
        entries.push_back({.uid = item.uid(),
                           .name = Util::Convert::WSFromUtf8(item.name()),
                           .avatar = Util::Convert::WSFromUtf8(item.avatar()),
                           .gender = uint32_t(item.gender()),
                           .value = isCharm ? item.glamour() : item.wealth(),
                           .type = type,
                           .level = isCharm ? item.dating_level_new() : 0});
    if (!isCharm)
    {
        auto places = FindPlaces(charm, items);
        for (Entry& entry : entries)
            if (const auto place = places[entry.uid])
                entry.level = charm[*place].level;
    }
    return entries;
}

void Merge(List& list, const Items& items, ZRRankingType type, const List& charm)
{
    auto places = FindPlaces(list, items);
    for (Entry& entry : ReadEntries(items, type, charm))
    {
        auto& place = places[entry.uid];
        if (!place)
        {
            place = list.size();
            list.emplace_back();
        }
        list[*place] = std::move(entry);
    }
}

void TakeOut(List& list, const Items& items)
{
    std::multiset<uint64_t> uids;
    for (const UserScoreItem& item : items)
        uids.insert(item.uid());
    if (!uids.empty())
        std::erase_if(list, [&](const Entry& entry) { return !uids.extract(entry.uid).empty(); });
}

void Rank(List& list)
{
    std::ranges::stable_sort(list, std::greater(), &Entry::value);
    for (uint32_t rank = 0; Entry & entry : list)
        entry.rank = ++rank;
}
} // namespace

ZRCharmWealthRankingMgr_old::ZRCharmWealthRankingMgr_old() : m_hats{{{ZRGender::Female}, {ZRGender::Male}}}
{
    m_pushes.On(Push::RoomUserScore, [this](const auto& push) { ProcPush(push); });
    m_pushes.Start();
}

void ZRCharmWealthRankingMgr_old::RequestCharmWealthRankings()
{
    GetRoomUserScoreListReq request;
    request.set_room_id(m_roomId);
    if (!m_question.Ask(Command::GetRoomUserScoreList, request,
                        [this](const ZRReply& reply, const GetRoomUserScoreListRsp& lists)
                        {
                            if (reply.Succeeded())
                                ProcRsp(reply, lists);
                        }))
        Util::Log::Write(Util::Log::Failure, tag, u"RequestCharmWealthRankings Send Fail!");
}

void ZRCharmWealthRankingMgr_old::ProcRsp(const ZRReply& reply, const GetRoomUserScoreListRsp& lists)
{
    m_charm = ReadEntries(lists.user_glamour_item_list(), ZRRankingType::Charm, m_charm);
    Rank(m_charm);
    m_wealth = ReadEntries(lists.user_wealth_item_list(), ZRRankingType::Wealth, m_charm);
    Rank(m_wealth);
    for (const auto& [time, push] : m_pushesSinceAsked)
        if (time > reply.askedAt)
            Apply(push);
    if (!m_question.IsOpen())
        m_pushesSinceAsked.clear();
    Announce();
}

void ZRCharmWealthRankingMgr_old::ProcPush(const RoomUserScorePush& push)
{
    if (push.room_id() != m_roomId)
        Util::Log::Write(Util::Log::Failure, tag, u"push for room %u in room %u", push.room_id(), m_roomId);
    if (m_question.IsOpen())
        m_pushesSinceAsked.emplace_back(ZRRequests::Now(), push);
    Apply(push);
    Announce();
}

void ZRCharmWealthRankingMgr_old::Apply(const RoomUserScorePush& push)
{
    const auto type = ChangedList(push);
    if (!type)
        return;
    List& list = type == ZRRankingType::Charm ? m_charm : m_wealth;
    Merge(list, push.changed_item_list(), *type, m_charm);
    TakeOut(list, push.removed_item_list());
    Rank(list);
}

void ZRCharmWealthRankingMgr_old::ClearRankingLists()
{
    m_question.Forget();
    m_pushesSinceAsked.clear();
    m_charm.clear();
    m_wealth.clear();
}

bool ZRCharmWealthRankingMgr_old::SetHatUser(uint64_t uid, uint32_t level, uint32_t gender)
{
    if (!uid)
        return false;
    if (gender == ZRGender::Unknown)
    {
        Util::Log::Write(Util::Log::Detail, tag, u"uid=%llu has left the seat", uid);
        if (Hat* const hat = FindHatOf(uid))
            *hat = {hat->gender};
        return false;
    }
    const auto hat = std::ranges::find(m_hats, gender, &Hat::gender);
    if (hat == m_hats.end() || (!level && hat->uid != uid))
        return false;
    *hat = {gender, uid, level};
    Announce();
    return true;
}

std::optional<ZRHatUserInfo> ZRCharmWealthRankingMgr_old::GetHatUserInfo(uint64_t uid)
{
    const Hat* const hat = FindHatOf(uid);
    return hat ? std::optional(ZRHatUserInfo{hat->level, hat->gender}) : std::nullopt;
}

ZRCharmWealthRankingMgr_old::Hat* ZRCharmWealthRankingMgr_old::FindHatOf(uint64_t uid)
{
    const auto hat = std::ranges::find(m_hats, uid, &Hat::uid);
    return uid && hat != m_hats.end() ? &*hat : nullptr;
}

void ZRCharmWealthRankingMgr_old::Announce()
{
    Fire(&IZRCharmWealthRankingMgrEvt::OnCharmWealthRankingDownLoadCallBack, this, 0u);
}
