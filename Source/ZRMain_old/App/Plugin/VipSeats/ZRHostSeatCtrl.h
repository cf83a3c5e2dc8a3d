#pragma once

#include "ZRMain_old/App/Plugin/VipSeats/ZRHostSubscribe.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRSeatCtrlImpl.h"

// The host's seat. Visitors can follow the host there.
class ZRHostSeatCtrl : public ZRSeatCtrlImpl
{
public:
    static constexpr GUID clsid = "{BE21066F-B8E0-4345-BF32-2BC5A6BEFD01}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

protected:
    void OnUserChange(IZRUser* user) override;

private:
    ZRHostSubscribe m_subscribe;
};
