#pragma once

#include "Platform/Gui/IQVTipWin.h"
#include "Platform/Gui/Listener.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesTipCtrl.h"

class CChatViewEx;

// What comes up when the pointer rests on an icon in the chat: its caption at the pointer, or under the
// badge of a peerage the tip into which the pointer can move.
class ZRChatTips
{
public:
    explicit ZRChatTips(CChatViewEx& view) : m_view(view) {}
    ~ZRChatTips() { Destroy(); }

    // A caption for which Show opens the tip of this peerage.
    static std::u16string CaptionOf(const ZRPeeragesInfo& peerage, uint64_t uid);

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    // The rectangle is the picture's, in pixels of the view.
    void Show(std::u16string_view caption, const RECT& rect, uint32_t placementId);
    // The pointer has left the picture.
    void Leave();
    void Destroy();

private:
    void ShowCaption(std::u16string_view caption);
    void ShowPeerage(std::string_view description, const RECT& rect);
    bool CreatePeeragesTip();
    void CheckPeeragesTip();

    CChatViewEx& m_view;
    WeakPtr<IZRPlugin> m_plugin;
    uint32_t m_placementId = 0; // of the picture whose tip came last
    ComPtr<IQVTipWin> m_captionTip;
    ComPtr<IZRPeeragesTipCtrl> m_peeragesTip;
    QVListener m_listener;
    CKZTimerCallbackPtr m_check{[this](uint32_t) { CheckPeeragesTip(); }};
};
