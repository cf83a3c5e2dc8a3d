#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/RichText.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/Dpi.h"

#include <cmath>

// --- Breaking

void CRichText::Compose(int32_t width)
{
    if (m_isSuspended)
        return;
    if (width < 1)
        return Util::Log::Write(Util::Log::Detail, u"RichText", u"CRichText::ComposeLine, width is ZERO.\n");
    const bool isNewWidth = std::exchange(m_width, width) != width;
    if (std::exchange(m_isChanged, false) || (isNewWidth && (m_isCramped || CRichText::GetWidth() > width)))
        ComposeLine();
}

void CRichText::ResumeCompose()
{
    m_isSuspended = m_isChanged = false;
    MarkChanged();
}

// A still picture shrinks to the width of the text. Answers whether it had to.
bool CRichText::FitPicture(TRICHOBJTEX& run) const
{
    if (run.placement->hasOwnSize || run.placement->picture->IsAnimated())
        return false;
    const int32_t room = std::max(1, m_width - m_margins.left - m_margins.right);
    const SIZE whole = run.placement->picture->GetSize();
    const bool isTooWide = whole.cx > room;
    run.width = isTooWide ? room : whole.cx;
    run.height = isTooWide ? std::max(1, room * whole.cy / whole.cx + m_lineSpacing) : whole.cy;
    return isTooWide;
}

void CRichText::ComposeLine()
{
    const int32_t leastHeight = Util::QV::DPI::ScaleY(9);
    m_lines.clear();
    m_widestOther = 0;
    m_isCramped = false;
    int32_t top = m_reservedAbove + m_margins.top;
    bool runsLeft = RunsLeft(0);
    for (int32_t next = 0; next < Count();)
    {
        const int32_t last = FindLineEnd(next, m_width - m_margins.left - m_margins.right - Indent(next));
        double width = 0;
        int32_t height = leastHeight;
        for (const TRICHOBJTEX& run : std::span(m_runs).subspan(next, last - next))
        {
            width += run.width;
            height = std::max(height, run.height);
        }
        const TRICHLINEEX& line = m_lines.emplace_back(top, std::max(1, height + m_lineSpacing),
                                                       int32_t(std::ceil(width)), next, last, runsLeft);
        top += line.height;
        if (line.first)
            m_widestOther = std::max(m_widestOther, line.width + m_otherIndent);
        next = last;
        if (next < Count() && m_runs[next].IsBreak())
            runsLeft = RunsLeft(++next);
    }
    m_height = top + m_margins.bottom + m_reservedBelow;
}

int32_t CRichText::FindLineEnd(int32_t first, int32_t room)
{
    double width = 0;
    int32_t end = first;
    for (; end < Count() && !m_runs[end].IsBreak(); ++end)
    {
        TRICHOBJTEX& run = m_runs[end];
        m_isCramped |= run.placement && FitPicture(run);
        width += run.width;
        // A run that is wider than any line has a line of its own.
        if (width <= room || end == first)
            continue;
        m_isCramped = true;
        // Joined letters would change their shape at the end of a line, so the whole word goes to the next.
        int32_t word = end;
        while (word > first && m_runs[word].isJoined)
            --word;
        return word > first ? word : end;
    }
    return end;
}

// A paragraph has the direction of the first letter that somebody says in it; names do not count.
bool CRichText::RunsLeft(int32_t paragraph) const
{
    std::u16string said;
    for (int32_t index = paragraph; index < Count() && !m_runs[index].IsBreak(); ++index)
        if (m_runs[index].looks.isSpeech && !m_runs[index].IsName())
            said += m_runs[index].text;
    return TextLine::RunsLeft(said);
}

// --- Places: painting and hit testing both go by these

int32_t CRichText::GetWidth() const
{
    const int32_t widest =
        m_lines.empty() ? 0 : std::max(m_lines.front().width + m_firstIndent, m_widestOther);
    return m_margins.left + widest + m_margins.right;
}

int32_t CRichText::LineLeft(const TRICHLINEEX& line) const
{
    switch (m_align)
    {
    case Align::Centre: return std::max(0, (m_width - line.width) / 2);
    // The following lines stand at the right as one block.
    case Align::Right:
        return std::max(m_margins.left, m_width - m_margins.right -
                                            (line.first ? m_widestOther : line.width + m_firstIndent));
    default: return m_margins.left + Indent(line.first);
    }
}

int32_t CRichText::RunTop(const TRICHLINEEX& line, int32_t height) const
{
    const int32_t spare = line.height - height;
    return m_vAlign == VAlign::Top ? 0 : m_vAlign == VAlign::Centre ? spare / 2 : spare;
}

const TextLine& CRichText::Shaped(const TRICHLINEEX& line) const
{
    if (!line.text)
    {
        std::vector<TextLine::Part> parts;
        for (const TRICHOBJTEX& run : RunsOf(line))
        {
            // The colon behind the sender's name is no part of it.
            const bool isColon = run.text == u":" && &run == &RunsOf(line).back();
            parts.push_back(
                {run.text,
                 run.width,
                 {run.looks.font, ToArgb(run.looks.colour),
                  run.looks.isUnderlined || (run.looks.isLink && run.looks.linkId == m_hoveredLink),
                  RunTop(line, run.height)},
                 run.IsName() && !isColon ? run.looks.linkId : 0});
        }
        line.text = std::make_unique<const TextLine>(parts, line.runsLeft);
    }
    return *line.text;
}

