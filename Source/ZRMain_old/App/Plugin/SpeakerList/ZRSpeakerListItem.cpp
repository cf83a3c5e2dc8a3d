#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListItem.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRSpeakerListItem::ZRSpeakerListItem()
{
    m_userEvents->OnUserInfoChanged = [this](IZRUser* user) { ShowPerson(user); };
}

void ZRSpeakerListItem::SetPlugin(IZRPlugin* plugin)
{
    m_plugin = plugin;
    m_menu.SetPlugin(plugin);
}

HRESULT ZRSpeakerListItem::Create(IQVElement* parent, IKZData*)
{
    LoadLayout(u"platformxtml:SpeakerList\\SpeakerList.xml|SpeakerListItem", parent);
    const auto head = Find<IQVImage>(u"head");
    m_name = Find<IQVLabel>(u"name");
    m_illegalGround = Find(u"illegal_background");
    if (!head || !m_name || !m_illegalGround)
    {
        Util::Log::Write(Util::Log::Failure, u"ZRSpeakerListItem", u"ZRSpeakerListItem Create Fail");
        return E_FAIL;
    }

    m_head.SetElement(head);
    On(this, QVEvent::LeftClick, [this] { ZRAppUtil::ShowProfileCard(m_plugin.Lock(), m_speaker.uid); });
    OnMessageOf(this, QVMsg::RightClick,
                [this](QVMessage& click) {
                    m_menu.PopupMenu(click.point, this,
                                     {.uid = m_speaker.uid, .kickOutParam = m_speaker.kickOutParam});
                });
    return S_OK;
}

void ZRSpeakerListItem::SetSpeakerInfo(const ZRSpeakerInfo& speaker)
{
    using namespace ZRUtil::Kernel;
    m_speaker = speaker;
    const auto user = GetUser(speaker.uid);
    m_userEvents.SetEvtSrc(user, true);
    ShowPerson(user);
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    SetSuspicious(!IsUserHost(speaker.uid, room) && !IsUserOnSeat(speaker.uid, room));
}

void ZRSpeakerListItem::ShowPerson(IZRUser* user)
{
    constexpr int32_t headSize = 42;
    m_head.SetRingedHead(user ? user->GetGender() : ZRGender::Unknown, user ? user->GetHeadUrl() : u"",
                         headSize);
    const std::u16string name = GetDisplayName(user);
    m_name->SetText(name);
    m_name->SetTooltip(name);
}

std::u16string ZRSpeakerListItem::GetDisplayName(IZRUser* user) const
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto visitor = room ? room->GetVisitorMgr()->FindVisitor(m_speaker.uid) : nullptr;
    for (const std::u16string& nick :
         {m_speaker.nick, visitor ? visitor->GetNick() : u"", user ? user->GetNick() : u""})
        if (!nick.empty())
            return nick;
    return Util::Text::FromNumber(m_speaker.uid);
}

void ZRSpeakerListItem::SetSuspicious(bool isSuspicious)
{
    m_illegalGround->SetHidden(!isSuspicious);
    m_name->SetAttribute("color", isSuspicious ? u"speakerSuspicious" : u"speakerSeated");
    SetTooltip(isSuspicious ? KZLoadString(u"SuspiciousUser") : u"");
}
