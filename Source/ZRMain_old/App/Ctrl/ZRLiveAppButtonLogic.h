#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/Listener.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The button "LiveOnFlickBtn" of a control that shows somebody. It is there for another user who has moved to
// the live-streaming app, and opens the guide to that person.
class ZRLiveAppButtonLogic
{
public:
    // As the usage reports number them.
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
    // A click on the head beside the button: opens that person's card, and reports it from the same place.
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
