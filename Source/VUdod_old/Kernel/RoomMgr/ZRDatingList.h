#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/Timer.h"
#include "VUdod/Base/Util/Patience.h"
#include "VUdod/Base/Util/Requests.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoomPart.h"

#include <array>

class ZRSeat;
struct IZRUserMgr;

// The same news of the seats may come several times, in replies and in pushes. It carries a growing number,
// by which the list takes it only once.
class ZRDatingList : public ComClass<IZRDatingList, IZRDatingListModify, IEventSrcImpl<IZRDatingListEvt>>,
                     public ZRRoomPart
{
public:
    static constexpr GUID clsid = "{69A929ED-909C-4E65-B1D7-A1CC4B3C30C0}"_guid;

    ZRDatingList();
    ~ZRDatingList() override;

    void ApplyEssentialDatingInfo(const mavu::love::EssentialDatingInfo& info) override;
    // Fetches the seats when the server has newer ones.
    void OnHeartBeatInfo(const mavu::love::HeartbeatRsp& news);
    // Between two visits the list is kept, but the timer rests by which the hats of the two rows take turns.
    void OnRoomEntered();
    void OnRoomLeft() { m_hatShowTimer.Erase(); }

    // Grows whenever somebody sits down or gets up.
    uint32_t GetUserChanges() const { return m_userChanges; }

    ZRDatingStage GetDatingStageNo() override { return m_stage; }
    uint32_t GetSeatCount(ZRSeatType type) override;
    ComPtr<IZRSeat> GetSeat(ZRSeatType type, uint32_t position) override;
    uint32_t GetVipSeatCount() override;
    ComPtr<IZRSeat> GetVipSeat(uint32_t position) override;
    ComPtr<IZRSeat> GetHostSeat() override;
    std::vector<ComPtr<IZRSeat>> GetAllSeats() override;
    bool IsUserOnAudioSeat(uint64_t uid) override;
    ZRHatContribInfos GetHatContribInfos(ZRSeatType side) override;

private:
    struct Row
    {
        ZRSeat* Find(uint32_t id) const;

        std::vector<ComPtr<ZRSeat>> seats;
        ZRHatContribInfos hats;
    };

    // Null for what is no row of seats.
    Row* FindRow(ZRSeatType type);
    ZRSeat* FindSeat(const mavu::love::VipUser& entry);
    void UpdateSeat(const mavu::love::VipUser& seat, IZRUserMgr* users);
    void OnHatShowTimer();

    std::array<Row, 3> m_rows; // by ZRSeatType, from Male
    ZRDatingStage m_stage = ZRDatingStage::Unknown;
    int32_t m_screenMode = 0;
    uint32_t m_seq = 0;
    uint32_t m_userChanges = 0;
    bool m_isUpdating = false;
    bool m_isFemaleHatTurn = false;

    CKZTimerCallbackPtr m_hatShowTimer;
    ZRPatience m_patience; // before a heartbeat asks again, when no answer came
    ZRRequests m_requests;
};
