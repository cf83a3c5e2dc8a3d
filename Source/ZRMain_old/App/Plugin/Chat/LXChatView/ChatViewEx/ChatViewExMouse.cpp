#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Windows/Clipboard.h"
#include "Platform/Windows/System.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/RichFormat.h"
#include "ZRMain_old/App/ZRGlobals.h"

using namespace Util::QV::DPI;
using Util::Log::Detail;
using Util::Log::Information;

namespace
{
bool IsNick(const TRICHLINK& link)
{
    return link.kind >= TRICHLINK::Nick && link.kind <= TRICHLINK::OtherNick;
}

// Of the second parameter of a nick, 16 bits count.
TRICHLINK AsNick(TRICHLINK link)
{
    link.param2 &= 0xFFFF;
    return link;
}
} // namespace

// --- Buttons. An item tells of a click last of all, and whoever hears of it may destroy the view.

POINT CChatViewEx::ToItem(int32_t index, POINT point) const
{
    // What the margins hide is not hit: there, the pointer is beside the line.
    constexpr int32_t farAway = 1 << 24;
    if (const RECT content = GetContentRect(); point.y < content.top)
        point.x = -farAway;
    else if (point.y >= content.bottom || point.x >= content.right)
        point.x = farAway;
    const RECT item = RectOf(*m_items[index]);
    return {point.x - item.left, point.y - item.top};
}

bool CChatViewEx::IsDoubleClick(POINT point)
{
    const int32_t near = ScaleX(5);
    const std::optional<Press> first = std::exchange(m_firstPress, std::nullopt);
    if (first && std::abs(point.x - first->point.x) <= near && std::abs(point.y - first->point.y) <= near &&
        Clock::Now64() - first->time <= GetDoubleClickTime())
        return true;
    m_firstPress = Press{point, Clock::Now64()};
    return false;
}

void CChatViewEx::OnLButtonDown(uint32_t, POINT point)
{
    EnsureLayout();
    const RECT& bar = m_bar.GetRect();
    Util::Log::Write(Detail, u"ChatViewExLog", u"LButtonDown: %d, %d Rect: %d, %d, %d, %d.", point.x, point.y,
                     bar.left, bar.top, bar.right, bar.bottom);
    m_bBtnDown = true;
    if (IsOnBar(point))
        return m_bar.OnLButtonDown(point);
    m_isDoubleClick = IsDoubleClick(point);
    CollapseSelection();
    m_anchor = m_end = HitTestItem(point.y);
    if (m_end < 0)
        return;
    m_pressInItem = ToItem(m_end, point);
    if (!m_isDoubleClick)
        return m_items[m_end]->OnLButtonDown(m_pressInItem);
    Util::Log::Write(Detail, u"ChatViewExLog", u"Double click item.");
    m_items[m_end]->OnLButtonDblClk(m_pressInItem);
}

void CChatViewEx::OnLButtonUp(uint32_t, POINT point)
{
    EnsureLayout();
    const ComPtr<IQVElement> element = m_element;
    if (!m_bBtnDown)
        Util::Log::Write(Information, u"ChatViewEx", u"收到WM_LButtonUp消息，没有WM_LButtonDown。");
    else if (m_bar.IsPressed())
        m_bar.OnLButtonUp(point);
    else if (!m_isDoubleClick && m_end >= 0)
    {
        Invalidate();
        // A click means what was pressed, though a new line may have carried that away since.
        const bool isClick = m_anchor == m_end && m_firstPress && m_firstPress->point == point;
        m_items[m_end]->OnLButtonUp(isClick ? m_pressInItem : ToItem(m_end, point));
    }
    if (!element->IsDestroyed())
        m_bBtnDown = m_isDoubleClick = false;
}

void CChatViewEx::OnRButtonUp(uint32_t, POINT point)
{
    EnsureLayout();
    for (const auto& item : m_items)
        item->ClearPressed();
    Invalidate();
    const int32_t index = HitTestItem(point.y);
    if (index < 0)
        return m_handlers.Fire(&IChatEventEx::OnViewRButtonUp, point, false);

    const ComPtr<IQVElement> element = m_element;
    const RECT item = RectOf(*m_items[index]);
    const std::u16string photo = m_items[index]->GetPhotoAt(ToItem(index, point));
    if (!photo.empty())
        m_picturePath = photo;
    m_items[index]->OnRButtonUp(ToItem(index, point));
    if (!element->IsDestroyed())
        m_handlers.Fire(&IChatEventEx::OnViewRButtonUp, POINT{point.x - item.left, point.y - item.top},
                        !photo.empty());
}

