#pragma once

#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod_old/Include/ZR/Kernel_old/ZRPeeragesInfo.h"
#include "ZRMain_old/App/Ctrl/FloatingLogic.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// A peerage's badge, and the tip that comes up when the pointer rests on it.
//
//     m_peerage.SetPlugin(plugin);
//     m_peerage.Init(Find<IQVImage>(u"peerages"), user->GetPeeragesInfo(), isSelf, true);
class ZRPeeragesTipCtrlLogic final : public FloatingLogic
{
public:
    ~ZRPeeragesTipCtrlLogic() override { TakeDown(); }

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    // Call this again for each change and each person. The badge gets the picture of the peerage; without a
    // peerage the badge is hidden, and the answer is false. The tip has a window of its own, or else all
    // badges in the room window share one tip.
    bool Init(IQVImage* badge, const ZRPeeragesInfo& peerage, bool isOwn, bool hasOwnWindow);

private:
    ComPtr<IQVFrame> CreateFrame() override;
    void ShowFrame(IQVFrame* frame) override;
    ComPtr<IQVElement> GetPlaceOfTip(IQVElement* badge);
    void TakeDown();

    WeakPtr<IZRPlugin> m_plugin;
    ZRPeeragesInfo m_peerage;
    bool m_isOwn = false;
    bool m_hasOwnWindow = false;
    ComPtr<IQVWin> m_window; // from the first hover on
    QVListener m_listener;
};
