#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Listener.h"
#include "VUdod/Include/ZR/Core/IZRSubscribe.h"

// A button that follows somebody, or stops to. It is off from the click until the service has answered.
class ZRFollowButtonLogic
{
public:
    // After the answer to any request about that person, whoever made it.
    void Init(IQVButton* button, std::function<void()> onAnswer);
    void SetUser(uint64_t uid);
    // By the service.
    bool IsFollowed() const;
    void ShowState(bool isFollowed);

private:
    void OnClick();
    void OnAnswer(uint64_t uid);

    ComPtr<IQVButton> m_button;
    std::function<void()> m_onAnswer;
    ComPtr<IZRSubscribe> m_follows;
    uint64_t m_uid = 0;
    QVListener m_listener;
    EventSink<IZRSubscribeEvt> m_events;
};
