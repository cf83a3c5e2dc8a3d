#pragma once

#include "Platform/Core/EventSource.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"
#include "ZRMain_old/App/Plugin/BigScreen/ZRDatingScreen.h"
#include "ZRMain_old/App/Plugin/BigScreen/ZRStageBar.h"

// The stage bar, and below it the dating screen beside the gifts. Only this control follows the date; it
// tells the others of each stage.
class ZRBigScreenCtrl : public ComExtension<ZRBigScreenCtrl, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{A12E8DBE-AD3A-4187-8E87-C3ABCB9DA1B7}"_guid;
    static constexpr GUID iid = "{6DD68C13-0A7A-4D0D-BB46-30B4D54B347B}"_guid;

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

protected:
    void OnDestroy() override { m_dateEvents.ResetEvtSrc(); }

private:
    void SyncDatingState();
    void OnDatingStageChange(ZRDatingStage stageNo, IZRDatingStage* stage);
    void LayoutContainers(SIZE room);

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<ZRStageBar> m_stageBar;
    ComPtr<ZRDatingScreen> m_datingScreen;
    EventSink<IZRDatingProcessEvt> m_dateEvents;
};
