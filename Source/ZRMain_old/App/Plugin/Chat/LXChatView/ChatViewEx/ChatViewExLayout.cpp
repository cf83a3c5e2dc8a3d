#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/Dpi.h"

using namespace Util::QV::DPI;

// --- Set-up

void CChatViewEx::SetMargins(const RECT& margins)
{
    m_layout.margins = ScaleRECT(margins);
    RecalcLayout();
}

void CChatViewEx::SetBottomSpace(int32_t height)
{
    m_layout.bottomSpace = ScaleY(height);
    RecalcLayout(m_items.Count());
}

void CChatViewEx::SetScrollBarWidth(int32_t width)
{
    m_layout.barWidth = ScaleX(width);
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
    if (!m_layout.IsSettling() && last >= 0)
        RecalcLayout(&text == &m_items[last] ? last : 0);
}

void CChatViewEx::RecalcLayout(int32_t from)
{
    m_layout.Loosen(from);
    Invalidate();
}

void CChatViewEx::EnsureLayout()
{
    if (m_layout.Settle())
        PlaceFrames();
}

std::optional<int32_t> CChatViewEx::GetItemOffset(const CViewItemBase* item, uint32_t tag)
{
    EnsureLayout();
    if (std::ranges::none_of(m_items, [=](const auto& each) { return each.get() == item; }) ||
        item->GetTag() != tag)
        return std::nullopt;
    return m_layout.OffsetOf(*item);
}

bool CChatViewEx::IsPictureInSight(uint32_t placementId)
{
    EnsureLayout();
    const TRICHIMGPOS* const placement = m_objects.pictures.FindPlacement(placementId);
    if (!placement)
        return false;
    const RECT item = m_layout.RectOf(static_cast<const CViewItemBase&>(*placement->owner));
    const auto isSeen = [&](const RECT& place)
    { return !IntersectRect(OffsetRect(place, item.left, item.top), m_layout.GetContentRect()).IsEmpty(); };
    return std::ranges::any_of(placement->owner->GetPlacesOf(*placement->picture), isSeen);
}

void CChatViewEx::PlaceFrames()
{
    std::vector<CItemFrames::Placed> seen;
    for (auto [index, last] = m_layout.ItemsIn(m_layout.GetContentRect()); index < last; ++index)
        if (const CViewItemBase& item = m_items[index]; item.HasFrame())
            seen.emplace_back(
                item.GetFrame()->element,
                UnscalePOINT({m_layout.margins.left, m_layout.RectOf(item).top + item.GetFrameRect().top}));
    m_frames.Show(seen);
}

// --- Scrolling

void CChatViewEx::SetScrollLock(bool lock)
{
    // Items that were added before are laid out under the old setting.
    EnsureLayout();
    m_layout.Hold(lock);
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
    m_layout.OnScrolled();
    if (!m_layout.IsLoose())
        PlaceFrames();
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
    // Items that wait for a new layout will be painted anyway.
    if (m_layout.IsLoose())
        return;
    const RECT content = m_layout.GetContentRect();
    for (auto [index, last] = m_layout.ItemsIn(content); index < last; ++index)
        for (const RECT item = m_layout.RectOf(m_items[index]);
             const RECT& place : m_items[index].GetPlacesOf(picture))
            m_repaints.Ask(IntersectRect(OffsetRect(place, item.left, item.top), content));
}

// --- Painting

void CChatViewEx::OnPaint(const CanvasPtr& surface, const RECT& dirty)
{
    CCanvas canvas(surface);
    EnsureLayout();
    // The whole view waits to be painted again. This part alone would not fit what is still seen of the rest,
    // so the view does not wait any longer.
    if (m_repaints.IsWaiting() && dirty != GetRect())
        m_repaints.Ask();
    if (m_background)
        canvas.FillRect(dirty, *m_background);
    if (IsEmpty())
        return DrawEmptyImage(canvas);
    if (!IntersectRect(m_bar.GetRect(), dirty).IsEmpty())
        m_bar.Draw(canvas);

    // Backgrounds reach into the left margin, and into the next item.
    const RECT clip =
        IntersectRect(InsetRect(m_layout.GetContentRect(), {-m_layout.margins.left, 0, 0, 0}), dirty);
    if (clip.IsEmpty())
        return;
    canvas.SetClip(clip);
    for (auto [index, last] = m_layout.ItemsIn(InsetRect(clip, {0, -ScaleY(CViewItemBase::overhang), 0, 0}));
         index < last; ++index)
        m_items[index].Draw(canvas, m_layout.RectOf(m_items[index]), clip);
}

void CChatViewEx::DrawEmptyImage(CCanvas& canvas)
{
    if (!m_unloadedEmptyImage.empty())
        m_emptyImage.LoadImage(std::exchange(m_unloadedEmptyImage, {}));
    const SIZE size{ScaleX(m_emptyImage.GetWidth()), ScaleY(m_emptyImage.GetHeight())};
    m_emptyImage.Draw(canvas.GetSurface(), RectAt({(GetRect().Width() - size.cx) / 2, 0}, size));
}