void CChatViewEx::OnLinkClick(const TRICHLINK& link)
{
    if (IsNick(link))
        m_handlers.Fire(&IChatEventEx::OnNickClick, AsNick(link));
    else if (link.kind == TRICHLINK::Url)
        m_handlers.Fire(&IChatEventEx::OnUrlClick, link);
    else if (link.kind == TRICHLINK::Ticket)
        m_handlers.Fire(&IChatEventEx::OnTicketClick, link);
    else if (const TTEXTKEYWORD* const keyword = m_filter.LookupLink(link.id))
        m_handlers.Fire(&IChatEventEx::OnKeywordClick, TTEXTKEYWORD(*keyword));
    else
        m_handlers.Fire(&IChatEventEx::OnOtherLinkClick, link);
}

void CChatViewEx::OnLinkRClick(const TRICHLINK& link)
{
    if (IsNick(link))
        m_handlers.Fire(&IChatEventEx::OnNickRClick, AsNick(link));
    else
        m_handlers.Fire(link.kind == TRICHLINK::Url ? &IChatEventEx::OnUrlRClick
                                                    : &IChatEventEx::OnOtherLinkRClick,
                        link);
}

void CChatViewEx::OnPictureDblClick(RunKind kind, uint32_t placementId, uint32_t linkId,
                                    const std::u16string& path)
{
    if (kind == RunKind::Photo)
        m_picturePath = path;
    m_handlers.Fire(&IChatEventEx::OnViewPictureDblClick, kind, placementId, linkId, path);
}

// --- Moving and resting

void CChatViewEx::OnMouseMove(uint32_t flags, POINT point)
{
    const ComPtr<IQVElement> element = m_element;
    EnsureLayout();
    MatchButton(flags & QVMessage::LeftButton);
    m_isMouseInside = true;
    if (m_bar.IsPressed() || (!m_bBtnDown && IsOnBar(point)))
    {
        m_cursor = QVCursor::Arrow;
        Hover(nullptr);
        return m_bar.OnMouseMove(point);
    }
    m_bar.OnMouseLeave();
    m_cursor = QVCursor::Text;
    OnHoverTip(nullptr, 0);
    if (!element->IsDestroyed() && m_bBtnDown && !m_isDoubleClick)
        ScrollAtEdges(point);
    if (element->IsDestroyed() || m_isDoubleClick)
        return;

    EnsureLayout();
    const int32_t index = HitTestItem(point.y);
    if (index < 0)
        return;
    Hover(m_items[index].get());
    if (m_bBtnDown)
        ExtendSelection(index);
    if (m_items[index]->OnMouseMove(ToItem(index, point)))
        Invalidate();
}

// A press or a release may have gone to somebody else.
void CChatViewEx::MatchButton(bool isDown)
{
    if (std::exchange(m_bBtnDown, isDown) == isDown)
        return;
    Util::Log::Write(Information, u"ChatViewExLog", u"%s",
                     isDown ? u"OnMouseMove, LButton is down, but m_bBtnDown is FALSE."
                            : u"OnMouseMove, LButton is NOT down, but m_bBtnDown is TRUE.");
    m_isDoubleClick = false;
    m_bar.OnLButtonUp({});
    CollapseSelection();
}

void CChatViewEx::ScrollAtEdges(POINT point)
{
    const int32_t edge = ScaleY(20), step = ScaleY(10);
    // A click near an edge is no wish to scroll.
    if (m_firstPress && m_firstPress->point == point)
        return;
    if (point.y > GetRect().bottom - edge && !m_bar.IsAtEnd())
        SetScrollPos(m_bar.GetPos() + step);
    else if (point.y < edge && m_bar.GetPos() > 0)
        SetScrollPos(m_bar.GetPos() - step);
}

void CChatViewEx::Hover(CViewItemBase* item)
{
    if (CViewItemBase* const before = std::exchange(m_hovered, item);
        before && before != item && before->OnMouseLeave())
        Invalidate();
}

void CChatViewEx::OnMouseHover(POINT point)
{
    EnsureLayout();
    const int32_t index = m_bBtnDown || IsOnBar(point) ? -1 : HitTestItem(point.y);
    if (index < 0)
        return;
    Hover(m_items[index].get());
    const RECT item = RectOf(*m_hovered);
    m_hovered->OnMouseHover(ToItem(index, point), {item.left, item.top});
}

void CChatViewEx::OnMouseLeave()
{
    m_isMouseInside = false;
    m_bar.OnMouseLeave();
    Hover(nullptr);
    OnHoverTip(nullptr, 0);
}

