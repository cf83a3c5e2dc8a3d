#include "ZRMain_old/App/Plugin/Chat/LXChatView/BaseCtrl/DuiScrollBar.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/Dpi.h"

using namespace Util::QV::DPI;

namespace
{
constexpr int32_t fixedThumbLength = 30;
constexpr int32_t thumbStep = 5; // how far an arrow moves a thumb that is not fixed
constexpr uint64_t repeatDelay = 150;
constexpr int32_t wheelNotch = 120;

constexpr COLORREF trackColour = 0xFCEEE1;
constexpr COLORREF thumbColour = 0xF0E1C8;
constexpr COLORREF glyphColour = 0xB99768;
constexpr COLORREF idleGlyphColour = 0xB2A497;

// A chevron; with a bar at its point it stands for the very start or end.
void DrawGlyph(CCanvas& canvas, const RECT& rect, bool pointsUp, bool withBar)
{
    if (rect.IsEmpty())
        return;
    const int32_t arm = std::max(2, rect.Width() / 3);
    const int32_t away = pointsUp ? 1 : -1;
    const POINT point{(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2 - away * arm / 2};
    for (const int32_t y : {point.y, point.y + away})
    {
        canvas.Line({point.x - arm, y + away * arm}, {point.x, y});
        canvas.LineTo({point.x + arm, y + away * arm});
    }
    if (withBar)
        canvas.Line({point.x - arm, point.y - away * 2}, {point.x + arm, point.y - away * 2});
}
} // namespace

bool CDuiScrollBar::SetImage(uint32_t part, uint32_t state, std::u16string_view path, const RECT& nineGrid)
{
    if (part >= m_skins.size() || state >= m_skins[part].size())
        return KZAssert(u"FALSE"), false;
    m_isSkinned = true;
    m_skins[part][state].nineGrid = nineGrid;
    return m_skins[part][state].picture.LoadImage(path);
}

bool CDuiScrollBar::SetRange(int32_t max)
{
    const int32_t before = GetPos();
    const bool staysAtEnd = m_style & WithBottomButton && IsAtEnd();
    m_max = max;
    SetPos(staysAtEnd ? max : before);
    return m_position != before;
}

void CDuiScrollBar::SetPos(int32_t position) { m_position = std::clamp(position, 0, LastPos()); }

// --- Places

RECT CDuiScrollBar::GetPartRect(Part part) const
{
    const int32_t margin = ScaleX(m_margin);
    const RECT all = InsetRect(GetRect(), {margin, margin, margin, margin});
    const auto between = [&](int32_t top, int32_t bottom) { return RECT{all.left, top, all.right, bottom}; };
    // A bar that is so low consists of its two arrows alone.
    if (all.Height() <= all.Width())
        return part == UpArrow     ? between(all.top, all.top + all.Height() / 2)
               : part == DownArrow ? between(all.bottom - all.Height() / 2, all.bottom)
                                   : RECT();

    const auto side = [&](Style style) { return m_style & style ? all.Width() : 0; };
    const int32_t upperArrow = all.top + side(WithTopButton);
    const int32_t trackTop = upperArrow + side(WithUpArrow);
    const int32_t lowerButton = all.bottom - side(WithBottomButton);
    const int32_t trackBottom = lowerButton - side(WithDownArrow);
    switch (part)
    {
    case TopButton: return between(all.top, upperArrow);
    case UpArrow: return between(upperArrow, trackTop);
    case Track: return between(trackTop, trackBottom);
    case Thumb: return GetThumbRect();
    case DownArrow: return between(trackBottom, lowerButton);
    case BottomButton: return between(lowerButton, all.bottom);
    default: return {};
    }
}

// A thumb in proportion to the content would be too short to take hold of.
bool CDuiScrollBar::HasFixedThumb() const
{
    const int32_t length = GetRect().Height() - 2 * ScaleX(m_margin);
    return m_max > (length - 2 * GetRect().Width()) * length / ScaleY(fixedThumbLength);
}

RECT CDuiScrollBar::GetThumbRect() const
{
    const RECT track = GetPartRect(Track);
    if (track.IsEmpty() || !LastPos())
        return {};
    const int32_t length =
        std::min(track.Height(), HasFixedThumb() ? ScaleY(fixedThumbLength)
                                                 : MulDiv(track.Height(), GetRect().Height(), m_max));
    return RectAt({track.left, track.top + MulDiv(track.Height() - length, GetPos(), LastPos())},
                  {track.Width(), length});
}

// Only the height counts, so a point in the margin beside a part is on that part, too.
CDuiScrollBar::Part CDuiScrollBar::PartAt(POINT point) const
{
    if (!GetRect().Contains(point))
        return Nothing;
    for (const Part part : {UpArrow, DownArrow, Thumb, BottomButton, TopButton})
        if (const RECT rect = GetPartRect(part); point.y >= rect.top && point.y < rect.bottom)
            return part;
    return Track;
}

// --- Pointer

void CDuiScrollBar::OnLButtonDown(POINT point)
{
    m_pressed = PartAt(point);
    m_pressPoint = point;
    m_pressPosition = GetPos();
    m_pagesUp = point.y < GetThumbRect().top;
    AskRepaint();
    Step();
}

void CDuiScrollBar::OnLButtonUp(POINT point)
{
    m_repeat.Erase();
    m_pressed = Nothing;
    m_hovered = PartAt(point);
    AskRepaint();
}

void CDuiScrollBar::OnMouseMove(POINT point)
{
    if (IsTracking())
        Drag(point.y - m_pressPoint.y);
    else
        Hover(PartAt(point));
}

void CDuiScrollBar::OnMouseLeave() { Hover(Nothing); }

void CDuiScrollBar::Hover(Part part)
{
    if (std::exchange(m_hovered, part) != part)
        AskRepaint();
}

void CDuiScrollBar::Drag(int32_t distance)
{
    const int32_t travel = GetPartRect(Track).Height() - GetThumbRect().Height();
    if (travel > 0)
        MoveTo(m_pressPosition + MulDiv(std::clamp(distance, -travel, travel), LastPos(), travel),
               Scroll::Thumb);
}

// Scrolls by what was pressed, and does so again while the button is held and the bar can still move.
void CDuiScrollBar::Step()
{
    const auto repeat = [this](int32_t distance, Scroll code)
    {
        if (distance < 0 ? GetPos() > 0 : !IsAtEnd())
            m_repeat.SetTimeout(repeatDelay);
        MoveTo(GetPos() + distance, code);
    };
    const int32_t page = GetRect().Height();
    const int32_t line = HasFixedThumb()
                             ? ScaleY(m_lineStep)
                             : MulDiv(ScaleY(thumbStep), m_max, std::max(1, GetPartRect(Track).Height()));
    switch (m_pressed)
    {
    case UpArrow: return repeat(-line, Scroll::LineUp);
    case DownArrow: return repeat(line, Scroll::LineDown);
    case TopButton: return MoveTo(0, Scroll::Start);
    case BottomButton: return MoveTo(m_max, Scroll::End);
    case Track:
        if (m_pagesUp ? m_pressPoint.y < GetThumbRect().top : m_pressPoint.y >= GetThumbRect().bottom)
            repeat(m_pagesUp ? -page : page, m_pagesUp ? Scroll::PageUp : Scroll::PageDown);
        return;
    default: return;
    }
}

bool CDuiScrollBar::OnMouseWheel(int32_t delta)
{
    if (delta < 0 ? IsAtEnd() : GetPos() == 0)
        return false;
    // A touch pad turns by fractions of a notch.
    m_wheelRest += int64_t(delta) * ScaleY(m_lineStep);
    const auto distance = int32_t(m_wheelRest / wheelNotch);
    m_wheelRest %= wheelNotch;
    MoveTo(GetPos() - distance, delta < 0 ? Scroll::LineDown : Scroll::LineUp);
    return true;
}

void CDuiScrollBar::MoveTo(int32_t position, Scroll code)
{
    const int32_t before = GetPos();
    SetPos(position);
    if (m_position != before && GetOwner())
        GetOwner()->OnVScroll(code, m_position);
}

void CDuiScrollBar::AskRepaint()
{
    if (GetOwner())
        GetOwner()->OnRepaintRequest(*this);
}

// --- Drawing

CDuiScrollBar::State CDuiScrollBar::StateOf(Part part) const
{
    // The track shows what happens anywhere on the bar.
    const auto is = [=](Part active) { return part == Track ? active != Nothing : active == part; };
    return is(m_pressed) ? Pressed : is(m_hovered) ? Hovered : Normal;
}

void CDuiScrollBar::Draw(CCanvas& canvas) const
{
    if (!IsVisible())
        return;
    if (!m_isSkinned)
        return DrawPlain(canvas);
    for (const Part part : {Track, UpArrow, DownArrow, Thumb})
    {
        const Skin& skin = m_skins[part][StateOf(part)];
        skin.picture.DrawNineGrid(canvas.GetSurface(), part == Track ? GetRect() : GetPartRect(part),
                                  skin.nineGrid);
    }
}

void CDuiScrollBar::DrawPlain(CCanvas& canvas) const
{
    constexpr int32_t corner = 3;
    canvas.NoPen();
    canvas.SetBrushColor(trackColour);
    canvas.RoundRect(GetRect(), ScaleX(corner));
    canvas.SetBrushColor(thumbColour);
    canvas.RoundRect(GetThumbRect(), ScaleX(corner));

    canvas.SetPenColor(glyphColour);
    DrawGlyph(canvas, GetPartRect(UpArrow), true, false);
    DrawGlyph(canvas, GetPartRect(DownArrow), false, false);
    canvas.SetPenColor(GetPos() ? glyphColour : idleGlyphColour);
    DrawGlyph(canvas, GetPartRect(TopButton), true, true);
    canvas.SetPenColor(IsAtEnd() ? idleGlyphColour : glyphColour);
    DrawGlyph(canvas, GetPartRect(BottomButton), false, true);
}
