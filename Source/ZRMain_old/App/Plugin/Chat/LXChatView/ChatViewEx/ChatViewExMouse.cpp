#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Windows/Clipboard.h"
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
    // Items that the margins hide cannot be hit: a point in the margins counts as one beside the line.
    constexpr int32_t farAway = 1 << 24;
    if (const RECT content = m_layout.GetContentRect(); point.y < content.top)
        point.x = -farAway;
    else if (point.y >= content.bottom || point.x >= content.right)
        point.x = farAway;
    const RECT item = m_layout.RectOf(m_items[index]);
    return {point.x - item.left, point.y - item.top};
}

std::pair<int32_t, POINT> CChatViewEx::AimOf(POINT point) const
{
    const int32_t rise = m_layout.GetUnseenRise();
    const int32_t index = m_layout.Find(point.y - rise);
    if (index < 0)
        return {index, {}};
    const POINT inItem = ToItem(index, point);
    return {index, {inItem.x, inItem.y - rise}};
}

void CChatViewEx::OnLButtonDown(uint32_t, POINT point)
{
    EnsureLayout();
    const RECT& bar = m_bar.GetRect();
    Util::Log::Write(Detail, u"ChatViewExLog", u"LButtonDown: %d, %d Rect: %d, %d, %d, %d.", point.x, point.y,
                     bar.left, bar.top, bar.right, bar.bottom);
    if (IsOnBar(point))
    {
        m_press.SetDown(true);
        return m_bar.OnLButtonDown(point);
    }
    m_press.Start(point);
    m_selection.Collapse();
    Invalidate();
    const auto [index, inItem] = AimOf(point);
    if (index < 0)
        return;
    m_selection.StartAt(index);
    m_pressInItem = inItem;
    if (!m_press.IsDouble())
        return m_items[index].OnLButtonDown(m_pressInItem);
    Util::Log::Write(Detail, u"ChatViewExLog", u"Double click item.");
    m_items[index].OnLButtonDblClk(m_pressInItem);
}

void CChatViewEx::OnLButtonUp(uint32_t, POINT point)
{
    EnsureLayout();
    const ComPtr<IQVElement> element = m_element;
    const int32_t index = m_selection.GetEnd();
    if (!m_press.IsDown())
        Util::Log::Write(Information, u"ChatViewEx", u"收到WM_LButtonUp消息，没有WM_LButtonDown。");
    else if (m_bar.IsPressed())
        m_bar.OnLButtonUp(point);
    else if (!m_press.IsDouble() && index >= 0)
    {
        Invalidate();
        // A click means what was pressed, though a new line may have carried that away since.
        const bool isClick = m_selection.IsOnly(index) && m_press.IsAt(point);
        m_items[index].OnLButtonUp(isClick ? m_pressInItem : ToItem(index, point));
    }
    if (!element->IsDestroyed())
        m_press.End();
}

void CChatViewEx::OnRButtonDown(uint32_t, POINT point)
{
    EnsureLayout();
    const auto [index, inItem] = AimOf(point);
    m_rightPressed = index < 0 ? nullptr : &m_items[index];
    m_rightPressInItem = inItem;
}

void CChatViewEx::OnRButtonUp(uint32_t, POINT point)
{
    EnsureLayout();
    for (const auto& item : m_items)
        item->ClearPressed();
    Invalidate();
    CViewItemBase* const item = std::exchange(m_rightPressed, nullptr);
    if (!item)
        return m_handlers.Fire(&IChatEventEx::OnViewRButtonUp, point, false);

    const ComPtr<IQVElement> element = m_element;
    const POINT inItem = m_rightPressInItem;
    const std::u16string photo = item->GetPhotoAt(inItem);
    if (!photo.empty())
        m_picturePath = photo;
    item->OnRButtonUp(inItem);
    if (!element->IsDestroyed())
        m_handlers.Fire(&IChatEventEx::OnViewRButtonUp, inItem, !photo.empty());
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
    if (m_bar.IsPressed() || (!m_press.IsDown() && IsOnBar(point)))
    {
        m_cursor = QVCursor::Arrow;
        Hover(nullptr);
        return m_bar.OnMouseMove(point);
    }
    m_bar.OnMouseLeave();
    m_cursor = QVCursor::Text;
    OnHoverTip(nullptr, 0);
    if (!element->IsDestroyed() && m_press.IsDown() && !m_press.IsDouble())
        ScrollAtEdges(point);
    if (element->IsDestroyed() || m_press.IsDouble())
        return;

    EnsureLayout();
    const int32_t index = m_layout.Find(point.y);
    if (index < 0)
        return;
    Hover(&m_items[index]);
    if (m_press.IsDown() && index != m_selection.GetEnd())
    {
        m_selection.ExtendTo(index);
        Invalidate();
    }
    if (m_items[index].OnMouseMove(ToItem(index, point)))
        Invalidate();
}

// Called with the button's true state, because a press or a release may have gone to another window.
void CChatViewEx::MatchButton(bool isDown)
{
    if (!m_press.SetDown(isDown))
        return;
    Util::Log::Write(Information, u"ChatViewExLog", u"%s",
                     isDown ? u"OnMouseMove, LButton is down, but m_bBtnDown is FALSE."
                            : u"OnMouseMove, LButton is NOT down, but m_bBtnDown is TRUE.");
    m_bar.OnLButtonUp({});
    m_selection.Collapse();
    Invalidate();
}

void CChatViewEx::ScrollAtEdges(POINT point)
{
    const int32_t edge = ScaleY(20), step = ScaleY(10);
    // A click near an edge is no wish to scroll.
    if (m_press.IsAt(point))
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
    const int32_t index = m_press.IsDown() || IsOnBar(point) ? -1 : m_layout.Find(point.y);
    if (index < 0)
        return;
    Hover(&m_items[index]);
    const RECT item = m_layout.RectOf(*m_hovered);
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

// --- Selection and clipboard

void CChatViewEx::SelectAll()
{
    m_selection.SelectAll();
    Invalidate();
}

bool CChatViewEx::OnKeyDown(uint32_t key, uint32_t flags)
{
    if (!(flags & QVMessage::Ctrl) || (key != 'A' && key != 'C'))
        return false;
    key == 'A' ? SelectAll() : Copy();
    return true;
}

void CChatViewEx::Copy()
{
    const int32_t end = m_selection.GetEnd();
    if (end < 0)
        return Util::Log::Write(Information, u"ChatViewExLog", u"Select index is invalid: %d - %d.\n", end,
                                end);
    const std::u16string text = m_selection.GetText();
    if (text.empty())
        return Util::Log::Write(Information, u"ChatViewExLog", u"Select content is empty.");
    SetClipboardRich(text, m_selection.GetRichText());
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
