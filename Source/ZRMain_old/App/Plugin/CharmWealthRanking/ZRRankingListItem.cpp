#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRRankingListItem.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/StandFor.h"
#include "ZRMain_old/App/Ctrl/ZRDatingHat.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
constexpr int32_t headSize = 24;
constexpr uint32_t medals = 3;

void ShowWithTip(IQVLabel& label, std::u16string_view text)
{
    label.SetText(text);
    label.SetTooltip(text);
}
} // namespace

HRESULT ZRRankingListItem::Create(IQVElement* parent, IKZData*)
{
    LoadLayout(u"platformxtml_old:CharmWeathRanking.xml|RankingListItem", parent);
    m_head = Find<IQVImage>(u"head");
    m_hat = Find<IQVImage>(u"hat");
    m_rank = Find<IQVImage>(u"rank");
    m_rankNo = Find<IQVLabel>(u"rankNo");
    m_name = Find<IQVLabel>(u"name");
    m_money = Find<IQVLabel>(u"money");
    if (!m_head || !m_hat || !m_rank || !m_rankNo || !m_name || !m_money)
    {
        Util::Log::Write(Util::Log::Failure, u"ZRRankingListItem", u"ZRRankingListItem Create Fail");
        return E_FAIL;
    }
    m_headHelper.SetElement(m_head);
    OnMessageOf(this, QVMsg::LeftClick,
                [this](QVMessage&) { ZRAppUtil::ShowProfileCard(m_plugin.Lock(), m_entry.uid); });
    return S_OK;
}

void ZRRankingListItem::SetData(const ZRCharmWealthRankingInfo& entry)
{
    if (entry == m_entry)
        return;
    m_entry = entry;
    StandFor(this, entry.uid);
    ShowWithTip(*m_name, entry.name);
    ShowWithTip(*m_money, Format(u"%u", entry.value));
    m_hat->SetPicture(ZRDatingHat::GetPicture(entry.level, entry.gender));
    m_headHelper.SetRingedHead(entry.gender, entry.avatar, headSize);
    ShowRank();
}

// The first have medals; all others a plate, on which the number is written.
void ZRRankingListItem::ShowRank()
{
    const bool hasMedal = m_entry.rank <= medals;
    m_rank->SetPicture(hasMedal ? Format(u"platformres:CharmWeathRanking\\%d.png", m_entry.rank)
                                : u"platformres:CharmWeathRanking\\plate.png");
    m_rankNo->SetText(hasMedal ? u"" : Format(u"%u", m_entry.rank));
    const auto tip = m_entry.type == ZRRankingType::Charm ? u"CharmRankPerGame" : u"WealthRankPerGame";
    m_head->SetTooltip(Format(KZLoadString(tip), m_entry.rank));
}
