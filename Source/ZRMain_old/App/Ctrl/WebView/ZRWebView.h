#pragma once

#include "Platform/Gui/IQVWebCtrl.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRPageQuestions.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRScriptBridge.h"

// A web page in the room. The page can call functions of its owner and of ZRScriptBridge, but only while it
// is on the server that the view was told to load. Features use ZRSignedInPage, which contains this view.
class ZRWebView : public ControlBase<IQVWebCtrl>
{
public:
    static constexpr GUID clsid = "{0555BBAC-889B-4FAB-9ACB-A966E8B43901}"_guid;

    ZRWebView();

    // To be set before Create. Without a plugin, pages can only call their owner's functions.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    // The data may name a "CacheDir", the folder of the page's cache.
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // Lets the page call these functions of the owner, in addition to all others or in place of them.
    void Serve(const std::vector<std::u16string>& functions, IWebJSHost* owner, bool replace = false);

    // False if the address is not http or https, or if the environment has switched web pages off. An address
    // that is loaded already is loaded again.
    bool Load(std::u16string_view address, QVCache cache = QVCache::Use);

    bool IsAtHome() const;

    // What "CloseWindow" does. By default, it closes the window around the view.
    std::function<void()> onCloseWindow;

private:
    bool AskUser(QVPageQuestion question, std::u16string_view text, std::u16string& answer) override
    {
        return m_questions.Ask(*this, question, text, answer);
    }
    void NoteRefusal(std::u16string_view function);
    void OnCall(std::u16string_view function, const std::vector<KZValue>& arguments, KZValue* result);

    std::u16string m_address;
    bool m_hasRefused = false;
    ZRPageQuestions m_questions;
    WeakPtr<IZRPlugin> m_plugin;
    std::unique_ptr<ZRScriptBridge> m_bridge;
    ComPtr<IWebJSHost> m_owner;
    SinkPtr<IWebJSHost> m_calls;
};
