#pragma once

#include "Platform/Core/Timer.h"
#include "VUdod/Include/ZR/Core/IZRKeyMgr.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"

// A web page that knows the signed-in user, by the cookies "uin" and "skey". The class that shows the page
// holds this object as a member, and decides where the page lies and when its window closes.
//
//     m_page.Create(Find(u"PageFrame"),
//                   {.functions = {{u"OpenUserInfoCard", [this](std::u16string_view uid) { ShowCard(uid); }},
//                                  {u"CloseWindow", [this] { m_page.Close(); }}}});
//     m_page.Load(address);
class ZRSignedInPage
{
public:
    // A function that the page may call. The handler takes as many texts as it needs; a call that does not
    // begin with so many texts is ignored.
    struct Function
    {
        template <class Handler>
        Function(std::u16string_view name, Handler handler) : name(name),
                                                              run(Bind(std::function(handler)))
        {
        }

        std::u16string name;
        std::function<void(const std::vector<std::u16string>& texts)> run;
    };

    // Takes the session key, or an empty one if there is none. The answer may come late, or never.
    using KeyAnswer = std::function<void(uint64_t uin, std::u16string_view key)>;

    struct Manner
    {
        std::vector<Function> functions;
        // With a plugin, pages can also call the functions of ZRScriptBridge, whose "CloseWindow" is Close.
        IZRPlugin* bridgeTo = nullptr;
        // Fetches the session key. By default, the host's key manager is asked.
        std::function<void(KeyAnswer answer)> askForKey;
        std::u16string uinPrefix = u"o";
        // The string table's key for the domain of the cookies.
        std::u16string cookieDomain = u"CookieDomain_Activity";
        QVCache cache = QVCache::Use;
        // Where the page paints nothing, the elements behind it are visible.
        bool isSeeThrough = false;
        // What Close does. By default, it closes the window around the page, so a page that lies in the
        // room's window must set this.
        std::function<void()> close;
        uint32_t closeDelay = 0; // milliseconds
        // The page has failed to load, or has moved to another server, where it may not call any function.
        std::function<void()> onLost;
    };

    // A page costs memory by its area, so widths and heights that come from outside are limited to this.
    static constexpr int32_t largestSide = 4096;

    ZRSignedInPage();
    ~ZRSignedInPage();

    // Fills the frame with an empty view, in place of an earlier one. The view is destroyed with the frame.
    // False without a frame. While there is no view, all other functions do nothing.
    bool Create(IQVElement* frame, Manner manner);

    // False while a page of another server is shown, which may not call any function.
    bool IsAtHome() const { return IsThere() && m_view->IsAtHome(); }

    // While a page of another server is shown, the layout's "title" beside the frame names that server, so
    // that nobody takes the page for one of ours. A title that is otherwise hidden takes its room from the
    // frame. This follows each change of the address by itself.
    void NameServer();

    // Null before Create.
    ComPtr<IQVWebCtrl> GetView() const { return m_view; }

    // Asks for the key, sets the cookies, and loads; without a key, the page counts as failed. An address
    // outside the cookie domain, or on a connection that others can read, is loaded without the cookies.
    void Load(std::u16string_view address);
    // For a user who opens a page that is open already: if the page has failed, it is loaded again.
    void TryAgain();
    // Load in two steps, for a page that does not wait for the key: set the cookies, load the page.
    void SignIn(std::u16string_view address);
    bool LoadAtOnce(std::u16string_view address);

    // Closes later, from the loop: the page may be in the middle of a call. Load cancels the closing.
    void Close();

private:
    struct Wish
    {
        std::u16string address;
        bool loads;
    };
    struct Title
    {
        std::u16string text;
        bool isHidden; // where the page fills its window
    };

    template <class Result, class... Texts>
    static decltype(Function::run) Bind(std::function<Result(Texts...)> handler)
    {
        return [handler](const std::vector<std::u16string>& texts)
        {
            const auto call = [&]<size_t... i>(std::index_sequence<i...>) { handler(texts[i]...); };
            if (texts.size() >= sizeof...(Texts))
                call(std::index_sequence_for<Texts...>());
        };
    }

    bool IsThere() const { return m_view && !m_view->IsDestroyed(); }
    void Drop();
    void AskForKey(Wish wish);
    void OnKey(uint64_t uin, std::u16string_view key);
    void SetCookies(std::u16string_view address, uint64_t uin, std::u16string_view key);
    void OnCall(std::u16string_view name, const std::vector<KZValue>& arguments);
    void OnLoaded(bool hasFailed, bool isEmpty);
    void OnMoved();
    void TellLost();
    void OnCloseDue();

    Manner m_manner;
    ComPtr<ZRWebView> m_view;
    std::u16string m_address;
    std::optional<Title> m_ownTitle; // since a server was named in its place
    bool m_hasFailed = false;
    // The last page was never loaded, for want of a key or a good address. The view still reports on the page
    // before.
    bool m_isRefused = false;
    // The request that waits for the key; a later request replaces it.
    std::optional<Wish> m_wish;
    SinkPtr<IWebJSHost> m_calls;
    EventSink<IZRKeyMgrEvt> m_keys;
    QVListener m_listener;
    CKZTimerCallbackPtr m_closing{[this](uint32_t) { OnCloseDue(); }};
};
