#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Gui/IQVHosted.h"

struct QVWebState;

// Serves the functions that a page may call.
struct IWebJSHost final : EventSet<IWebJSHost>
{
    static constexpr GUID iid = "{CCB83E50-3D26-4DEB-9AC5-7A149D9E14DE}"_guid;

    // Arguments and result are texts, numbers or flags; an argument of any other type arrives empty. All
    // pages stand still until the call returns, so a handler that wants to show a modal window with a page
    // posts that to the loop.
    Event<std::u16string_view /*function*/, const std::vector<KZValue>& /*arguments*/, KZValue* /*result*/>
        JSInvoke;
};

// Hears how a call into a page ended.
struct IWebJavaScriptCallback final : EventSet<IWebJavaScriptCallback>
{
    static constexpr GUID iid = "{057C6615-DB8D-4BE9-8829-90DF4FCE62D0}"_guid;

    Event<uint32_t /*cookie*/, const KZValue& /*result*/> OnResult;
};

// What a page asks the user.
enum class QVPageQuestion
{
    Alert, // needs no answer
    Confirm,
    Prompt,
    Leave // the user follows a link, and the page would lose what was typed
};

// Whether a page may come from the cache.
enum class QVCache
{
    Use,
    Bypass
};

// The events of a web page besides QVEvent::PageLoaded.
namespace QVPageEvent
{
enum : uint32_t
{
    Moved = 66540, // the address is another one
    Begun,         // another document has come, in which there is nothing to see yet
    Ground,        // "bOpaque": whether it has a background; comes before PageLoaded, and at each change
    Closes         // the page closes itself
};
}

// A web page. The engine is loaded with the first one.
struct IQVWebCtrl : ComExtension<IQVWebCtrl, IQVHosted>
{
    static constexpr GUID iid = "{2E9028FA-E320-4F46-BF87-1CF3FA04EE8A}"_guid;

    IQVWebCtrl();
    ~IQVWebCtrl() override;

    // The old page is still shown until the new one comes, but can no longer call our functions. Raises
    // QVEvent::PageLoaded as soon as there is something to see of the new page, though more of it may follow;
    // a hidden page is loaded to its end first. Until then, clicks go to what lies behind the control. The
    // event has "bFailed" = 1 if the page cannot be loaded, or if its process dies later; and "bEmpty" = 1 if
    // the server has sent no error page either, so that the engine shows its own.
    void Load(std::u16string_view address, QVCache cache = QVCache::Use);
    // Loads the page again, but does not send a form again.
    void Reload() { Load(GetAddress()); }
    // The address of the page that is shown.
    std::u16string GetAddress() const;
    // Called when the page opens another page, which needs a control of its own. The answer is that control,
    // in which nothing was loaded yet. It raises QVEvent::PageLoaded when the new page is to be shown. If the
    // page has only followed a link, and named no size, the system's browser opens that instead, and the new
    // control raises QVPageEvent::Closes.
    std::function<ComPtr<IQVWebCtrl>()> onOpens;
    // The folder in which the control keeps what pages store. Call this before all else; without a folder,
    // nothing is kept.
    void SetCacheFolder(std::u16string_view path);
    // False, and nothing set, when the domain does not fit the address. A cookie reaches no file, and one for
    // an https address travels by https alone.
    bool SetCookie(std::u16string_view address, std::u16string_view name, std::u16string_view value,
                   std::u16string_view domain, std::u16string_view path);

    // The functions that pages find in their global scope, and who serves them.
    void RegisterScriptFunctions(const std::vector<std::u16string>& names, bool replace);
    void SetScriptHost(IWebJSHost* host);
    // Calls a function of the page. Returns the cookie by which the callback knows the result; 0 without a
    // page.
    uint32_t CallPageFunction(std::u16string_view name, const std::vector<std::u16string>& arguments,
                              IWebJavaScriptCallback* callback = nullptr);

protected:
    // Asks the user; false means "no". The answer holds what a prompt proposes, and takes what the user says.
    virtual bool AskUser(QVPageQuestion /*question*/, std::u16string_view /*text*/,
                         std::u16string& /*answer*/)
    {
        return false;
    }

    bool Act(QVMessage& message) override;
    bool OnNativeEvent(QVNativeEvent& event) override;
    void OnDestroy() override;

private:
    bool MakePage();
    void SetSolid(bool solid);
    void OnBegun();
    void OnSeen(bool isOpaque);
    void OnLoaded(bool hasFailed, bool isEmpty);

    const std::unique_ptr<QVWebState> m_web;
};
