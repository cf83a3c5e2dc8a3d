#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/WebOrigin.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Util/Env.h"
#include "VUdod/Base/Util/Report.h"

ZRWebView::ZRWebView()
{
    m_calls->JSInvoke = [this](std::u16string_view function, const std::vector<KZValue>& arguments,
                               KZValue* result) { OnCall(function, arguments, result); };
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

bool ZRWebView::Load(std::u16string_view address, QVCache cache)
{
    if (ZRUtil::Env::GetWebViewMode())
    {
        Util::Log::Write(Util::Log::Failure, u"WebView", u"load url but web ctrl not created\n");
        return false;
    }
    if (!WebOrigin::Of(address))
    {
        Util::Log::Write(Util::Log::Failure, u"WebView", u"webkit Load url %s failed\n", address);
        return false;
    }
    ZRUtil::Report::ReportAction(u"webview", 0, 0, 0, u"webkit", address);
    m_address = address;
    m_questions = {};
    m_hasRefused = false;
    IQVWebCtrl::Load(address, cache);
    return true;
}

// A strange page could fill the disk with its calls, so the log has one for each page that we load.
void ZRWebView::NoteRefusal(std::u16string_view function)
{
    if (std::exchange(m_hasRefused, true))
        return;
    const auto origin = WebOrigin::Of(GetAddress());
    Util::Log::Write(Util::Log::Failure, u"WebView", u"%s refused to %s", function,
                     origin ? origin->ToText() : u"a page without a server");
}

bool ZRWebView::IsAtHome() const
{
    const auto home = WebOrigin::Of(m_address);
    const auto shown = WebOrigin::Of(GetAddress());
    return home && shown && home->Covers(*shown);
}

// The called function may close the window, so view, window and owner are held until it returns.
void ZRWebView::OnCall(std::u16string_view function, const std::vector<KZValue>& arguments, KZValue* result)
{
    if (!IsAtHome())
        return NoteRefusal(function);
    const ComPtr<IQVElement> held = this;
    const ComPtr<IQVWin> heldWindow = GetOwnerWin();
    const ComPtr<IWebJSHost> owner = m_owner;
    if ((!m_bridge || !m_bridge->Invoke(function, arguments, result)) && owner)
        ::Call(owner.Get(), &IWebJSHost::JSInvoke, function, arguments, result);
}
