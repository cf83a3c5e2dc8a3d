#pragma once

#include "ZRMain_old/App/Ctrl/ZRHallWatch.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"
#include "ZRMain_old/App/Plugin/SignInActivity/SignInActivityCtrl.h"
#include "ZRMain_old/App/Plugin/SignInActivity/SignInTipsCtrl.h"

// The daily sign-in: its entry in the own panel, its window, and a tip that is shown once. The plugin table
// has no line for this plugin, because the host creates it.
class ZRSignInActivityPlugin : public ComClass<IZRPluginImpl<>>
{
public:
    static constexpr GUID clsid = "{8E3B6C47-1F5A-4D92-B0C8-74A9D2E61F35}"_guid;

private:
    void OnInit() override;
    void OnUninit() override;

    void InitSignEntry();
    void ShowSignInActivityWnd();
    void OnTabChanged(bool isInHall);

    // Tip and window exist from Init to Uninit.
    ComPtr<SignInTipsCtrl> m_tips;
    ComPtr<SignInActivityCtrl> m_window;
    ZRHallWatch m_hall;
    QVListener m_listener;
};