void CChatViewEx::OnHoverTip(IUnknown* tip, uint32_t value)
{
    if (tip ? m_isMouseInside && !m_isTipShown : m_isTipShown)
    {
        m_isTipShown = tip;
        m_handlers.Fire(&IChatEventEx::OnViewHoverTip, tip, value);
    }
}

// --- Selection. Each item of it runs from the anchor's side to the end's, so any of them could be either.

void CChatViewEx::CollapseSelection()
{
    for (auto [index, last] = std::minmax({m_anchor, m_end}); index >= 0 && index <= last; ++index)
        m_items[index]->CollapseSelection();
    m_anchor = m_end = -1;
    Invalidate();
}

// The item that it reaches then moves its own end to the pointer.
void CChatViewEx::ExtendSelection(int32_t end)
{
    if (m_anchor < 0)
        m_anchor = m_end = end;
    if (end == m_end)
        return;
    const int32_t nearSide = end > m_anchor ? 0 : -1;
    const int32_t farSide = end > m_anchor ? -1 : 0;
    const auto [first, last] = std::minmax({m_anchor, end});
    for (auto [index, to] = std::minmax({m_end, end}); index <= to; ++index)
        if (CViewItemBase& item = *m_items[index]; index < first || index > last)
            item.CollapseSelection();
        else
            item.SetSel(index == m_anchor ? item.GetSel().start : nearSide, farSide);
    m_end = end;
    Invalidate();
}

// After the item has left the list. Its neighbour in the selection takes its part.
void CChatViewEx::DropFromSelection(int32_t index)
{
    if (m_anchor == index && m_end == index)
    {
        m_anchor = m_end = m_bBtnDown && index < Count() ? index : -1;
        if (m_anchor >= 0)
            m_items[index]->SetSel(0, 0);
        return;
    }
    const int32_t last = std::max(m_anchor, m_end);
    for (int32_t* const side : {&m_anchor, &m_end})
        *side -= *side > index || (*side == index && index == last);
}

void CChatViewEx::SelectAll()
{
    if (m_items.empty())
        return;
    m_anchor = 0;
    m_end = Count() - 1;
    for (const auto& item : m_items)
        item->SelectAll();
    Invalidate();
}

int32_t CChatViewEx::GetSelectedCount() const
{
    int32_t count = 0;
    for (auto [index, last] = std::minmax({m_anchor, m_end}); index >= 0 && index <= last; ++index)
        count += m_items[index]->GetSelCount();
    return count;
}

bool CChatViewEx::OnKeyDown(uint32_t key, uint32_t flags)
{
    if (!(flags & QVMessage::Ctrl) || (key != 'A' && key != 'C'))
        return false;
    key == 'A' ? SelectAll() : Copy();
    return true;
}

// --- Clipboard

void CChatViewEx::Copy()
{
    if (m_anchor < 0)
        return Util::Log::Write(Information, u"ChatViewExLog", u"Select index is invalid: %d - %d.\n",
                                m_anchor, m_end);
    const auto join = [](std::u16string& all, std::u16string_view between, std::u16string_view next)
    { all.append(all.empty() || next.empty() ? u"" : between).append(next); };
    const std::u16string lineBreak = RichFormat::TextElement(u"\r\n");
    std::u16string text, elements;
    for (auto [index, last] = std::minmax({m_anchor, m_end}); index <= last; ++index)
    {
        join(text, u"\r\n", m_items[index]->GetSelText());
        join(elements, lineBreak, m_items[index]->GetSelRichFmt());
    }
    if (text.empty())
        return Util::Log::Write(Information, u"ChatViewExLog", u"Select content is empty.");
    SetClipboardRich(text,
                     elements.empty() ? elements : RichFormat::Document(RichFormat::polluxRoot, elements));
}

bool CChatViewEx::CopyText(std::u16string_view text) { return !text.empty() && SetClipboardText(text); }

bool CChatViewEx::CopyImage()
{
    if (m_picturePath.empty())
    {
        Util::Log::Write(Information, u"ChatViewExLog", u"ChatViewEx::CopyImage, is empty.");
        return false;
    }
    constexpr char16_t source[] = u"PolluxTalk";
    ClipboardData data;
    data.SetData(CF_DIB, PictureFile::Load(m_picturePath).ToImage());
    data.SetData(CF_HDROP, ClipboardData::Files{FS::ConvertToPureFile(m_picturePath)});
    data.SetData(ZRClipboardFormat::RichEditSource,
                 std::string(reinterpret_cast<const char*>(source), sizeof source));
    return SetClipboardData(data);
}

bool CChatViewEx::SaveImage(std::u16string_view path)
{
    return !m_picturePath.empty() && FS::CopyFile(m_picturePath, path);
}
