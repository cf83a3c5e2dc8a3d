#pragma once

#include "Platform/Gui/Listener.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The button "NewbieGuide" of the own panel: it shows the guide for newcomers again. After five clicks the
// button stays hidden.
class ZRGuideEntranceLogic
{
public:
    void Init(IQVElement* panel, IZRPlugin* plugin);

private:
    void ShowButton();
    void OnNewbieGuideClick();

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IQVElement> m_button;
    QVListener m_listener;
};