RECT CRichText::ColumnRect(const TRICHLINEEX& line, int32_t index) const
{
    const TextLine::Place& place = Shaped(line).GetPlaces()[index - line.first];
    const int32_t left = LineLeft(line);
    return {left + place.left, line.top, left + place.right, line.top + line.height};
}

RECT CRichText::RunRect(const TRICHLINEEX& line, int32_t index) const
{
    const RECT column = ColumnRect(line, index);
    const int32_t height = m_runs[index].height, top = line.top + RunTop(line, height);
    return {column.left, top, column.right, top + height};
}

CRichText::Hit CRichText::HitTest(POINT point) const
{
    const auto caret = [this](int32_t index) { return index < Count() ? index : -1; };
    const auto line = std::ranges::partition_point(m_lines, [=](const TRICHLINEEX& each)
                                                   { return each.top + each.height <= point.y; });
    if (line == m_lines.end())
        return {};
    if (point.y < line->top)
        return {.caret = 0};
    const int32_t x = point.x - LineLeft(*line);
    const auto& places = Shaped(*line).GetPlaces();
    for (int32_t index = line->first; index < line->last; ++index)
        if (const auto& [left, right, runsLeft] = places[index - line->first]; x >= left && x < right)
        {
            const bool isOnRight = 2 * (x - left) >= right - left;
            return {Hit::OnRun, caret(index + (isOnRight != runsLeft)), index, RunRect(*line, index)};
        }
    return {x < 0 ? Hit::BeforeLine : Hit::AfterLine,
            caret((x < 0) == line->runsLeft ? line->last : line->first)};
}

std::vector<RECT> CRichText::GetPlacesOf(const TRICHIMGEX& picture) const
{
    std::vector<RECT> places;
    for (const TRICHLINEEX& line : m_lines)
        for (int32_t index = line.first; index < line.last; ++index)
            if (const TRICHIMGPOS* const placement = m_runs[index].placement;
                placement && placement->picture.get() == &picture)
                places.push_back(RunRect(line, index));
    return places;
}

// --- Painting

void CRichText::OnPaint(CCanvas& canvas, POINT origin, const RECT& clip) const
{
    for (const TRICHLINEEX& line : m_lines)
    {
        // However many accents are piled on a letter, they stay in their line.
        const RECT seen = IntersectRect(
            {clip.left, origin.y + line.top, clip.right, origin.y + line.top + line.height}, clip);
        if (seen.IsEmpty())
            continue;
        const CanvasClip inside(canvas.GetSurface(), seen);
        PaintLine(canvas, line, origin, seen);
    }
}

void CRichText::PaintLine(CCanvas& canvas, const TRICHLINEEX& line, POINT origin, const RECT& clip) const
{
    for (int32_t index = line.first; index < line.last; ++index)
        if (const TRICHOBJTEX& run = m_runs[index]; !run.placement && run.looks.background != noColour)
            canvas.FillRect(OffsetRect(ColumnRect(line, index), origin.x, origin.y), run.looks.background);
    Shaped(line).Draw(canvas.GetSurface(), {origin.x + LineLeft(line), origin.y + line.top});
    PaintSelectedText(canvas, line, origin);
    for (int32_t index = line.first; index < line.last; ++index)
        if (m_runs[index].placement)
            if (const RECT rect = OffsetRect(RunRect(line, index), origin.x, origin.y);
                !IntersectRect(rect, clip).IsEmpty())
                PaintPicture(canvas, index, rect);
}

// Paints the whole line again in the selection's colour, and shows only the selected part of it: letters that
// are shaped by themselves may have other forms.
void CRichText::PaintSelectedText(CCanvas& canvas, const TRICHLINEEX& line, POINT origin) const
{
    const COLORREF ground = !m_sink || m_sink->IsActive() ? m_selColours.active : m_selColours.inactive;
    RECT stretch;
    const auto paint = [&]
    {
        if (stretch.IsEmpty())
            return;
        const CanvasClip inside(canvas.GetSurface(), stretch);
        canvas.FillRect(stretch, ground);
        Shaped(line).Draw(canvas.GetSurface(), {origin.x + LineLeft(line), origin.y + line.top},
                          ToArgb(m_selColours.text));
        stretch = {};
    };
    for (int32_t index = line.first; index < line.last; ++index)
    {
        if (m_runs[index].placement || !IsSelected(index))
            continue;
        const RECT column = OffsetRect(ColumnRect(line, index), origin.x, origin.y);
        const bool goesOn =
            !stretch.IsEmpty() && (column.left == stretch.right || column.right == stretch.left);
        if (!goesOn)
            paint();
        stretch = goesOn ? RECT{std::min(stretch.left, column.left), column.top,
                                std::max(stretch.right, column.right), column.bottom}
                         : column;
    }
    paint();
}

void CRichText::PaintPicture(CCanvas& canvas, int32_t index, const RECT& rect) const
{
    m_runs[index].placement->picture->Draw(canvas.GetSurface(), rect);
    if (IsSelected(index))
        canvas.InvertRect(rect);
    else if (index == m_pressedPicture && m_showsPressed && !GetSelCount())
        canvas.FrameRect(rect, 0);
}
