#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVWebCtrl.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod/Include/ZR/Core/IZRKeyMgr.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRScriptBridge.h"

// A web page in the room. It can call functions, its owner's and those of ZRScriptBridge, but only while it
// is on the host that the view was told to load.
//
//     m_page->SetPlugin(plugin);
//     m_page->Create(Find(u"PageFrame"));
//     m_page->Serve({u"OpenFirstChargeWnd"}, m_scripts);
//     m_page->LoadWithSessionKey(address, KZLoadString(u"CookieDomain_Activity", u"platform"));
class ZRWebView : public ControlBase<IQVWebCtrl>
{
public:
    static constexpr GUID clsid = "{0555BBAC-889B-4FAB-9ACB-A966E8B43901}"_guid;

    ZRWebView();

    // Through it pages reach the room. Without one before Create, there are only the owner's functions.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    // The record may name a "CacheDir".
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // The owner's functions. They may take the place of all others.
    void Serve(const std::vector<std::u16string>& functions, IWebJSHost* owner, bool replace = false);

    // False where the environment has switched web pages off.
    bool Load(std::u16string_view address);
    // Signs the page in first, by cookies that go to this domain alone. Without a session key, nothing is
    // loaded.
    void LoadWithSessionKey(std::u16string_view address, std::u16string_view cookieDomain);

    bool IsAtHome() const;

private:
    void OnCall(std::u16string_view function, const std::vector<KZValue>& arguments, KZValue* result);
    void OnSessionKey(uint64_t uin, std::u16string_view key);

    std::u16string m_address;
    // What is loaded when the session key has come.
    std::u16string m_signInAddress;
    std::u16string m_cookieDomain;
    WeakPtr<IZRPlugin> m_plugin;
    std::unique_ptr<ZRScriptBridge> m_bridge;
    ComPtr<IWebJSHost> m_owner;
    SinkPtr<IWebJSHost> m_calls;
    EventSink<IZRKeyMgrEvt> m_keys;
};
