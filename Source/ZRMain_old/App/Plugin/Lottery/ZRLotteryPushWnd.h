#pragma once

#include "Platform/Core/Timer.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod/Base/Util/Pushes.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

#include <deque>

// The toast beside the lottery's entrance: announces wins and texts one after the other, for three seconds
// each. The toast is a frame of the room window, and empty until there is something to announce.
class ZRLotteryPushWnd : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{1F5CDE6A-237C-49C5-82FB-9FDD2EC70491}"_guid;

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // The toast cannot be closed. It ends with its plugin.
    bool Close(int32_t = 0) override { return false; }

private:
    struct Announcement
    {
        bool isWin;
        std::string body;
    };

    void OnDestroy() override;
    void ShowNextPush();
    bool Build();
    bool ShowPush(const Announcement& announcement);
    bool ShowWin(const std::string& body);
    bool ShowText(const std::string& body);
    bool PlaceNextToEntry();
    void GiveWayToNeighbours();

    WeakPtr<IZRPlugin> m_plugin;
    std::deque<Announcement> m_queue;
    ZRHeadCtrlHelperBase m_head;
    ZRPushes m_pushes;
    CKZTimerCallbackPtr m_display{[this](uint32_t) { ShowNextPush(); }};
};
