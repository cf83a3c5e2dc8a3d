#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Listener.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The truth game on a seat or in the brief panel: the icon of a guest whose auction has a winner and, beside
// it, the button for the winner, who may ask. Both open the window of the questions.
class ZRTruthGameStateLogic
{
public:
    enum Place
    {
        Seat,
        BriefPanel
    };

    explicit ZRTruthGameStateLogic(Place place);
    ~ZRTruthGameStateLogic();

    // Call this again for each seat that the control shows. The control must outlive this object.
    void Init(IQVElement* control, IZRPlugin* plugin, IZRSeat* seat);

private:
    void RefreshIcon();
    void ShowAskButton(bool show);
    void PlaceAskButton();
    void OnGameIconClick();
    uint64_t GetUid() const;

    const Place m_place;
    IQVElement* m_control = nullptr; // not counted: it owns this object
    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRSeat> m_seat;
    ComPtr<IQVButton> m_icon;
    ComPtr<IQVElement> m_askButton; // in the middle or the brief panel, while it is shown

    QVListener m_listener;
    EventSink<IZRSeatEvt> m_seatEvents;
    EventSink<IZRTruthActGameMgrEvt> m_gameEvents;
};
