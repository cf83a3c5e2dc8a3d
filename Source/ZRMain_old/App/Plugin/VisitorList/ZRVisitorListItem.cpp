#include "ZRMain_old/App/Plugin/VisitorList/ZRVisitorListItem.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Core.h"
#include "ZRMain_old/App/Ctrl/ZRMemberMark.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
constexpr int32_t headSize = 42;
constexpr uint32_t lastRank = 10;

void ShowMark(IQVImage& icon, const std::optional<ZRMemberMark>& mark)
{
    icon.SetHidden(!mark);
    if (!mark)
        return;
    icon.SetPicture(mark->picture);
    icon.SetTooltip(mark->tip);
}
} // namespace

ZRVisitorListItem::ZRVisitorListItem()
{
    const auto onChange = [this](IZRVisitor* visitor, auto)
    {
        if (visitor->GetUid() == m_uid)
            SetVisitor(*visitor);
    };
    m_visitorEvents->OnVisitorPeeragesChange = onChange;
    m_visitorEvents->OnVisitorIllegalChange = onChange;
}

void ZRVisitorListItem::SetPlugin(IZRPlugin* plugin)
{
    m_plugin = plugin;
    m_peerage.SetPlugin(plugin);
    m_menu.SetPlugin(plugin);
}

HRESULT ZRVisitorListItem::Create(IQVElement* parent, IKZData*)
{
    LoadLayout(u"platformxtml_old:VisitorList\\VisitorList.xml|VisitorListItem", parent);
    const auto head = Find<IQVImage>(u"head");
    m_name = Find<IQVLabel>(u"name");
    m_peerageBadge = Find<IQVImage>(u"peerage");
    m_roleIcon = Find<IQVImage>(u"role");
    m_rankIcon = Find<IQVImage>(u"wealthRank");
    m_illegalGround = Find(u"illegal_background");
    if (!head || !m_name || !m_peerageBadge || !m_roleIcon || !m_rankIcon || !m_illegalGround)
    {
        Util::Log::Write(Util::Log::Failure, u"ZRVisitorListItem", u"ZRVisitorListItem Create Fail");
        return E_FAIL;
    }

    m_head.SetElement(head);
    On(head, QVEvent::LeftClick, [this] { ZRAppUtil::ShowProfileCard(m_plugin.Lock(), m_uid); });
    OnMessageOf(this, QVMsg::RightClick,
                [this](QVMessage& click) { m_menu.PopupMenu(click.point, this, {.uid = m_uid}); });
    if (const auto room = ZRAppUtil::GetRoom(m_plugin.Lock()))
        m_visitorEvents.SetEvtSrc(room->GetVisitorMgr());
    return S_OK;
}

void ZRVisitorListItem::SetVisitor(IZRVisitor& visitor)
{
    m_uid = visitor.GetUid();
    m_head.SetRingedHead(visitor.GetGender(), visitor.GetHeadUrl(), headSize);
    const std::u16string nick = visitor.GetNick();
    m_name->SetText(nick);
    m_name->SetTooltip(nick);
    m_peerage.Init(m_peerageBadge, visitor.GetPeeragesInfo(), ZRUtil::Core::IsSelf(m_uid), true);
    SetRoleIcon(visitor.GetRoleFlags());
    SetWealthRank(visitor.GetWeekWealthRank());
    SetIllegal(visitor.GetIllegal());
}

void ZRVisitorListItem::SetRoleIcon(uint32_t flags)
{
    // Unlike in the chat, a controller who is a manager too shows as a controller.
    const bool isController = flags & ZRRoleFlag::Controller;
    ShowMark(*m_roleIcon, ZRMemberMark::OfRole(isController ? flags & ~ZRRoleFlag::Manager : flags));
}

void ZRVisitorListItem::SetWealthRank(uint32_t rank)
{
    const bool isShown = rank > 0 && rank <= lastRank;
    ShowMark(*m_rankIcon, isShown ? std::optional(ZRMemberMark::OfWealthRank(rank)) : std::nullopt);
}

void ZRVisitorListItem::SetIllegal(bool isIllegal)
{
    m_illegalGround->SetHidden(!isIllegal);
    SetTooltip(isIllegal ? KZLoadString(u"IllegalUser") : u"");
}
