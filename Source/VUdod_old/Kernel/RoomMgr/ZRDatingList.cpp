#include "VUdod_old/Kernel/RoomMgr/ZRDatingList.h"

#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Kernel/RoomMgr/ZRHatContribInfo.h"
#include "VUdod_old/Kernel/RoomMgr/ZRSeat.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"
#include "VUdod_old/Protocol/host.pb.h"

using namespace mavu::love;

namespace
{
constexpr uint64_t hatShowInterval = 2500;

// An empty list means that nothing has changed.
void TakeHats(const google::protobuf::RepeatedPtrField<ContributionInfo>& contributors,
              ZRHatContribInfos& hats)
{
    if (contributors.empty())
        return;
    hats.clear();
    for (const ContributionInfo& contributor : contributors)
        hats.push_back(Make<ZRHatContribInfo>(contributor));
}
} // namespace

ZRDatingList::ZRDatingList() : m_hatShowTimer([this](uint32_t) { OnHatShowTimer(); }) {}

ZRDatingList::~ZRDatingList() = default;

void ZRDatingList::ApplyEssentialDatingInfo(const EssentialDatingInfo& info)
{
    const uint32_t seq = info.seq();
    Util::Log::Write(Util::Log::Information, u"ZRKernel|ZRDatingList",
                     u"ParseEssentialDatingInfo roomId=%u recv-seq=%lu local-seq=%lu", GetRoomId(), seq,
                     m_seq);
    if (seq <= m_seq)
        return;
    m_seq = seq;
    m_screenMode = info.game_model();

    const ComPtr<IZRDatingList> held = this;
    // The game serves all rooms, and hears of this one while the user is in it.
    const auto truthGame = Util::Core::GetService<IZRTruthActGameMgr>();
    if (truthGame && m_room && m_room->GetRoomState() == ZRRoomState::In)
        truthGame->ChangeScreenMode(m_screenMode);
    TakeHats(info.male_contributors(), FindRow(ZRSeatType::Male)->hats);
    TakeHats(info.female_contributors(), FindRow(ZRSeatType::Female)->hats);

    // A listener may open a modal window, during which newer news comes in: then the rest of this news is
    // dropped.
    const auto users = Util::Core::GetService<IZRUserMgr>();
    // When a user changes seats, the old seat closes the voice first. Otherwise it could close the voice that
    // the new seat has just opened.
    for (const VipUser& seat : info.vip_users())
        if (seq == m_seq)
            if (ZRSeat* left = FindSeat(seat))
                left->SilenceUnless(seat.uid());
    for (const VipUser& seat : info.vip_users())
        if (seq == m_seq)
            UpdateSeat(seat, users);
    if (seq == m_seq)
        Fire(&IZRDatingListEvt::OnDatingListChange, this);
    const auto stage = ZRDatingStage(info.dating_stage());
    if (seq == m_seq && info.has_dating_stage() && stage != m_stage)
    {
        m_stage = stage;
        Fire(&IZRDatingListEvt::OnDatingStageNoChange, this, stage);
    }
}

void ZRDatingList::UpdateSeat(const VipUser& entry, IZRUserMgr* users)
{
    Row* row = FindRow(ZRSeatType(entry.seat_type()));
    if (!row || !entry.has_seat_no())
        return;
    const uint32_t id = uint32_t(entry.seat_no());
    ZRSeat* seat = row->Find(id);
    if (!seat)
    {
        seat = row->seats.emplace_back(
            Make<ZRSeat>(m_room ? m_room->GetId() : 0, ZRSeatType(entry.seat_type()), id));
        m_hatShowTimer.SetInterval(hatShowInterval);
    }
    const auto user = users ? users->GetUser(entry.uid(), true) : nullptr;
    m_userChanges += seat->Update(entry, user, row->hats);
    if (user)
        users->GetUserProperties(entry.uid(), ZRPropertyType::General);
}

