#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Core/WebOrigin.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Util/Core.h"
#include "ZRMain_old/App/Ctrl/WebView/ZROpenedWindow.h"

namespace
{
// A text that the layout may have beside the view's frame: the title, or "PageLoading", which is shown until
// the page is there.
ComPtr<IQVText> FindBeside(IQVElement& view, std::u16string_view name)
{
    const auto frame = view.GetParent();
    if (const auto around = frame ? frame->GetParent() : nullptr)
        for (const auto& sibling : around->GetChildren())
            if (sibling->GetName() == name)
                return Query<IQVText>(sibling);
    return nullptr;
}
} // namespace

ZRSignedInPage::ZRSignedInPage()
{
    m_calls->JSInvoke = [this](std::u16string_view name, const std::vector<KZValue>& arguments, KZValue*)
    { OnCall(name, arguments); };
    m_keys->OnSKeyCallback = [this](uint64_t uin, std::u16string_view key, uint32_t error)
    {
        m_keys.ResetEvtSrc();
        if (error)
            Util::Log::Write(Util::Log::Failure, u"WebView", u"no session key, error %u", error);
        OnKey(uin, error ? std::u16string_view() : key);
    };
}

ZRSignedInPage::~ZRSignedInPage() { Drop(); }

void ZRSignedInPage::Drop()
{
    m_wish.reset();
    m_closing.Erase();
    if (const auto view = std::exchange(m_view, nullptr))
        view->Destroy();
}

bool ZRSignedInPage::Create(IQVElement* frame, Manner manner)
{
    Drop();
    if (!frame || frame->IsDestroyed())
        return false;
    m_manner = std::move(manner);
    m_view = Make<ZRWebView>();
    m_view->SetPlugin(std::exchange(m_manner.bridgeTo, nullptr));
    m_view->Create(frame);
    m_view->onCloseWindow = [this] { Close(); };
    m_view->onOpens = [this] { return Make<ZROpenedWindow>()->Build(m_view); };
    m_listener.On(m_view, QVPageEvent::Closes, [this] { Close(); });
    // At each change of the address, and not only at each load: a page of another server may never raise
    // PageLoaded, and a script can replace the content of a page that a server has sent.
    m_listener.On(m_view, QVPageEvent::Moved, [this] { OnMoved(); });
    m_listener.On(m_view, QVPageEvent::Begun,
                  [this] { m_view->SetHidden(m_isRefused); }); // after one that failed
    // Pages without a background of their own count on white. In a dark window white would flash during the
    // load, so it is set only when such a page is there.
    m_view->SetBackgroundColor(0);
    if (!m_manner.isSeeThrough)
        m_listener.On(m_view, QVPageEvent::Ground,
                      [this](IKZData* ground)
                      {
                          if (ground->GetNumber<bool>("bOpaque"))
                              m_view->SetBackgroundColor(0);
                          else
                              m_view->SetStyle(u"WebCtrl");
                      });
    std::vector<std::u16string> names;
    for (const Function& function : m_manner.functions)
        names.push_back(function.name);
    m_view->Serve(names, m_calls);
    m_listener.On(m_view, QVEvent::PageLoaded,
                  [this](IKZData* load)
                  {
                      if (!m_isRefused)
                          OnLoaded(load->GetNumber<bool>("bFailed"), load->GetNumber<bool>("bEmpty"));
                  });
    return true;
}

// --- Key, cookies, page

void ZRSignedInPage::Load(std::u16string_view address)
{
    m_closing.Erase();
    m_address = address;
    if (const auto note = IsThere() ? FindBeside(*m_view, u"PageLoading") : nullptr)
        note->SetText(KZLoadString(u"PageLoading")); // it may still speak of the page before
    AskForKey({m_address, true});
}

void ZRSignedInPage::TryAgain()
{
    if (m_hasFailed)
        Load(std::u16string(m_address));
}

void ZRSignedInPage::SignIn(std::u16string_view address) { AskForKey({std::u16string(address), false}); }

