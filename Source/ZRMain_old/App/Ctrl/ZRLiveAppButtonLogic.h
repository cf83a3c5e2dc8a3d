#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/Listener.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The button "LiveOnFlickBtn" of a control that shows a user. The button is visible for other users who have
// moved to the live-streaming app, and opens the page that leads to them.
class ZRLiveAppButtonLogic
{
public:
    // Where the control is, as a number in the usage reports.
    enum Place : int32_t
    {
        AdoreList = 2,
        BriefPanel = 3,
        ProfileCard = 4
    };

    explicit ZRLiveAppButtonLogic(Place place) : m_place(place) {}

    void Init(IQVElement* control, IZRPlugin* plugin);
    // 0 for nobody.
    void SetUser(uint64_t uid);
    // For clicks on the head beside the button: opens the user's card, and reports from which place.
    void OpenProfileCard() const;

private:
    void ShowButton();
    void OnMigrateToFlickBtnClick();

    const Place m_place;
    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IQVElement> m_button;
    uint64_t m_uid = 0;
    QVListener m_listener;
    EventSink<IZRUserMgrEvt> m_events;
};
