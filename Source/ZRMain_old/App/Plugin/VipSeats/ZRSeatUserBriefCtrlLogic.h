#pragma once

#include "VUdod/Base/Util/WeakComRef.h"
#include "ZRMain_old/App/Ctrl/FloatingLogic.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"
#include "ZRMain_old/App/Plugin/VipSeats/IZRSeatCtrl.h"

// Brings up the brief panel when the pointer rests on the head of a seat: the head in the panel comes to lie
// over that of the seat.
class ZRSeatUserBriefCtrlLogic final : public FloatingLogic
{
public:
    // The control must outlive this object.
    void Init(IZRSeatCtrl* control, IZRPlugin* plugin);

private:
    ComPtr<IQVFrame> CreateFrame() override;
    void ShowFrame(IQVFrame* frame) override;

    IZRSeatCtrl* m_control = nullptr; // not counted: it owns this object
    WeakPtr<IZRPlugin> m_plugin;
};
