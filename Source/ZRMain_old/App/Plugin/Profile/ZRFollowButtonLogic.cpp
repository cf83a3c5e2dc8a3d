#include "ZRMain_old/App/Plugin/Profile/ZRFollowButtonLogic.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"

void ZRFollowButtonLogic::Init(IQVButton* button, std::function<void()> onAnswer)
{
    m_button = button;
    m_onAnswer = std::move(onAnswer);
    m_follows = Util::Core::GetService<IZRSubscribe>();
    if (!m_follows)
        return;
    m_listener.On(button, QVEvent::Click, [this] { OnClick(); });
    m_events->OnSubscribeCallback = [this](IZRSubscribe*, uint64_t uid, uint32_t) { OnAnswer(uid); };
    m_events->OnCancelSubscribeCallback = [this](IZRSubscribe*, uint64_t uid, uint32_t) { OnAnswer(uid); };
    m_events.SetEvtSrc(m_follows);
    m_follows->RequestSubscribeList();
}

void ZRFollowButtonLogic::SetUser(uint64_t uid)
{
    m_uid = uid;
    m_asking.reset();
    ShowState(IsFollowed());
}

bool ZRFollowButtonLogic::IsFollowed() const { return m_follows && m_follows->IsSubscribed(m_uid); }

void ZRFollowButtonLogic::ShowState(bool isFollowed)
{
    m_button->SetStyle(isFollowed ? u"ZR_Peerages_WatchedButton" : u"ZR_Peerages_WatchButton");
    m_button->SetText(KZLoadString(isFollowed ? u"Subscribed" : u"Subscribe"));
}

void ZRFollowButtonLogic::OnClick()
{
    m_asking = WaitWith({m_button});
    IsFollowed() ? m_follows->CancelSubscribe(m_uid) : m_follows->Subscribe(m_uid);
}

void ZRFollowButtonLogic::OnAnswer(uint64_t uid)
{
    if (!uid || uid != m_uid)
        return;
    SetUser(uid);
    m_onAnswer();
}
