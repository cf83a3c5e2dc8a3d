#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Ctrl/ZRLiveAppButtonLogic.h"
#include "ZRMain_old/App/Ctrl/ZRUserActionButtonLogic.h"
#include "ZRMain_old/App/Ctrl/ZRUserInfoCtrlLogic.h"
#include "ZRMain_old/App/Ctrl/ZRUserMenuHelper.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRAdoreButtonsLogic.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRAudioStateLogic.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRTruthGameStateLogic.h"

#include <array>

// The short profile of a seat's user, which appears over the head. All seats of a window share one panel.
struct IZRUserBriefCtrl : ComExtension<IZRUserBriefCtrl, IQVControl>
{
    static constexpr GUID iid = "{34F1E755-67DE-473B-B6B9-96EC226C2C73}"_guid;

    // To be called before Create.
    virtual void SetPlugin(IZRPlugin* plugin) = 0;
    // False for an empty seat, and while the signed-in user is a guest who chooses and may see no profiles.
    virtual bool SetSeat(IZRSeat* seat) = 0;
};

class ZRUserBriefCtrl : public ControlBase<IZRUserBriefCtrl>
{
public:
    static constexpr GUID clsid = "{5A75CA9E-2D4A-4268-9415-98FB15567B43}"_guid;

    ZRUserBriefCtrl();

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetPlugin(IZRPlugin* plugin) override { m_plugin = plugin; }
    bool SetSeat(IZRSeat* seat) override;

private:
    bool MayShow() const;
    void ShowUser();
    void ShowGivers(uint32_t level, const ZRHatContribInfos& givers);
    void OpenMenu(POINT screen);

    // A user who is among those who gave the most for the guest's hat.
    struct Giver
    {
        ComPtr<IQVImage> picture;
        ZRHeadCtrlHelperBase head;
        uint64_t uid = 0;
    };

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRSeat> m_seat;
    ComPtr<IZRUser> m_user;
    std::array<Giver, 3> m_givers;

    ZRUserInfoCtrlLogic m_userInfo;
    ZRUserInfoSendPMButtonLogic m_sendMessage{u"sendPMButton"};
    ZRAudioStateLogic m_audioState;
    ZRTruthGameStateLogic m_truthGame{ZRTruthGameStateLogic::BriefPanel};
    ZRAdoreButtonsLogic m_adoreButtons;
    ZRLiveAppButtonLogic m_liveApp{ZRLiveAppButtonLogic::BriefPanel};
    ZRUserMenuHelper m_menu;

    EventSink<IZRSeatEvt> m_seatEvents;
    EventSink<IZRDatingListEvt> m_seatsEvents;
};
