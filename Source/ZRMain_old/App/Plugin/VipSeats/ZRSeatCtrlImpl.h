#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/ZRUserInfoCtrlLogic.h"
#include "ZRMain_old/App/Ctrl/ZRUserMenuHelper.h"
#include "ZRMain_old/App/Plugin/VipSeats/IZRSeatCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/Wing/ZRWingInfoLogic.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRAudioStateLogic.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRSeatUserBriefCtrlLogic.h"

// What the host's seat and those of the guests have in common: the user's head and name, voice and wing, the
// brief panel under the pointer, and the menu at a right click.
class ZRSeatCtrlImpl : public ControlBase<IZRSeatCtrl>
{
public:
    ZRSeatCtrlImpl();

    // To be called before Create.
    void Init(IZRPlugin* plugin, IZRSeat* seat);
    ComPtr<IZRSeat> GetSeat() override { return m_seat; }

protected:
    // Builds the layout and shows who sits there.
    HRESULT Build(std::u16string_view layout, IQVElement* parent);
    // Somebody else sits here now, or nobody; also at the start.
    virtual void OnUserChange(IZRUser* user) { m_userInfo.SetUser(this, user); }
    virtual bool HasMenu(IZRUser* user) const { return user; }
    void OnMessage(IQVElement* source, QVMessage& message) override;

    ComPtr<IZRPlugin> GetPlugin() const { return m_plugin.Lock(); }

    ComPtr<IZRSeat> m_seat;
    ZRSeatUserBriefCtrlLogic m_brief;

private:
    WeakPtr<IZRPlugin> m_plugin;
    ZRUserInfoCtrlLogic m_userInfo;
    ZRAudioStateLogic m_audioState;
    ZRWingInfoLogic m_wing;
    ZRUserMenuHelper m_menu;
    EventSink<IZRSeatEvt> m_seatEvents;
};
