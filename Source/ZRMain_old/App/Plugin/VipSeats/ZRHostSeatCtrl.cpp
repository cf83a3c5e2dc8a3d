#include "ZRMain_old/App/Plugin/VipSeats/ZRHostSeatCtrl.h"

HRESULT ZRHostSeatCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(Build(u"platformxtml_old:VipSeats.xml|HostSeat", parent)))
        return E_FAIL;
    m_subscribe.Init(this);
    OnUserChange(m_seat->GetUser());
    return S_OK;
}

void ZRHostSeatCtrl::OnUserChange(IZRUser* user)
{
    ZRSeatCtrlImpl::OnUserChange(user);
    m_subscribe.SetHostUid(user ? user->GetUid() : 0);
}
