#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesTipCtrlLogic.h"

// Shows the own peerage as the badge "peerages" of the own panel, and makes "name" narrower for it. When the
// peerage rises, the room's visitor list knows that before the profile does.
class ZROwnPeerageLogic
{
public:
    void Init(IQVElement* panel, IZRPlugin* plugin);

private:
    void UpdatePeerage(const ZRPeeragesInfo& peerage);

    ComPtr<IQVImage> m_badge;
    ComPtr<IQVElement> m_name;
    ZRPeeragesTipCtrlLogic m_tip;
    EventSink<IZRUserEvt> m_userEvents;
    EventSink<IZRVisitorMgrEvt> m_visitorEvents;
};
