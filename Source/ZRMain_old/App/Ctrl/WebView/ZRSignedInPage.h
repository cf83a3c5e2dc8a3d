#pragma once

#include "Platform/Core/Timer.h"
#include "VUdod/Include/ZR/Core/IZRKeyMgr.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"

// A web page that knows who looks at it, by the cookies "uin" and "skey". It is a member of whoever shows it;
// layout, place and life of the window stay with that one.
//
//     m_page.Create(Find(u"PageFrame"),
//                   {.functions = {{u"OpenUserInfoCard", [this](std::u16string_view uid) { ShowCard(uid); }},
//                                  {u"CloseWindow", [this] { m_page.Close(); }}}});
//     m_page.Load(address);
class ZRSignedInPage
{
public:
    // What the page may call. The handler takes as many texts as it needs, and a call that begins with fewer
    // does nothing.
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

    // Takes the key, which is empty where there is none. It may be called however late, or never.
    using KeyAnswer = std::function<void(uint64_t uin, std::u16string_view key)>;

    struct Manner
    {
        std::vector<Function> functions;
        // With a plugin the page has the functions of ZRScriptBridge, too. Their "CloseWindow" is Close.
        IZRPlugin* bridgeTo = nullptr;
        // Without it, the host's key manager is asked.
        std::function<void(KeyAnswer answer)> askForKey;
        std::u16string uinPrefix = u"o";
        // The key of the text that names it.
        std::u16string cookieDomain = u"CookieDomain_Activity";
        QVCache cache = QVCache::Use;
        // What lies behind shows where the page paints nothing.
        bool isSeeThrough = false;
        // What Close does. Without it, the window around the page closes; so a page that lies in the room's
        // window needs one.
        std::function<void()> close;
        uint32_t closeDelay = 0; // milliseconds
        // The page cannot be had, or has wandered to another server: it will call nothing any more.
        std::function<void()> onLost;
    };

    // A page costs memory by its area, so a width or height that comes from outside is kept within this.
    static constexpr int32_t largestSide = 4096;

    ZRSignedInPage();
    ~ZRSignedInPage();

    // Fills the frame with an empty view, which goes with the frame; an earlier one goes now. False without a
    // frame: then, as after the view has gone, all the rest does nothing.
    bool Create(IQVElement* frame, Manner manner);

    // Asks for the key, sets the cookies, and loads; without a key, the page has failed. An address outside
    // the cookie domain, or on a line that others can read, is loaded without the cookies.
    void Load(std::u16string_view address);
    // The user asks for the page that is open already: one that has failed is loaded again.
    void TryAgain();
    // The two halves of that, for a page that does not wait for the key.
    void SignIn(std::u16string_view address);
    bool LoadAtOnce(std::u16string_view address);

    // From the loop, since the page may be in the middle of a call; and not if it is loaded anew meanwhile.
    void Close();

private:
    struct Wish
    {
        std::u16string address;
        bool loads;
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
    void OnCloseDue();

    Manner m_manner;
    ComPtr<ZRWebView> m_view;
    std::u16string m_address;
    bool m_hasFailed = false;
    // What waits for the key; the later one takes the place of the earlier.
    std::optional<Wish> m_wish;
    SinkPtr<IWebJSHost> m_calls;
    EventSink<IZRKeyMgrEvt> m_keys;
    QVListener m_listener;
    CKZTimerCallbackPtr m_closing{[this](uint32_t) { OnCloseDue(); }};
};
