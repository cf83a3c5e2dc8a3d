#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/Listener.h"
#include "VUdod/Include/ZR/Core/IZRSubscribe.h"

// Under the host's name: visitors follow the host, or stop doing so; the host sees how many do.
class ZRHostSubscribe
{
public:
    ZRHostSubscribe();

    void Init(IQVElement* seat);
    // 0 for an empty seat.
    void SetHostUid(uint64_t uid);

private:
    void Update();
    void Switch();
    bool IsFollowed() const;
    std::u16string CountText() const;

    const ComPtr<IZRSubscribe> m_follows;
    uint64_t m_uid = 0;
    ComPtr<IQVElement> m_frame;
    ComPtr<IQVButton> m_button;
    ComPtr<IQVElement> m_forHost;
    QVListener m_listener;
    EventSink<IZRSubscribeEvt> m_events;
};
