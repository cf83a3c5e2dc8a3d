#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Listener.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRAdoreMgr.h"

// The buttons "freeAdoreBtn" and "payAdoreBtn", with which the signed-in user adores the user of a control.
// They are hidden if that is the signed-in user.
class ZRAdoreButtonsLogic
{
public:
    ZRAdoreButtonsLogic();

    // The control must outlive this object.
    void Init(IQVElement* control);
    void SetUser(uint64_t uid);

private:
    void Adore(ZRAdoreType type);
    void OnResult(ZRAdoreType type, uint64_t uid, uint32_t code);
    void ShowSuccess(uint64_t uid);
    void Enable(ZRAdoreType type, bool enable);

    const ComPtr<IZRAdoreMgr> m_adores;
    IQVElement* m_control = nullptr; // not counted: it owns this object
    uint64_t m_uid = 0;
    ComPtr<IQVButton> m_free;
    ComPtr<IQVButton> m_paid;
    QVListener m_listener;
    EventSink<IZRAdoreMgrEvt> m_events;
};
