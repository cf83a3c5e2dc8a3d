#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftPage.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/Layout.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftIcons.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftShelf.h"

#include <algorithm>

namespace
{
void SetDesc(IQVElement& frame, std::u16string_view text)
{
    if (const auto label = frame.FindByName<IQVLabel>(u"desc"))
        label->SetText(text);
}
} // namespace

ZRGiftPage::ZRGiftPage(IQVElement* frame, const ZRGiftShelf& shelf, ZRGiftIcons& icons, OnChoice onChoice)
    : m_shelf(shelf),
      m_icons(icons),
      m_onChoice(std::move(onChoice)),
      m_frame(frame),
      m_list(frame->FindByName(u"GiftList")),
      m_tip(frame->FindByName(u"FreeGiftTip")),
      m_mostHeight(frame->GetSize().cy)
{
    ShowGifts();
    m_listener.OnMessage(m_list, QVMsg::Sized, [this](QVMessage&) { ShowPictures(); });
}

void ZRGiftPage::ShowGifts()
{
    const std::vector<ZRGiftInfo>& gifts = m_shelf.GetGifts();
    m_list->BeginUpdate();
    if (!std::ranges::equal(m_items, gifts, {}, &Item::giftId, &ZRGiftInfo::giftId))
        FillGiftList();
    for (size_t i = 0; i < m_items.size(); ++i)
        ShowItem(m_items[i], gifts[i]);
    m_list->EndUpdate();
    if (const auto blank = m_frame->FindByName(u"Blank"))
        blank->SetHidden(!gifts.empty());
    ShowStockLine();
    ShowPictures();
    ShowFreeGiftTip();
}

void ZRGiftPage::ShowPictures(size_t mostToRead)
{
    const RECT sight = m_frame->GetRectInWindow();
    size_t unread = 0;
    for (size_t i = 0; i < m_items.size(); ++i)
    {
        const ZRGiftInfo& gift = m_shelf.GetGifts()[i];
        const RECT place = m_items[i].element->GetRectInWindow();
        if (gift.giftId == FreeFlowerGiftId || place.bottom <= sight.top || place.top >= sight.bottom)
            continue;
        if (m_icons.IsRead(gift) || ++unread <= mostToRead)
            m_items[i].picture->SetImage(m_icons.Get(gift));
    }
    if (unread > mostToRead)
        m_nextPicture.SetTimeout(1);
}

void ZRGiftPage::ShowFlower()
{
    const auto item = std::ranges::find(m_items, FreeFlowerGiftId, &Item::giftId);
    if (item == m_items.end())
        return;
    ShowItem(*item, *m_shelf.Find(FreeFlowerGiftId));
    ShowStockLine();
    ShowFreeGiftTip();
}

void ZRGiftPage::FillGiftList()
{
    m_items.clear();
    m_hoveredFlower = nullptr;
    m_list->RemoveAllChildren();
    m_stockLine = Util::QV::CreateElementByXtml(u"platformxtml_old:Gift.xml|StockFrame", m_list);
    for (const ZRGiftInfo& gift : m_shelf.GetGifts())
        AddItem(gift.giftId);
}

void ZRGiftPage::AddItem(uint32_t giftId)
{
    const auto element = Util::QV::CreateElementByXtml(u"platformxtml_old:Gift.xml|GiftListItem", m_list);
    if (!element)
        return;
    const Item item{giftId, element, element->FindByName<IQVImage>(u"GiftPic"),
                    element->FindByName<IQVLabel>(u"price"), element->FindByName<IQVLabel>(u"stock")};
    if (!item.picture || !item.price || !item.stock)
        return;
    element->SetName(Util::Text::FromNumber(giftId));
    m_listener.On(element, QVEvent::Click, [choose = m_onChoice, giftId] { choose(giftId); });
    m_listener.On(element, QVEvent::Enter, [this, at = m_items.size()] { SetHover(m_items[at], true); });
    m_listener.On(element, QVEvent::Leave, [this, at = m_items.size()] { SetHover(m_items[at], false); });
    m_items.push_back(item);
}

void ZRGiftPage::ShowItem(const Item& item, const ZRGiftInfo& gift)
{
    item.element->SetTooltip(gift.name);
    item.price->SetText(gift.price ? Format(ZRPaySwitch::LoadCurrencyText(u"GiftListPriceFmt"), gift.price)
                                   : KZLoadString(u"GiftIsFree"));
    const int32_t held = m_shelf.CountHeld(gift);
    item.stock->SetText(held ? Format(KZLoadString(u"GiftsHeld"), held) : u"");
    if (gift.giftId == FreeFlowerGiftId)
        item.picture->SetPicture(m_shelf.GetFlower().GetPicPath());
}

// The stock line makes the page grow upwards, so that no item moves. The page never gets higher than in its
// layout, and scrolls instead.
void ZRGiftPage::ShowStockLine()
{
    if (!m_stockLine || m_items.empty())
        return;
    const int32_t total = m_shelf.CountAllHeld();
    SetDesc(*m_stockLine, Format(KZLoadString(u"GiftStockTip"), total));
    m_stockLine->SetHidden(!total);
    const RECT around = m_list->GetMargins();
    const RECT view = m_list->GetParent()->GetMargins();
    const int32_t needed = view.top + around.top + m_list->GetSize().cy + around.bottom + view.bottom;
    m_frame->SetSize(m_frame->GetSize().cx, std::min(needed, m_mostHeight));
}

void ZRGiftPage::ShowFreeGiftTip()
{
    const ZRFreeFlower& flower = m_shelf.GetFlower();
    m_tip->SetHidden(!m_hoveredFlower || flower.IsFull());
    if (m_tip->IsHidden())
        return;
    constexpr int32_t indent = 3;
    const RECT item = m_hoveredFlower->GetRectInWindow();
    const RECT frame = m_frame->GetRectInWindow();
    m_tip->SetPos(item.left - frame.left + indent, item.bottom - frame.top);
    SetDesc(*m_tip, Format(KZLoadString(u"NextFreeGift"), flower.GetSecondsToNext()));
}

void ZRGiftPage::SetHover(const Item& item, bool isHovered)
{
    for (const auto& label : {item.price, item.stock})
        label->SetStyle(isHovered ? u"GiftItemTextLit" : u"GiftItemText");
    if (item.giftId != FreeFlowerGiftId)
        return;
    m_hoveredFlower = isHovered ? item.element : nullptr;
    ShowFreeGiftTip();
}
