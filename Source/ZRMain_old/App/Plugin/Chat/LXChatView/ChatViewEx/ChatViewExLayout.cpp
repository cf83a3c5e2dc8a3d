#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/Dpi.h"

using namespace Util::QV::DPI;

// --- Set-up

void CChatViewEx::SetMargins(const RECT& margins)
{
    m_margins = ScaleRECT(margins);
    RecalcLayout();
}

void CChatViewEx::SetBottomSpace(int32_t height)
{
    m_bottomSpace = ScaleY(height);
    RecalcLayout(m_items.Count());
}

void CChatViewEx::SetScrollBarWidth(int32_t width)
{
    m_barWidth = ScaleX(width);
    RecalcLayout();
}

void CChatViewEx::SetScrollBarImage(uint32_t part, uint32_t state, std::u16string_view path,
                                    const RECT& nineGrid)
{
    m_bar.SetImage(part, state, path, nineGrid);
    Invalidate();
}

void CChatViewEx::SetBackground(bool transparent, COLORREF colour)
{
    const auto wanted = transparent ? std::nullopt : std::optional(colour);
    if (std::exchange(m_background, wanted) != wanted && m_element)
        Redraw();
}

void CChatViewEx::SetEmptyImage(std::u16string_view path)
{
    m_emptyImage.Free();
    m_unloadedEmptyImage = path;
    Invalidate();
}

void CChatViewEx::OnSize(SIZE size)
{
    if (GetRect() == RectAt({}, size))
        return;
    SetRect(RectAt({}, size));
    RecalcLayout(m_items.Count());
}

// --- Layout

void CChatViewEx::OnTextChanged(const CRichText& text)
{
    // Nearly always, the last item is being filled.
    const int32_t last = m_items.Count() - 1;
    if (!m_isLayingOut && last >= 0)
        RecalcLayout(&text == &m_items[last] ? last : 0);
}

void CChatViewEx::RecalcLayout(int32_t from)
{
    m_items.Loosen(from);
    m_isLayoutDirty = true;
    Invalidate();
}

void CChatViewEx::EnsureLayout()
{
    if (!m_isLayoutDirty || m_isLayingOut || GetRect().IsEmpty())
        return;
    m_isLayoutDirty = false;
    m_isLayingOut = true;
    const bool hadBar = m_bar.IsVisible();
    const bool wasAtEnd = m_bar.IsAtEnd();
    // The bar takes width, and the width decides whether the bar is needed.
    const auto overflows = [this](int32_t total) { return !IsEmpty() && total > GetRect().Height(); };
    const bool staysWithBar = hadBar && overflows(StackItems(true));
    m_bar.SetVisible(staysWithBar || overflows(StackItems(false)));
    const int32_t total = StackItems(m_bar.IsVisible());
    m_isLayingOut = false;

    const RECT& all = GetRect();
    m_bar.SetRect(
        {all.right - m_barWidth, all.top + m_margins.top, all.right, all.bottom - m_margins.bottom});
    m_bar.SetRange(total);
    // Without the bar, the user could not unlock the view by scrolling to its end.
    if (hadBar && !m_bar.IsVisible())
        m_anchor.Hold(false);
    if (!m_bar.IsVisible() || !m_anchor.IsHolding())
        m_bar.SetPos(m_bar.IsVisible() && m_appendsAtBottom ? total : 0);
    else if (const CViewItemBase* const item = m_anchor.GetItem())
        m_bar.SetPos(m_anchor.PositionFor(OffsetOf(*item)));
    // The view is also unlocked when it has grown, or its content has shrunk, until the end is visible.
    if (m_appendsAtBottom && hadBar && !wasAtEnd && m_bar.IsAtEnd())
        m_anchor.Hold(false);
    OnPlaceChanged();
}

int32_t CChatViewEx::StackItems(bool besideBar)
{
    m_items.Stack(std::max(1, InsetRect(GetRect(), m_margins).Width() - (besideBar ? m_barWidth : 0)));
    return m_margins.top + m_items.GetHeight() + m_margins.bottom + m_bottomSpace;
}

RECT CChatViewEx::GetContentRect() const
{
    return InsetRect(GetRect(), {m_margins.left, m_margins.top,
                                 m_margins.right + (m_bar.IsVisible() ? m_barWidth : 0), m_margins.bottom});
}

RECT CChatViewEx::RectOf(const CViewItemBase& item) const
{
    return RectAt({m_margins.left, OffsetOf(item) - m_bar.GetPos()}, {m_items.GetWidth(), item.GetHeight()});
}

int32_t CChatViewEx::HitTestItem(int32_t y) const { return m_items.Find(y + m_bar.GetPos() - m_margins.top); }

std::pair<int32_t, int32_t> CChatViewEx::ItemsIn(const RECT& rect) const
{
    if (IsEmpty() || rect.IsEmpty())
        return {0, 0};
    return {HitTestItem(rect.top), HitTestItem(rect.bottom - 1) + 1};
}

std::optional<int32_t> CChatViewEx::GetItemOffset(const CViewItemBase* item, uint32_t tag)
{
    EnsureLayout();
    if (std::ranges::none_of(m_items, [=](const auto& each) { return each.get() == item; }) ||
        item->GetTag() != tag)
        return std::nullopt;
    return OffsetOf(*item);
}

