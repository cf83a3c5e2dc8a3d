#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"

#include "Platform/Core/Encode.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Env.h"
#include "VUdod/Base/Util/Report.h"

ZRWebView::ZRWebView()
{
    m_calls->JSInvoke = [this](std::u16string_view function, const std::vector<KZValue>& arguments,
                               KZValue* result) { OnCall(function, arguments, result); };
    m_keys->OnSKeyCallback = [this](uint64_t uin, std::u16string_view key, uint32_t error)
    {
        m_keys.ResetEvtSrc();
        if (!error)
            OnSessionKey(uin, key);
    };
}

HRESULT ZRWebView::Create(IQVElement* parent, IKZData* data)
{
    const std::u16string folder = data ? data->GetText("CacheDir") : u"";
    SetCacheFolder(folder.empty() ? std::u16string(FSAlias::GlobalSysTemp) + u"WebkitCache" : folder);
    SetFillParent(true);
    SetScriptHost(m_calls);
    if (const auto plugin = m_plugin.Lock())
    {
        m_bridge = std::make_unique<ZRScriptBridge>(*this, plugin);
        RegisterScriptFunctions(ZRScriptBridge::GetFunctions(), true);
    }
    return IQVWebCtrl::Create(parent, data);
}

void ZRWebView::Serve(const std::vector<std::u16string>& functions, IWebJSHost* owner, bool replace)
{
    m_owner = owner;
    if (replace)
        m_bridge = nullptr;
    RegisterScriptFunctions(functions, replace);
}

bool ZRWebView::Load(std::u16string_view address)
{
    if (ZRUtil::Env::GetWebViewMode())
    {
        Util::Log::Write(Util::Log::Failure, u"WebView", u"load url but web ctrl not created\n");
        return false;
    }
    ZRUtil::Report::ReportAction(u"webview", 0, 0, 0, u"webkit", address);
    m_address = address;
    IQVWebCtrl::Load(address);
    return true;
}

void ZRWebView::LoadWithSessionKey(std::u16string_view address, std::u16string_view cookieDomain)
{
    const auto keys = ZRUtil::Core::GetKeyMgr();
    if (!keys)
        return;
    m_signInAddress = address;
    m_cookieDomain = cookieDomain;
    m_keys.SetEvtSrc(keys);
    keys->RequestSKey();
}

void ZRWebView::OnSessionKey(uint64_t uin, std::u16string_view key)
{
    const std::pair<std::u16string_view, std::u16string> cookies[] = {{u"uin", Util::Text::FromNumber(uin)},
                                                                      {u"skey", std::u16string(key)}};
    for (const auto& [name, value] : cookies)
        if (!SetCookie(m_signInAddress, name, value, m_cookieDomain, u"/"))
            Util::Log::Write(Util::Log::Failure, u"WebView", u"no cookie %s for %s", name, m_signInAddress);
    Load(m_signInAddress);
}

bool ZRWebView::IsAtHome() const
{
    const std::u16string home = Util::Encode::GetUrlHost(m_address);
    return !home.empty() && home == Util::Encode::GetUrlHost(GetAddress());
}

// One call may close the window, and all that belongs to it.
void ZRWebView::OnCall(std::u16string_view function, const std::vector<KZValue>& arguments, KZValue* result)
{
    if (!IsAtHome())
        return Util::Log::Write(Util::Log::Failure, u"WebView", u"%s refused to %s", function, GetAddress());
    const ComPtr<IQVElement> held = this;
    const ComPtr<IQVWin> heldWindow = GetOwnerWin();
    const ComPtr<IWebJSHost> owner = m_owner;
    if ((!m_bridge || !m_bridge->Invoke(function, arguments, result)) && owner)
        ::Call(owner.Get(), &IWebJSHost::JSInvoke, function, arguments, result);
}
