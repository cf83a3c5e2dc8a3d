#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVWebCtrl.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

#include <set>

class ZRWebView;

// What the pages of a web view can ask about the room, and do in it. A page that registers for a push hears
// of it in its function "OnJsPushCallback".
class ZRScriptBridge
{
public:
    ZRScriptBridge(ZRWebView& view, IZRPlugin* plugin);

    static std::vector<std::u16string> GetFunctions();
    // The arguments before the first one that is no text. All others are ignored.
    static std::vector<std::u16string> GetTexts(const std::vector<KZValue>& arguments);
    // False if the view's owner has to handle the call, too, or instead of the bridge.
    bool Invoke(std::u16string_view function, const std::vector<KZValue>& arguments, KZValue* result);

private:
    struct Call;
    struct Function;
    static const Function functions[];

    static void ShowLayer(const Call& call, bool show);
    // Runs after the page's call, unless view or plugin have gone by then.
    void Post(std::function<void(IZRPlugin* plugin)> task);
    void OnHostChanged(IZRUser* host);

    ZRWebView& m_view;
    const WeakPtr<IZRPlugin> m_plugin;
    std::set<std::u16string, std::less<>> m_pushes;
    EventSink<IZRDatingProcessEvt> m_date;
};
