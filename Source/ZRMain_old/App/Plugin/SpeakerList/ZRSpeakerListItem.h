#pragma once

#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSpeakerMgr.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Ctrl/ZRUserMenuHelper.h"

// Somebody who is heard: head and name, and a mark for whoever has no seat to speak from.
class ZRSpeakerListItem : public ComExtension<ZRSpeakerListItem, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{DDB8FAE0-2CDD-44C5-AA04-996CA3960AA1}"_guid;
    static constexpr GUID iid = "{EC230750-18EB-4D2B-B147-CF375C3D154E}"_guid;

    ZRSpeakerListItem();

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin);
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetSpeakerInfo(const ZRSpeakerInfo& speaker);

private:
    // The user is null for uid 0.
    void ShowPerson(IZRUser* user);
    std::u16string GetDisplayName(IZRUser* user) const;
    void SetSuspicious(bool isSuspicious);

    WeakPtr<IZRPlugin> m_plugin;
    ZRSpeakerInfo m_speaker;

    ComPtr<IQVLabel> m_name;
    ComPtr<IQVElement> m_illegalGround;
    ZRHeadCtrlHelperBase m_head;
    ZRUserMenuHelper m_menu;
    EventSink<IZRUserEvt> m_userEvents;
};
