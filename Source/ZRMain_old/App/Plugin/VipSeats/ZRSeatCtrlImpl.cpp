#include "ZRMain_old/App/Plugin/VipSeats/ZRSeatCtrlImpl.h"

ZRSeatCtrlImpl::ZRSeatCtrlImpl() : m_userInfo(u"platformres:VipSeats/seat_vacant.svg")
{
    m_seatEvents->OnUserChange = [this](IZRSeat*, IZRUser* user) { OnUserChange(user); };
}

void ZRSeatCtrlImpl::Init(IZRPlugin* plugin, IZRSeat* seat)
{
    m_plugin = plugin;
    m_seat = seat;
    m_menu.SetPlugin(plugin);
}

HRESULT ZRSeatCtrlImpl::Build(std::u16string_view layout, IQVElement* parent)
{
    const auto plugin = GetPlugin();
    if (!m_seat || !plugin || FAILED(LoadLayout(layout, parent)))
        return E_FAIL;
    m_audioState.Init(this, plugin, m_seat);
    m_brief.Init(this, plugin);
    m_wing.Init(Find<IQVFrame>(u"WingFrame"), m_seat);
    m_seatEvents.SetEvtSrc(m_seat);
    OnUserChange(m_seat->GetUser());
    return S_OK;
}

void ZRSeatCtrlImpl::OnMessage(IQVElement* source, QVMessage& message)
{
    ControlBase::OnMessage(source, message);
    if (message.number != QVMsg::RightClick || message.handled)
        return;
    const auto user = m_seat ? m_seat->GetUser() : nullptr;
    if (!HasMenu(user))
        return;
    message.handled = true;
    m_menu.PopupMenu(message.point, this, {.uid = user->GetUid(), .seat = m_seat});
}
