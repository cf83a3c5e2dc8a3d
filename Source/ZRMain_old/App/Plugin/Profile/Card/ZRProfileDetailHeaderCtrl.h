#pragma once

#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesTipCtrlLogic.h"
#include "ZRMain_old/App/Ctrl/Photos/ZRShapedImageHelper.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Ctrl/ZRLiveAppButtonLogic.h"
#include "ZRMain_old/App/Plugin/Profile/ZRFollowButtonLogic.h"

// A head picture as a ground: blurred, and as large as the element.
class ZRHeadBkgCtrlHelper final : public ZRShapedImageHelper
{
public:
    ZRHeadBkgCtrlHelper();

protected:
    TexturePtr Compose(const TexturePtr& picture) override;
};

// The top of a profile card: head, name, numbers and peerage, the buttons to follow and to end the editing,
// and a line for tips.
class ZRProfileDetailHeaderCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{7F9FD6DB-BB90-447C-B5D2-C90C75C5247E}"_guid;

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void LoadUser(IZRUser* user);
    void ShowEditButtons(bool canSave, bool canCancel);
    // Shows the tip for three seconds.
    void ShowEditTip(std::u16string_view text);

    // Called for a click on the own head.
    std::function<void()> onHeadClick = [] {};
    std::function<void()> onFollowChange = [] {};

protected:
    void OnDestroy() override { m_userEvents.ResetEvtSrc(); }

private:
    void ShowUser(IZRUser& user);
    void Show(std::u16string_view name, bool show);

    WeakPtr<IZRPlugin> m_plugin;
    bool m_isOwn = false;
    std::u16string m_backgroundUrl;
    ComPtr<IQVLabel> m_tip;
    CKZTimerCallbackPtr m_tipTime{[this](uint32_t) { m_tip->SetHidden(true); }};

    ZRHeadCtrlHelper m_head;
    ZRHeadBkgCtrlHelper m_background;
    ZRPeeragesTipCtrlLogic m_peerage;
    ZRFollowButtonLogic m_follow;
    ZRLiveAppButtonLogic m_liveApp{ZRLiveAppButtonLogic::ProfileCard};
    EventSink<IZRUserEvt> m_userEvents;
};
