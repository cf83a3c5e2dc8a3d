#include "ZRMain_old/App/Plugin/VipSeats/ZRHostSubscribe.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"

ZRHostSubscribe::ZRHostSubscribe() : m_follows(Util::Core::GetService<IZRSubscribe>())
{
    const auto update = [this](IZRSubscribe*, uint64_t uid, uint32_t)
    {
        if (uid == 0 || uid == m_uid)
            Update();
    };
    m_events->OnRequestSubscribeListCallback = update;
    m_events->OnRequestSubscriberCountCallback = update;
    m_events->OnSubscribeCallback = update;
    m_events->OnCancelSubscribeCallback = update;
    m_events->OnUpdateCount = update;
}

void ZRHostSubscribe::Init(IQVElement* seat)
{
    m_frame = seat->FindByName(u"subscribeFrame");
    m_button = seat->FindByName<IQVButton>(u"SubscribeBtn");
    m_forHost = seat->FindByName(u"HostWording");
    if (!m_frame || !m_button || !m_forHost)
        return;
    m_listener.On(m_button, QVEvent::Click, [this] { Switch(); });
    m_listener.On(m_button, QVEvent::Enter, [this] { Update(); });
    m_listener.On(m_button, QVEvent::Leave, [this] { Update(); });
    m_events.SetEvtSrc(m_follows, true);
    if (m_follows)
        m_follows->RequestSubscribeList();
}

void ZRHostSubscribe::SetHostUid(uint64_t uid)
{
    m_uid = uid;
    if (!m_frame || !m_button || !m_forHost)
        return;
    m_frame->SetHidden(uid == 0);
    Update();
    if (m_follows && uid)
        m_follows->RequestSubscriberCount(uid);
}

void ZRHostSubscribe::Update()
{
    const bool isOwn = ZRUtil::Core::IsSelf(m_uid);
    const bool isFollowed = IsFollowed();
    const bool isHovered = m_button->GetState() & IQVButton::Hovered;
    m_forHost->SetHidden(!isOwn);
    m_button->SetHidden(isOwn);
    m_button->SetState((isHovered ? IQVButton::Hovered : 0) | (isFollowed ? IQVButton::Chosen : 0));
    m_button->SetText(KZLoadString(!isFollowed ? u"Subscribe" : isHovered ? u"CancelSub" : u"Subscribed"));
    m_button->SetTooltip(isFollowed ? u"" : KZLoadString(u"SubscribeTips"));
    m_button->SetSize(isFollowed ? 100 : 80, m_button->GetSize().cy);
    const std::u16string count = CountText();
    for (const auto& element : {m_forHost, ComPtr<IQVElement>(m_button)})
        if (const auto label = element->FindByName<IQVLabel>(u"Count"))
            label->SetText(count);
}

void ZRHostSubscribe::Switch()
{
    if (!m_follows)
        return;
    if (IsFollowed())
        m_follows->CancelSubscribe(m_uid);
    else
        m_follows->Subscribe(m_uid);
}

bool ZRHostSubscribe::IsFollowed() const { return m_follows && m_follows->IsSubscribed(m_uid); }

// "9999", "1.2万"
std::u16string ZRHostSubscribe::CountText() const
{
    constexpr uint64_t many = 10'000;
    const uint64_t count = m_follows ? m_follows->GetSubscriberCount(m_uid) : 0;
    if (count < many)
        return Format(KZLoadString(u"SubCount"), count);
    const uint64_t tenth = count % many / (many / 10);
    return Util::Text::FromNumber(count / many) + (tenth ? u"." + Util::Text::FromNumber(tenth) : u"") +
           KZLoadString(u"Wan");
}
