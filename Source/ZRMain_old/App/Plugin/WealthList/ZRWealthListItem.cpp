#include "ZRMain_old/App/Plugin/WealthList/ZRWealthListItem.h"

#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Text.h"

namespace
{
constexpr uint32_t leaders = 3;
constexpr size_t longestName = 10;
} // namespace

ZRWealthListItem::ZRWealthListItem()
{
    m_userEvents->OnUserInfoChanged = [this](IZRUser* user) { ShowName(user->GetNick()); };
}

HRESULT ZRWealthListItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:WealthList.xml|WealthListItem", parent)))
        return E_FAIL;
    m_rank = Find<IQVLabel>(u"indexnum");
    m_name = Find<IQVLabel>(u"username");
    m_wealth = Find<IQVLabel>(u"wealth");
    return m_rank && m_name && m_wealth ? S_OK : E_FAIL;
}

void ZRWealthListItem::SetEntry(uint32_t rank, uint64_t uid, uint32_t wealth)
{
    m_userEvents.SetEvtSrc(ZRUtil::Kernel::GetUser(uid), true);
    m_rank->SetText(Util::Text::FromNumber(rank));
    ShowName(ZRUtil::Kernel::GetNickByUid(uid));
    m_wealth->SetText(Util::Text::FromNumber(wealth));
    const bool isLeader = rank <= leaders;
    for (const auto& label : {m_rank, m_name, m_wealth})
        label->SetAttribute("color", isLeader ? u"wealthLeader" : u"wealthOther");
    m_rank->SetFont(isLeader ? u"Title" : u"Font_12px");
    if (const auto ground = Find(u"leaderGround"))
        ground->SetHidden(!isLeader);
}

void ZRWealthListItem::ShowName(std::u16string_view name)
{
    m_name->SetText(ZRUtil::Text::Shorten(name, longestName));
    m_name->SetTooltip(name);
}
