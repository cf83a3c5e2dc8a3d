#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Include/IZRDatingStage.h"

// Follows the guests' seats while the stage runs. A stage that starts hears of every seat as if its user had
// just sat down and chosen.
template <class Interface, class Events>
class ZRDatingStageImpl : public ComClass<Interface, IEventSrcImpl<Events>>
{
public:
    HRESULT Start() override
    {
        if (!m_datingList)
            return E_FAIL;
        this->SetFireMode(true, true);
        for (uint32_t i = 0; i < m_datingList->GetVipSeatCount(); ++i)
            if (const auto seat = m_datingList->GetVipSeat(i))
            {
                m_seatEvents.AddEvtSrc(seat, i);
                OnUserChange(seat);
            }
        m_listEvents.SetEvtSrc(m_datingList);
        FollowChoices();
        return S_OK;
    }

    void Stop() override
    {
        m_seatEvents.RemoveAllEvtSrc();
        m_listEvents.ResetEvtSrc();
        this->SetFireMode(false, false);
    }

    int32_t GetStageNo() override { return m_previousStageNo; }

protected:
    // Row and number: a server may count each row from 1.
    using SeatKey = std::pair<ZRSeatType, uint32_t>;
    static SeatKey KeyOf(IZRSeat* seat) { return {seat->GetSeatType(), seat->GetId()}; }

    ZRDatingStageImpl(IZRDatingList* datingList, int32_t previousStageNo)
        : m_datingList(datingList),
          m_previousStageNo(previousStageNo)
    {
        this->SetFireMode(false, false);
        m_seatEvents->OnUserChange = [this](IZRSeat* seat, IZRUser*) { OnUserChange(seat); };
        m_listEvents->OnDatingListChange = [this](IZRDatingList*) { FollowChoices(); };
    }

    virtual void OnUserChange(IZRSeat*) {}
    // The user of the first seat has chosen that of the second; nobody, if it is null.
    virtual void OnChoice(IZRSeat* /*chooser*/, IZRSeat* /*chosen*/) {}

    const ComPtr<IZRDatingList> m_datingList;

private:
    // Called when all seats are up to date: a message may name a choice before it seats the chosen user.
    void FollowChoices()
    {
        const ComPtr<IUnknown> held = static_cast<Interface*>(this);
        for (uint32_t i = 0; i < m_datingList->GetVipSeatCount(); ++i)
            if (const auto seat = m_datingList->GetVipSeat(i))
                OnChoice(seat, ZRUtil::Kernel::FindSeatByUid(m_datingList, seat->GetLoverUserId()));
    }

    const int32_t m_previousStageNo;
    EventSink<IZRSeatEvt> m_seatEvents;
    EventSink<IZRDatingListEvt> m_listEvents;
};
