#pragma once

#include "ZRMain_old/App/Include/IZRMainWnd.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// Builds the features of the room window and brings them together.
struct IZRPluginCenter : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{3D2AEDD0-FD41-41EE-BCBE-258E9B9B276F}"_guid;

    // A second Init before Uninit does nothing.
    virtual void Init(IZRRoom* room, IZRMainWnd* window, IZRAppContext* context) = 0;
    virtual void Uninit() = 0;

    virtual ComPtr<IZRRoom> GetRoom() = 0;
    virtual ComPtr<IZRMainWnd> GetMainWnd() = 0;
    virtual ComPtr<IZRAppContext> GetAppContext() = 0;
    // Null when there is none.
    virtual ComPtr<IZRPlugin> GetPlugin(ZRPluginKey key) = 0;
    virtual ComPtr<IQVFrame> GetRegion(ZRRegion region) = 0;

    // The entrances to activities lie in the middle panel. A plugin reports 1 when its own is ready, and 0
    // when there is none.
    virtual void SetEntranceState(ZRPluginKey key, int32_t state) = 0;
    virtual int32_t GetEntranceOffset(ZRPluginKey key) = 0;
    virtual void ShowSpeakerListTab(bool show) = 0;
};
