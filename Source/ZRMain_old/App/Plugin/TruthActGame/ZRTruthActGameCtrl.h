#pragma once

#include "Platform/Core/Timer.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod/Base/Util/Patience.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Include/IZRBaseCtrl.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The truth game on the big screen: the auction, then who may ask, then the question. When the time of an
// auction is over, the host's screen closes it.
struct IZRTruthActGameCtrl : ComExtension<IZRTruthActGameCtrl, IZRBaseCtrl>
{
    static constexpr GUID iid = "{2E3B25F3-2303-495A-95D1-14027B6150DF}"_guid;

    // To be called before Create.
    virtual void SetPlugin(IZRPlugin* plugin) = 0;
    // Without a host the control is hidden and still; the next host finds the game as it is by then.
    virtual void OnHostChange() = 0;
};

class ZRTruthActGameCtrl : public ControlBase<IZRTruthActGameCtrl>
{
public:
    static constexpr GUID clsid = "{6D0DBF8F-98C8-4007-839C-50F1EE634C7F}"_guid;

    ZRTruthActGameCtrl();

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetPlugin(IZRPlugin* plugin) override { m_plugin = plugin; }
    void OnHostChange() override;

private:
    void OnDestroy() override;
    void OnGameEvent(IZRTruthActGameMgr* source, int32_t type);
    void ShowGame();
    void Dismiss();
    void ShowGuestBrief();
    void EnableButtons();
    void AddPrice();
    void AskGuest();

    void RestartCountDown();
    void StopCountDown();
    void ShowSeconds(std::optional<uint64_t> seconds);
    void OnTimer();
    void DrawCountDownRing(QVPaint& paint);

    bool IsSelfHost() const;

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRTruthActGameMgr> m_game;
    ZRTruthActGameInfo m_shown;
    uint64_t m_secondsLeft = 0;

    ComPtr<IQVElement> m_ring;
    ZRHeadCtrlHelperBase m_head;
    CKZTimerCallbackPtr m_ticks;
    ZRPatience m_closingPause; // before the next try, when the server refuses to end the auction
    EventSink<IZRTruthActGameMgrEvt> m_gameEvents;
};
