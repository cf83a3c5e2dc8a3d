#include "ZRMain_old/App/Plugin/BigScreen/Gifts/ZRGiftScreen.h"

#include <algorithm>

namespace
{
constexpr size_t rowsInOneScroll = 3;
constexpr int32_t longestScroll = 2; // in rows
constexpr size_t mostRows = 100;
constexpr ptrdiff_t rowsTrimmed = 50;
// More would be old news by the time that they are scrolled in.
constexpr size_t mostPending = 100;
} // namespace

HRESULT ZRGiftScreen::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|GiftScreen", parent)))
        return E_FAIL;
    const auto blank = Find(u"Blank");
    m_list = Find<IQVListView>(u"GiftMsgList");
    if (!blank || !m_list)
        return E_FAIL;
    m_list->GetScrollBar()->SetStyle(u"ZR_VerScrollbarInit");
    m_rows.Init({.view = m_list,
                 .frame = u"platformxtml_old:BigScreen.xml|MsgListViewFrame",
                 .bind = [](ZRGiftMsgItem& row, const ZRPushedGift& gift, size_t) { row.Show(gift); },
                 .whileEmpty = {blank}});
    OnMessageOf(m_list, QVMsg::Sized, [this](QVMessage&) { ShowLatest(); });
    m_giftEvents->OnPushGift = [this](const ZRPushedGift& gift) { OnPushGift(gift); };
    return S_OK;
}

void ZRGiftScreen::OnDestroy()
{
    m_giftEvents.Unregister();
    m_scroll.Stop();
}

void ZRGiftScreen::OnPushGift(const ZRPushedGift& gift)
{
    if (gift.giftId == FreeFlowerGiftId || IsDestroyed())
        return;
    if (m_pending.size() == mostPending)
        m_pending.pop_front();
    m_pending.push_back(gift);
    ProcessPending();
}

void ZRGiftScreen::ProcessPending()
{
    while (!m_pending.empty() && !m_scroll.IsRunning())
    {
        auto gifts = m_rows.GetEntries();
        if (gifts.size() > mostRows)
            gifts.erase(gifts.begin(), gifts.begin() + rowsTrimmed);
        const auto before = int32_t(gifts.size());
        for (size_t added = 0; added < rowsInOneScroll && !m_pending.empty(); ++added, m_pending.pop_front())
            gifts.push_back(std::move(m_pending.front()));
        const auto after = int32_t(gifts.size());
        m_rows.SetEntries(std::move(gifts));

        if (EndOf(after) > 0)
            m_scroll.Start(m_list, EndOf(std::max(before, after - longestScroll)), EndOf(after));
    }
}

// Called when the list has another height: the latest gifts stay in sight.
void ZRGiftScreen::ShowLatest()
{
    m_scroll.Stop();
    m_list->SetScrollPos(EndOf(int32_t(m_rows.GetEntries().size())));
    ProcessPending();
}

int32_t ZRGiftScreen::EndOf(int32_t rows) const
{
    return rows * m_list->GetRowHeight() - m_list->GetSize().cy;
}
