#pragma once

#include "Platform/Gui/IQVWebCtrl.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRPageQuestions.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRScriptBridge.h"

// A web page in the room. It can call functions, its owner's and those of ZRScriptBridge, but only while it
// is on the server that the view was told to load. Features show theirs by way of ZRSignedInPage.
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

    // False for what is no http or https address, and where the environment has switched web pages off. The
    // address that is loaded already is loaded again.
    bool Load(std::u16string_view address, QVCache cache = QVCache::Use);

    bool IsAtHome() const;

    // What the bridge does for "CloseWindow", in place of closing the window around the view.
    std::function<void()> onCloseWindow;

private:
    bool AskUser(QVPageQuestion question, std::u16string_view text, std::u16string& answer) override
    {
        return m_questions.Ask(*this, question, text, answer);
    }
    void OnCall(std::u16string_view function, const std::vector<KZValue>& arguments, KZValue* result);

    std::u16string m_address;
    ZRPageQuestions m_questions;
    WeakPtr<IZRPlugin> m_plugin;
    std::unique_ptr<ZRScriptBridge> m_bridge;
    ComPtr<IWebJSHost> m_owner;
    SinkPtr<IWebJSHost> m_calls;
};
