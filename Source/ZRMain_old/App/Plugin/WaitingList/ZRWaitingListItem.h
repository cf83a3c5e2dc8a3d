#pragma once

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Wait.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/ZRUserInfoCtrlLogic.h"
#include "ZRMain_old/App/Ctrl/ZRUserMenuHelper.h"

// Somebody who waits for a seat: head and texts, a mark for those who have a microphone, and the button with
// which the host brings people up.
class ZRWaitingListItem : public ComExtension<ZRWaitingListItem, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{D5A07F26-5F7A-4879-A317-10126101EC21}"_guid;
    static constexpr GUID iid = "{2E5DCA89-9AF0-495B-B4D7-2AC0901D9153}"_guid;

    ZRWaitingListItem();

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin);
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetUser(IZRUser* user, bool canBringUp);

protected:
    void OnMessage(IQVElement* source, QVMessage& message) override;

private:
    uint64_t GetUid() const;
    void BringUp();
    void OnBroughtUp(uint32_t code);

    WeakPtr<IZRPlugin> m_plugin;
    ZRUserInfoCtrlLogic m_userInfo;
    ZRUserMenuHelper m_menu;
    ComPtr<IQVButton> m_bringUp;
    std::shared_ptr<void> m_asking;
    SinkPtr<IZRActionEvt> m_actionEvents;
};
