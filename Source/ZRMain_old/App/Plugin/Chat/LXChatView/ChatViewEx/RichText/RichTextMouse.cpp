#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/RichText.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Windows/System.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/RichFormat.h"

// --- Buttons

// Returns a copy, because a handler may remove the link.
std::optional<TRICHLINK> CRichText::LinkOf(const Hit& hit) const
{
    const TRICHOBJTEX* const run = RunOf(hit);
    const TRICHLINK* const link =
        run && run->looks.isLink ? m_objects->links.Find(run->looks.linkId) : nullptr;
    return link ? std::optional(*link) : std::nullopt;
}

void CRichText::Press(const Hit& hit)
{
    m_pressedPicture = RunOf(hit) && RunOf(hit)->placement ? hit.run : -1;
}

void CRichText::OnLButtonDown(POINT point)
{
    const Hit hit = HitTest(point);
    Press(hit);
    m_selection = {hit.caret, hit.caret};
    m_pressPoint = point;
}

void CRichText::OnLButtonUp(POINT point)
{
    const Hit hit = HitTest(point);
    const std::optional<POINT> press = std::exchange(m_pressPoint, std::nullopt);
    if (!m_sink || !m_sink->IsLButtonDown())
        return void(SetSel(hit.caret, hit.caret));
    m_selection.end = hit.caret;

    // A hand may tremble across the middle of a character.
    constexpr int32_t tremble = 2;
    if (press && std::abs(press->x - point.x) <= tremble && std::abs(press->y - point.y) <= tremble)
        m_selection.start = hit.caret;
    if (!press || m_selection.start != m_selection.end)
        return;

    const TRICHOBJTEX* const run = RunOf(hit);
    if (m_lastClick && Clock::Now64() - *m_lastClick <= GetDoubleClickTime())
        return run && run->placement ? TellPictureDblClick(*run) : void();
    m_lastClick = Clock::Now64();
    if (const auto link = LinkOf(hit))
        m_sink->OnLinkClick(*link);
    else if (hit.where != Hit::Outside && !(run && run->looks.isLink))
        OnPlainClick();
}

void CRichText::OnLButtonDblClk(POINT point)
{
    if (const TRICHOBJTEX* const run = RunOf(HitTest(point)); run && run->kind == RunKind::Photo)
        TellPictureDblClick(*run);
    else
        SelectAll();
}

void CRichText::TellPictureDblClick(const TRICHOBJTEX& run)
{
    const TRICHIMGEX& picture = *run.placement->picture;
    if (m_sink && !picture.IsAnimated())
        m_sink->OnPictureDblClick(run.kind, run.placement->id, run.looks.linkId,
                                  std::u16string(picture.GetPath()));
}

void CRichText::OnRButtonUp(POINT point)
{
    const Hit hit = HitTest(point);
    Press(hit);
    if (const auto link = LinkOf(hit); link && m_sink)
        m_sink->OnLinkRClick(*link);
}

std::u16string CRichText::GetPhotoAt(POINT point) const
{
    const TRICHOBJTEX* const run = RunOf(HitTest(point));
    return run && run->kind == RunKind::Photo ? run->placement->picture->GetPath() : std::u16string();
}

// --- Moving and resting

bool CRichText::OnMouseMove(POINT point)
{
    if (!m_sink)
        return false;
    const Hit hit = HitTest(point);
    if (hit.run != m_tippedRun)
        HideTip();
    if (m_sink->IsLButtonDown())
    {
        const bool isMoved = std::exchange(m_selection.end, hit.caret) != hit.caret;
        return HoverLink(0) || isMoved;
    }
    const TRICHOBJTEX* const run = RunOf(hit);
    const uint32_t link = run && run->looks.isLink ? run->looks.linkId : 0;
    const bool isOnPicture = (run && run->placement) || point.y < m_reservedAbove ||
                             (point.y >= m_height - m_reservedBelow && point.y < m_height);
    m_sink->SetCursorType(link ? QVCursor::Hand : isOnPicture ? QVCursor::Arrow : QVCursor::Text);
    return HoverLink(link);
}