void ZRSignedInPage::AskForKey(Wish wish)
{
    if (!IsThere())
        return;
    m_wish = std::move(wish);
    if (m_manner.askForKey)
        m_manner.askForKey(
            [this, view = m_view](uint64_t uin, std::u16string_view key)
            {
                // While the view is there, so is this page.
                if (!view->IsDestroyed())
                    OnKey(uin, key);
            });
    else if (const auto keys = ZRUtil::Core::GetKeyMgr())
    {
        m_keys.SetEvtSrc(keys);
        keys->RequestSKey();
    }
    else
        OnKey(0, {});
}

void ZRSignedInPage::OnKey(uint64_t uin, std::u16string_view key)
{
    const auto wish = std::exchange(m_wish, std::nullopt);
    if (!wish || !IsThere())
        return;
    if (!key.empty())
        SetCookies(wish->address, uin, key);
    if (!wish->loads)
        return;
    m_isRefused = key.empty() || !m_view->Load(wish->address, m_manner.cache);
    if (m_isRefused)
        OnLoaded(true, true);
}

void ZRSignedInPage::SetCookies(std::u16string_view address, uint64_t uin, std::u16string_view key)
{
    const std::u16string domain = KZLoadString(m_manner.cookieDomain);
    const auto set = [&](std::u16string_view name, std::u16string_view value)
    { return m_view->SetCookie(address, name, value, domain, u"/"); };
    const auto origin = WebOrigin::Of(address);
    if (!origin || !origin->KeepsSecrets() ||
        !set(u"uin", m_manner.uinPrefix + Util::Text::FromNumber(uin)) || !set(u"skey", key))
        Util::Log::Write(Util::Log::Failure, u"WebView", u"no cookies for %s", address);
}

bool ZRSignedInPage::LoadAtOnce(std::u16string_view address)
{
    m_closing.Erase();
    return IsThere() && m_view->Load(address, m_manner.cache);
}

void ZRSignedInPage::OnLoaded(bool hasFailed, bool isEmpty)
{
    m_hasFailed = hasFailed;
    // The engine's own error page is English, and white.
    m_view->SetHidden(isEmpty);
    if (const auto note = FindBeside(*m_view, u"PageLoading"))
    {
        note->SetText(KZLoadString(u"PageFailed"));
        note->SetHidden(!isEmpty);
    }
    if (isEmpty)
        m_view->SetBackgroundColor(0);
    // A window that holds only the page gives it the focus, too.
    if (!hasFailed && !m_manner.close)
        m_view->SetFocus();
    if (hasFailed)
        TellLost();
}

void ZRSignedInPage::OnMoved()
{
    NameServer();
    if (!IsAtHome())
        TellLost();
}

void ZRSignedInPage::NameServer()
{
    const auto title = FindBeside(*m_view, u"title");
    const bool isOurs = IsAtHome();
    if (!title || (isOurs && !m_ownTitle))
        return;
    if (!m_ownTitle)
        m_ownTitle = {title->GetText(), title->IsHidden()};
    const auto origin = WebOrigin::Of(m_view->GetAddress());
    const std::u16string server = origin ? origin->ShownHost() : KZLoadString(u"PageOfNobody");
    title->SetText(isOurs ? m_ownTitle->text : server);
    if (m_ownTitle->isHidden)
    {
        title->SetHidden(isOurs);
        m_view->GetParent()->SetMargins(0, isOurs ? 0 : title->GetSize().cy, 0, 0);
    }
    if (const auto window = m_view->GetOwnerWin())
        window->SetCaption(title->GetText());
}

void ZRSignedInPage::TellLost()
{
    if (const auto tell = m_manner.onLost)
        tell();
}

// --- What the page asks for

void ZRSignedInPage::OnCall(std::u16string_view name, const std::vector<KZValue>& arguments)
{
    const auto function = std::ranges::find(m_manner.functions, name, &Function::name);
    if (function == m_manner.functions.end())
        return;
    // A copy: the handler may end this page.
    const auto run = function->run;
    run(ZRScriptBridge::GetTexts(arguments));
}

void ZRSignedInPage::Close()
{
    if (IsThere())
        m_closing.SetTimeout(m_manner.closeDelay);
}

void ZRSignedInPage::OnCloseDue()
{
    if (!IsThere())
        return;
    if (const auto close = m_manner.close)
        close();
    else if (const auto window = m_view->GetOwnerWin())
        window->Close();
}
