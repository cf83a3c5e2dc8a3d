#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"

// The recharge activity as a frame, for layouts that name it by its class id.
class ZRChargeActivityCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{D0305C14-A924-418E-85F2-3BD0A0A4180D}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* = nullptr) override
    {
        return LoadLayout(u"platformxtml:ChargeActivity\\ChargeActivity.xml|ChargeActivityFrame", parent);
    }
};