bool CRichText::HoverLink(uint32_t linkId)
{
    const uint32_t before = std::exchange(m_hoveredLink, linkId);
    if (before == linkId)
        return false;
    // The link is underlined now, or no longer, and its lines have to be shaped anew.
    const auto isChanged = [=](const TRICHOBJTEX& run)
    { return run.looks.isLink && (run.looks.linkId == before || run.looks.linkId == linkId); };
    for (const TRICHLINEEX& line : m_lines)
        if (std::ranges::any_of(RunsOf(line), isChanged))
            line.text.reset();
    return true;
}

std::u16string CRichText::TipOf(const TRICHOBJTEX& run) const
{
    if (run.kind == RunKind::Photo)
    {
        const TRICHIMGEX& picture = *run.placement->picture;
        if (!run.placement->caption.empty() || run.looks.isLink || picture.IsAnimated())
            return run.placement->caption;
        const int32_t scale = int32_t(run.width) * 100 / Util::QV::DPI::ScaleX(picture.GetNaturalSize().cx);
        return FormatNamed(KZLoadString(u"strRichViewTips"), {{u"scale", scale}});
    }
    const TRICHLINK* const link =
        !run.text.empty() && run.looks.isLink ? m_objects->links.Find(run.looks.linkId) : nullptr;
    if (!link)
        return {};
    return link->kind == TRICHLINK::Ticket ? KZLoadString(u"IM_Click_GoToRoom") : link->data;
}

void CRichText::OnMouseHover(POINT point, POINT origin)
{
    const Hit hit = HitTest(point);
    const TRICHOBJTEX* const run = RunOf(hit);
    const std::u16string tip = run && m_sink ? TipOf(*run) : std::u16string();
    if (tip.empty())
        return;
    m_tippedRun = hit.run;
    const bool isCaption = run->placement && !run->placement->caption.empty();
    m_sink->ShowTip(tip, OffsetRect(hit.rect, origin.x, origin.y), isCaption ? run->placement->id : 0);
}

void CRichText::HideTip()
{
    if (std::exchange(m_tippedRun, -1) >= 0 && m_sink)
        m_sink->ShowTip({}, {}, 0);
}

bool CRichText::OnMouseLeave()
{
    HideTip();
    return HoverLink(0);
}

// --- Selection

bool CRichText::SetSel(int32_t start, int32_t end)
{
    const auto within = [this](int32_t position)
    { return position == -1 || position >= Count() || IsEmpty() ? -1 : std::max(0, position); };
    const Selection wanted{within(start), within(end)};
    m_pressPoint.reset();
    return std::exchange(m_selection, wanted) != wanted;
}

void CRichText::CollapseSelection()
{
    SetSel(m_selection.end, m_selection.end);
    ClearPressed();
}

std::pair<int32_t, int32_t> CRichText::SelectedRange() const
{
    const auto index = [this](int32_t position) { return position < 0 ? Count() : position; };
    return std::minmax({index(m_selection.start), index(m_selection.end)});
}

bool CRichText::IsSelected(int32_t index) const
{
    const auto [first, last] = SelectedRange();
    return index >= first && index < last;
}

int32_t CRichText::GetSelCount() const
{
    const auto [first, last] = SelectedRange();
    return last - first;
}

std::u16string CRichText::GetSelText() const
{
    std::u16string text;
    for (auto [index, last] = SelectedRange(); index < last; ++index)
        text += m_runs[index].placement ? u" " : m_runs[index].GetText();
    return text;
}

std::u16string CRichText::GetSelRichFmt() const
{
    std::u16string elements, text;
    for (auto [index, last] = SelectedRange(); index < last; ++index)
        if (const TRICHOBJTEX& run = m_runs[index]; !run.placement)
            text += run.GetText();
        else if (run.placement->faceNumber >= 0)
            elements += RichFormat::TextElement(std::exchange(text, {})) +
                        RichFormat::FaceElement(run.placement->faceNumber);
        else
            Util::Log::Write(Util::Log::Information, u"ChatView", u"OnCopy, image object no need to copy.");
    return elements + RichFormat::TextElement(text);
}
