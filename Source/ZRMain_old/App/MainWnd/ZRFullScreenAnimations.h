#pragma once

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVFlash.h"
#include "Platform/Gui/Listener.h"
#include "VUdod/Base/Util/Pushes.h"
#include "ZRMain_old/App/MainWnd/ZRFlashConfig.h"

#include <array>
#include <deque>
#include <list>

// Plays the animations that lie over the whole room window, one at a time.
class ZRFullScreenAnimations
{
public:
    explicit ZRFullScreenAnimations(IQVWin& window);

    // What plays and what waits is dropped, and nobody is told.
    void Stop();

private:
    struct Stage
    {
        ComPtr<IQVFrame> frame;
        ComPtr<IQVFlash> player;
    };

    void OnShowAnimation(const ZRFullScreenAnimationInfo& info);
    void Play(const ZRFullScreenAnimationInfo& info);
    void OnEnd();

    // Null for a type that has no frame in the window.
    const Stage* GetStage(ZRFullScreenAnimationType type);
    void DoAnimationLayout(IQVFlash& player, const ZRLayoutInfo& layout, bool trace);
    // In the window: a frame of that name, or what lies below the title bar.
    RECT GetTarget(std::u16string_view frameName);

    IQVWin& m_window;
    std::array<Stage, 4> m_stages; // by type
    // The first one plays.
    std::deque<ZRFullScreenAnimationInfo> m_queue;
    int32_t m_giftPlays = 0;
    QVListener m_listener;
    CKZTimerCallbackPtr m_timeOut{[this](uint32_t) { OnEnd(); }};
    ExtensionPtr<IFullScreenAnimationEventExt> m_events;
    ZRPushes m_pushes;
    // Pushed animations whose movies are on their way.
    std::list<ZRFlashConfig> m_pushed;
};
