#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Listener.h"
#include "Platform/Gui/Wait.h"
#include "VUdod/Include/ZR/Core/IZRSubscribe.h"

// A button to follow or unfollow a user, disabled from the click until the service has answered.
class ZRFollowButtonLogic
{
public:
    // Calls onAnswer after every answer about the button's user, also if the request came from elsewhere.
    void Init(IQVButton* button, std::function<void()> onAnswer);
    void SetUser(uint64_t uid);
    // What the service knows; ShowState may show something else.
    bool IsFollowed() const;
    void ShowState(bool isFollowed);

private:
    void OnClick();
    void OnAnswer(uint64_t uid);

    ComPtr<IQVButton> m_button;
    std::shared_ptr<void> m_asking;
    std::function<void()> m_onAnswer;
    ComPtr<IZRSubscribe> m_follows;
    uint64_t m_uid = 0;
    QVListener m_listener;
    EventSink<IZRSubscribeEvt> m_events;
};