void ZRDatingList::OnHeartBeatInfo(const HeartbeatRsp& news)
{
    if (news.dating_seq() <= m_seq || m_isUpdating || m_patience.Left())
        return;
    GetEssentialDatingInfoReq request;
    request.set_room_id(GetRoomId());
    const auto onReply = [this](const ZRReply& reply, const GetEssentialDatingInfoRsp& seats)
    {
        m_isUpdating = false;
        reply.Succeeded() ? m_patience.Reset() : void(m_patience.Wait());
        if (reply.Succeeded() && seats.has_dating_info())
            ApplyEssentialDatingInfo(seats.dating_info());
    };
    m_isUpdating = m_requests.Send(Command::GetEssentialDatingInfo, request, onReply);
}

void ZRDatingList::OnRoomEntered()
{
    if (GetVipSeatCount())
        m_hatShowTimer.SetInterval(hatShowInterval);
    // The truth game serves all rooms, and still has the screen mode of the one before.
    const auto truthGame = Util::Core::GetService<IZRTruthActGameMgr>();
    if (truthGame && m_seq && truthGame->GetScreenMode() != m_screenMode)
        truthGame->ChangeScreenMode(m_screenMode);
}

// The leading hats of the two sides take turns.
void ZRDatingList::OnHatShowTimer()
{
    const ComPtr<IZRDatingList> held = this;
    const auto show = [this](ZRSeatType type, bool isShown)
    {
        const auto& seats = FindRow(type)->seats;
        const auto leading = std::ranges::find_if(seats, &ZRSeat::GetDatingLevel, &ComPtr<ZRSeat>::Get);
        if (leading != seats.end())
            ComPtr<ZRSeat>(*leading)->ShowFourLevelHat(isShown);
    };
    const bool isFemaleTurn = std::exchange(m_isFemaleHatTurn, !m_isFemaleHatTurn);
    show(ZRSeatType::Male, !isFemaleTurn);
    show(ZRSeatType::Female, isFemaleTurn);
}

ZRSeat* ZRDatingList::Row::Find(uint32_t id) const
{
    const auto found = std::ranges::find(seats, id, [](const auto& seat) { return seat->GetId(); });
    return found == seats.end() ? nullptr : found->Get();
}

ZRSeat* ZRDatingList::FindSeat(const VipUser& entry)
{
    const Row* row = FindRow(ZRSeatType(entry.seat_type()));
    return row && entry.has_seat_no() ? row->Find(uint32_t(entry.seat_no())) : nullptr;
}

ZRDatingList::Row* ZRDatingList::FindRow(ZRSeatType type)
{
    const size_t index = size_t(type) - size_t(ZRSeatType::Male);
    return index < m_rows.size() ? &m_rows[index] : nullptr;
}

uint32_t ZRDatingList::GetSeatCount(ZRSeatType type)
{
    const Row* row = FindRow(type);
    return row ? uint32_t(row->seats.size()) : 0;
}

ComPtr<IZRSeat> ZRDatingList::GetSeat(ZRSeatType type, uint32_t position)
{
    return position < GetSeatCount(type) ? FindRow(type)->seats[position] : nullptr;
}

uint32_t ZRDatingList::GetVipSeatCount()
{
    return GetSeatCount(ZRSeatType::Male) + GetSeatCount(ZRSeatType::Female);
}

ComPtr<IZRSeat> ZRDatingList::GetVipSeat(uint32_t position)
{
    const uint32_t males = GetSeatCount(ZRSeatType::Male);
    return position < males ? GetSeat(ZRSeatType::Male, position)
                            : GetSeat(ZRSeatType::Female, position - males);
}

ComPtr<IZRSeat> ZRDatingList::GetHostSeat() { return FindRow(ZRSeatType::Host)->Find(0); }

std::vector<ComPtr<IZRSeat>> ZRDatingList::GetAllSeats()
{
    std::vector<ComPtr<IZRSeat>> seats;
    for (const Row& row : m_rows)
        seats.insert(seats.end(), row.seats.begin(), row.seats.end());
    return seats;
}

bool ZRDatingList::IsUserOnAudioSeat(uint64_t uid)
{
    for (const Row& row : m_rows)
        for (const auto& seat : row.seats)
            if (const auto user = seat->GetUser(); user && user->GetUid() == uid && seat->GetAudioAuth())
                return true;
    return false;
}

ZRHatContribInfos ZRDatingList::GetHatContribInfos(ZRSeatType side)
{
    const Row* row = FindRow(side);
    return row ? row->hats : ZRHatContribInfos();
}
