#pragma once

#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesTipCtrlLogic.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Ctrl/ZRUserMenuHelper.h"

// A row for a user in the room: head, name, and after it the marks of peerage, role and wealth.
class ZRVisitorListItem : public ComExtension<ZRVisitorListItem, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{5B0E6C1D-83A7-4F52-9D46-E17C2A98B3F0}"_guid;
    static constexpr GUID iid = "{81C8EDF7-1D38-4D8E-8BD4-1F59F676B350}"_guid;

    ZRVisitorListItem();

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin);
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetVisitor(IZRVisitor& visitor);

private:
    void SetRoleIcon(uint32_t flags);
    void SetWealthRank(uint32_t rank);
    void SetIllegal(bool isIllegal);

    WeakPtr<IZRPlugin> m_plugin;
    uint64_t m_uid = 0;

    ComPtr<IQVLabel> m_name;
    ComPtr<IQVImage> m_peerageBadge;
    ComPtr<IQVImage> m_roleIcon;
    ComPtr<IQVImage> m_rankIcon;
    ComPtr<IQVElement> m_illegalGround;
    ZRHeadCtrlHelperBase m_head;
    ZRPeeragesTipCtrlLogic m_peerage;
    ZRUserMenuHelper m_menu;
    EventSink<IZRVisitorMgrEvt> m_visitorEvents;
};