bool CChatViewEx::IsPictureInSight(uint32_t placementId)
{
    EnsureLayout();
    const TRICHIMGPOS* const placement = m_objects.pictures.FindPlacement(placementId);
    if (!placement)
        return false;
    const RECT item = RectOf(static_cast<const CViewItemBase&>(*placement->owner));
    const auto isSeen = [&](const RECT& place)
    { return !IntersectRect(OffsetRect(place, item.left, item.top), GetContentRect()).IsEmpty(); };
    return std::ranges::any_of(placement->owner->GetPlacesOf(*placement->picture), isSeen);
}

// To be called when the items have moved in the view.
void CChatViewEx::OnPlaceChanged()
{
    const CViewItemBase* const top = IsEmpty() ? nullptr : &m_items[HitTestItem(m_margins.top)];
    m_anchor.Set(top, top ? OffsetOf(*top) : 0, m_bar.GetPos());
    PlaceFrames();
}

void CChatViewEx::PlaceFrames()
{
    std::vector<CItemFrames::Placed> seen;
    for (auto [index, last] = ItemsIn(GetContentRect()); index < last; ++index)
        if (const CViewItemBase& item = m_items[index]; item.HasFrame())
            seen.emplace_back(item.GetFrame()->element,
                              UnscalePOINT({m_margins.left, RectOf(item).top + item.GetFrameRect().top}));
    m_frames.Show(seen);
}

// --- Scrolling

void CChatViewEx::SetScrollLock(bool lock)
{
    // Items that were added before are laid out under the old setting.
    EnsureLayout();
    m_anchor.Hold(lock);
    RecalcLayout(m_items.Count());
}

CChatViewEx::ScrollInfo CChatViewEx::GetScrollInfo()
{
    EnsureLayout();
    return {m_bar.GetMax(), m_bar.GetPos()};
}

bool CChatViewEx::IsScrollAtEnd()
{
    EnsureLayout();
    return !m_bar.IsVisible() || m_bar.IsAtEnd();
}

void CChatViewEx::SetScrollPos(int32_t position)
{
    EnsureLayout();
    if (!m_bar.IsVisible())
        return;
    m_bar.SetPos(position);
    OnVScroll(Scroll::Thumb, m_bar.GetPos());
}

bool CChatViewEx::OnMouseWheel(uint32_t, int32_t delta, POINT)
{
    EnsureLayout();
    return m_bar.IsVisible() && m_bar.OnMouseWheel(delta);
}

void CChatViewEx::OnVScroll(Scroll, int32_t position)
{
    if (!m_bar.IsVisible())
        return;
    m_anchor.Hold(m_appendsAtBottom ? !m_bar.IsAtEnd() : position > 0);
    // While the user holds the bar's track, the bar scrolls on, perhaps before new items are laid out.
    m_isLayoutDirty ? m_anchor.MoveTo(position) : OnPlaceChanged();
    if (!m_press.IsDown())
        Hover(nullptr);
    Invalidate();
    m_handlers.Fire(&IChatEventEx::OnScroll, position == 0     ? IChatEventEx::AtTop
                                             : m_bar.IsAtEnd() ? IChatEventEx::AtEnd
                                                               : IChatEventEx::Between);
}

// --- Asking for repaints

void CChatViewEx::Redraw() { m_element ? m_repaints.Ask() : KZAssert(u"Frame 为空。"); }

void CChatViewEx::Invalidate()
{
    constexpr uint64_t interval = 100, whileTracking = 50;
    m_repaints.AskSoon(m_bar.IsTracking() ? whileTracking : interval);
}

void CChatViewEx::OnNextFrame(const TRICHIMGEX& picture)
{
    // If the layout is dirty, everything is about to be painted anyway.
    if (m_isLayoutDirty)
        return;
    const RECT content = GetContentRect();
    for (auto [index, last] = ItemsIn(content); index < last; ++index)
        for (const RECT item = RectOf(m_items[index]);
             const RECT& place : m_items[index].GetPlacesOf(picture))
            m_repaints.Ask(IntersectRect(OffsetRect(place, item.left, item.top), content));
}

// --- Painting

void CChatViewEx::OnPaint(const CanvasPtr& surface, const RECT& dirty)
{
    CCanvas canvas(surface);
    EnsureLayout();
    // More than this part has changed. Painted alone, the part would not fit the rest.
    if (m_repaints.IsWaiting() && dirty != GetRect())
        m_repaints.Ask();
    if (m_background)
        canvas.FillRect(dirty, *m_background);
    if (IsEmpty())
        return DrawEmptyImage(canvas);
    if (!IntersectRect(m_bar.GetRect(), dirty).IsEmpty())
        m_bar.Draw(canvas);

    // Backgrounds reach into the left margin, and into the next item.
    const RECT clip = IntersectRect(InsetRect(GetContentRect(), {-m_margins.left, 0, 0, 0}), dirty);
    if (clip.IsEmpty())
        return;
    canvas.SetClip(clip);
    for (auto [index, last] = ItemsIn(InsetRect(clip, {0, -ScaleY(CViewItemBase::overhang), 0, 0}));
         index < last; ++index)
        m_items[index].Draw(canvas, RectOf(m_items[index]), clip);
}

void CChatViewEx::DrawEmptyImage(CCanvas& canvas)
{
    if (!m_unloadedEmptyImage.empty())
        m_emptyImage.LoadImage(std::exchange(m_unloadedEmptyImage, {}));
    const SIZE size{ScaleX(m_emptyImage.GetWidth()), ScaleY(m_emptyImage.GetHeight())};
    m_emptyImage.Draw(canvas.GetSurface(), RectAt({(GetRect().Width() - size.cx) / 2, 0}, size));
}
