#pragma once

#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Listener.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

#include <map>
#include <variant>

// At most one such window; with a Key, one for each key. The holder forgets a window when it goes, and no
// window outlives its plugin's Uninit or the holder. Any other element can be held as well.
//
//     ZRWindowHolder<ZRLotteryWnd> m_window;
//     …
//     if (const auto window = m_window.Open(this, [this] { return BuildWindow(); }))
//         window->Show();
template <class Window = IQVWin, class Key = std::monostate>
class ZRWindowHolder
{
public:
    ZRWindowHolder()
    {
        m_plugin->OnUninit = [this] { DestroyAll(); };
    }
    ~ZRWindowHolder() { DestroyAll(); }

    // The window that is open, else the one that `build` gives. Null if `build` gives none or a destroyed one
    // (the next call tries again), and if the plugin has ended. `plugin` is null for a window that belongs to
    // no room.
    template <std::invocable Build>
    ComPtr<Window> Open(IZRPlugin* plugin, Build build, const Key& key = {})
    {
        if (const auto open = Get(key))
            return open;
        if (plugin && !plugin->TellUninit(m_plugin))
            return nullptr;
        const ComPtr<Window> window = build();
        if (!window || window->IsDestroyed())
            return nullptr;
        m_windows[key] = window;
        m_listener.OnDestroyed(window, [this, key] { Forget(key); });
        return window;
    }

    // Null when there is none.
    ComPtr<Window> Get(const Key& key = {}) const
    {
        const auto found = m_windows.find(key);
        return found == m_windows.end() ? nullptr : found->second;
    }
    // A copy, so that windows may close while it is gone through.
    std::map<Key, ComPtr<Window>> GetAll() const { return m_windows; }

    // Closes the window as its user would.
    void Close(const Key& key = {})
    {
        if (const auto window = Get(key))
            window->Close();
    }

    // Called when a window has gone and is forgotten, but not for windows that end with the plugin or the
    // holder.
    std::function<void(const Key& key)> onGone;

private:
    void Forget(const Key& key)
    {
        m_windows.erase(key);
        if (const auto tell = onGone)
            tell(key);
    }

    void DestroyAll()
    {
        m_listener.LeaveAll();
        for (const auto& [key, window] : std::exchange(m_windows, {}))
            window->Destroy();
    }

    std::map<Key, ComPtr<Window>> m_windows;
    SinkPtr<IZRPluginEvt> m_plugin;
    QVListener m_listener;
};
