#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/RichText.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/Dpi.h"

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
    run.size = whole.cx > room ? SIZE{room, std::max(1, room * whole.cy / whole.cx + m_lineSpacing)} : whole;
    return whole.cx > room;
}

void CRichText::ComposeLine()
{
    const int32_t leastHeight = Util::QV::DPI::ScaleY(9);
    const int32_t room = m_width - m_margins.left - m_margins.right;
    m_lines.clear();
    m_widestOther = 0;
    m_isCramped = false;
    int32_t top = m_reservedAbove + m_margins.top;
    for (int32_t next = 0; next < Count();)
    {
        TRICHLINEEX line{.top = top, .height = leastHeight, .width = 0, .first = next, .last = next};
        const int32_t limit = room - Indent(line);
        for (; line.last < Count() && !m_runs[line.last].IsBreak(); ++line.last)
        {
            TRICHOBJTEX& run = m_runs[line.last];
            m_isCramped |= run.placement && FitPicture(run);
            // What is wider than any line has one of its own.
            if (line.width + run.size.cx > limit && line.last > line.first)
            {
                m_isCramped = true;
                break;
            }
            line.width += run.size.cx;
            line.height = std::max(line.height, run.size.cy);
        }
        line.height = std::max(1, line.height + m_lineSpacing);
        top += line.height;
        next = line.last + (line.last < Count() && m_runs[line.last].IsBreak());
        if (line.first)
            m_widestOther = std::max(m_widestOther, line.width + m_otherIndent);
        m_lines.push_back(line);
    }
    m_height = top + m_margins.bottom + m_reservedBelow;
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
    default: return m_margins.left + Indent(line);
    }
}

RECT CRichText::RunRect(const TRICHLINEEX& line, int32_t left, SIZE size) const
{
    const int32_t spare = line.height - size.cy;
    return RectAt({left, line.top + (m_vAlign == VAlign::Top      ? 0
                                     : m_vAlign == VAlign::Centre ? spare / 2
                                                                  : spare)},
                  size);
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
    int32_t left = LineLeft(*line);
    if (point.x < left)
        return {Hit::BeforeLine, caret(line->first)};
    for (int32_t index = line->first; index < line->last; left += m_runs[index++].size.cx)
        if (const SIZE size = m_runs[index].size; point.x < left + size.cx)
            return {Hit::OnRun, caret(index + (2 * (point.x - left) >= size.cx)), index,
                    RunRect(*line, left, size)};
    return {Hit::AfterLine, caret(line->last)};
}

std::vector<RECT> CRichText::GetPlacesOf(const TRICHIMGEX& picture) const
{
    std::vector<RECT> places;
    for (const TRICHLINEEX& line : m_lines)
        for (int32_t index = line.first, left = LineLeft(line); index < line.last;
             left += m_runs[index++].size.cx)
            if (const TRICHOBJTEX& run = m_runs[index];
                run.placement && run.placement->picture.get() == &picture)
                places.push_back(RunRect(line, left, run.size));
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
    const auto place = [&](int32_t left, SIZE size)
    { return OffsetRect(RunRect(line, left, size), origin.x, origin.y); };
    const COLORREF selectedGround =
        !m_sink || m_sink->IsActive() ? m_selColours.active : m_selColours.inactive;
    std::vector<const TextCluster*> batch;
    batch.reserve(size_t(line.last - line.first));
    for (int32_t index = line.first, left = LineLeft(line); index < line.last;)
    {
        const TRICHOBJTEX& run = m_runs[index];
        if (run.placement)
        {
            if (const RECT rect = place(left, run.size); !IntersectRect(rect, clip).IsEmpty())
                PaintPicture(canvas, index, rect);
            left += m_runs[index++].size.cx;
            continue;
        }

        const Looks& looks = run.looks;
        const bool isSelected = IsSelected(index);
        int32_t width = 0;
        for (batch.clear();
             index < line.last && m_runs[index].looks == looks && IsSelected(index) == isSelected; ++index)
        {
            batch.push_back(m_runs[index].cluster.get());
            width += m_runs[index].size.cx;
        }
        const RECT rect = place(left, {width, run.size.cy});
        canvas.FillRect(place(left, {width, line.height}), isSelected ? selectedGround : looks.background);
        looks.font->Draw(canvas.GetSurface(), {rect.left, rect.top}, batch,
                         ToArgb(isSelected ? m_selColours.text : looks.colour),
                         looks.isUnderlined || (looks.isLink && looks.linkId == m_hoveredLink));
        left += width;
    }
}

void CRichText::PaintPicture(CCanvas& canvas, int32_t index, const RECT& rect) const
{
    m_runs[index].placement->picture->Draw(canvas.GetSurface(), rect);
    if (IsSelected(index))
        canvas.InvertRect(rect);
    else if (index == m_pressedPicture && m_showsPressed && !GetSelCount())
        canvas.FrameRect(rect, 0);
}
