#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ItemLayout.h"

#include "Platform/Core/Clock.h"
#include "Platform/Windows/System.h"

// --- Laying out

void CItemLayout::Loosen(int32_t from)
{
    m_items.Loosen(from);
    m_isLoose = true;
}

bool CItemLayout::Settle()
{
    if (!m_isLoose || m_isSettling || m_view.GetRect().IsEmpty())
        return false;
    m_isLoose = false;
    m_isSettling = true;
    const bool hadBar = m_bar.IsVisible();
    const bool wasAtEnd = m_bar.IsAtEnd();
    // The bar takes width, and the width decides whether the bar is needed.
    const auto overflows = [this](int32_t total)
    { return !m_items.IsEmpty() && total > m_view.GetRect().Height(); };
    const bool staysWithBar = hadBar && overflows(StackItems(true));
    m_bar.SetVisible(staysWithBar || overflows(StackItems(false)));
    const int32_t total = StackItems(m_bar.IsVisible());
    m_isSettling = false;

    const int32_t height = m_bar.GetRect().Height();
    PlaceBar();
    m_bar.SetRange(total);
    const CViewItemBase* const top = m_anchor.GetItem();
    const int32_t unmoved = top ? m_anchor.PositionFor(OffsetOf(*top)) : 0;
    // The user ends the holding by scrolling to the end, which is not possible without the bar.
    if (hadBar && !m_bar.IsVisible())
        Hold(false);
    if (!m_bar.IsVisible() || !IsHeld())
        m_bar.SetPos(m_bar.IsVisible() && newestIsLast ? total : 0);
    else if (const CViewItemBase* const item = m_anchor.GetItem())
        m_bar.SetPos(m_anchor.PositionFor(OffsetOf(*item)));
    // What comes above the view, or goes, moves its top and not its foot.
    if (top)
        NoteRise(m_bar.GetPos() - unmoved + m_bar.GetRect().Height() - height);
    // The holding also ends when the view has grown, or its content has shrunk, so far that the end is
    // visible.
    if (newestIsLast && hadBar && !wasAtEnd && m_bar.IsAtEnd())
        Hold(false);
    SetAnchor();
    return true;
}

bool CItemLayout::Rise::IsSeen() const { return Clock::Now64() - time >= reactionTime; }

void CItemLayout::NoteRise(int32_t pixels)
{
    std::erase_if(m_rises, std::mem_fn(&Rise::IsSeen));
    if (pixels)
        m_rises.push_back({Clock::Now64(), pixels});
}

int32_t CItemLayout::GetUnseenRise() const
{
    int32_t sum = 0;
    for (const Rise& rise : m_rises)
        sum += rise.IsSeen() ? 0 : rise.pixels;
    return sum;
}

int32_t CItemLayout::StackItems(bool besideBar)
{
    m_items.Stack(std::max(1, InsetRect(m_view.GetRect(), margins).Width() - (besideBar ? barWidth : 0)));
    return margins.top + m_items.GetHeight() + margins.bottom + bottomSpace;
}

void CItemLayout::PlaceBar()
{
    const RECT& all = m_view.GetRect();
    m_bar.SetRect({all.right - barWidth, all.top + margins.top, all.right, all.bottom - margins.bottom});
}

// --- Scrolling

void CItemLayout::OnScrolled()
{
    m_rises.clear();
    Hold(newestIsLast ? !m_bar.IsAtEnd() : m_bar.GetPos() > 0);
    // While the user holds the bar's track, the bar scrolls on, perhaps before new items are laid out.
    m_isLoose ? m_anchor.MoveTo(m_bar.GetPos()) : SetAnchor();
}

void CItemLayout::OnRemoved(const CViewItemBase& item, int32_t index)
{
    m_anchor.OnRemoved(item, index < m_items.Count() ? &m_items[index] : nullptr);
}

void CItemLayout::SetAnchor()
{
    const CViewItemBase* const top = m_items.IsEmpty() ? nullptr : &m_items[Find(margins.top)];
    m_anchor.Set(top, top ? OffsetOf(*top) : 0, m_bar.GetPos());
}

// --- Places

RECT CItemLayout::GetContentRect() const
{
    return InsetRect(m_view.GetRect(), {margins.left, margins.top,
                                        margins.right + (m_bar.IsVisible() ? barWidth : 0), margins.bottom});
}

RECT CItemLayout::RectOf(const CViewItemBase& item) const
{
    return RectAt({margins.left, OffsetOf(item) - m_bar.GetPos()}, {m_items.GetWidth(), item.GetHeight()});
}

std::pair<int32_t, int32_t> CItemLayout::ItemsIn(const RECT& rect) const
{
    if (m_items.IsEmpty() || rect.IsEmpty())
        return {0, 0};
    return {Find(rect.top), Find(rect.bottom - 1) + 1};
}
