#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ViewItemBase.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/Dpi.h"

using namespace Util::QV::DPI;

namespace
{
constexpr size_t npos = std::u16string_view::npos;

// Changes each unit by itself, so that all positions stay the same.
std::u16string InCapitals(std::u16string_view text)
{
    std::u16string capitals(text);
    for (char16_t& c : capitals)
        if (const std::u16string capital = Util::Text::ToUpper({&c, 1}); capital.size() == 1)
            c = capital[0];
    return capitals;
}

// The length of the address that the text starts with; 0 when there is none.
size_t AddressLength(std::u16string_view text)
{
    const auto startsWith = [=](std::u16string_view prefix)
    { return Util::Text::EqualsNoCase(text.substr(0, prefix.size()), prefix); };
    if (!(startsWith(u"http://") && text.size() > 7) && !startsWith(u"https://") && !startsWith(u"www.") &&
        !startsWith(u"ftp://"))
        return 0;
    return size_t(std::ranges::find_if(text, [](char16_t c) { return c <= u' ' || c > 127; }) - text.begin());
}

struct Ticket
{
    uint32_t room;
    size_t end;
};

// Reads the ticket that follows a marker.
std::optional<Ticket> ReadTicket(std::u16string_view text, size_t from)
{
    constexpr size_t mostDigits = 10;
    constexpr uint32_t firstRoom = 10;
    const size_t start = std::min(text.find_first_not_of(u" \t\r\n", from), text.size());
    const size_t end = std::min(text.find_first_not_of(u"0123456789", start), text.size());
    const auto room = Util::Text::ToNumber<uint32_t>(text.substr(start, end - start));
    if (end - start > mostDigits || !room || *room < firstRoom)
        return std::nullopt;
    return Ticket{*room, end};
}
} // namespace

// --- Text

int32_t CViewItemBase::AddText(std::u16string_view text, bool parseAddresses, bool parseTickets)
{
    const auto addPlain = [&](std::u16string_view plain)
    { parseTickets ? AddWithTickets(plain) : void(AddText(plain)); };
    size_t added = 0;
    for (size_t at = 0; parseAddresses && at < text.size(); ++at)
        if (const std::u16string address(text.substr(at, AddressLength(text.substr(at)))); !address.empty())
        {
            addPlain(text.substr(added, at - added));
            AddLink({.kind = TRICHLINK::Url, .text = address, .data = address}, m_urlColour);
            at = added = at + address.size();
        }
    addPlain(text.substr(added));
    return int32_t(text.size());
}

void CViewItemBase::AddWithTickets(std::u16string_view text)
{
    const std::u16string marker = KZLoadString(u"strFlyTicketFlag");
    const std::u16string capitals = InCapitals(text);
    size_t added = 0;
    for (size_t from = 0, at; !marker.empty() && (at = capitals.find(marker, from)) != npos;)
    {
        from = at + marker.size();
        const std::optional<Ticket> ticket = ReadTicket(text, from);
        if (!ticket)
            continue;
        AddText(text.substr(added, at - added));
        AddLink({TRICHLINK::Ticket, std::u16string(text.substr(at, ticket->end - at)), ticket->room},
                m_ticketColour);
        from = added = ticket->end;
    }
    AddText(text.substr(added));
}

void CViewItemBase::OnPlainClick()
{
    if (m_clickData.value1)
        GetSink()->OnItemClick(TCLICKDATA(m_clickData));
}

// --- Backgrounds

void CViewItemBase::SetBackgroundImage(TexturePtr image, const RECT& clip)
{
    m_image = std::move(image);
    m_imageClip = ScaleRECT(clip);
    MarkChanged();
}

void CViewItemBase::SetBackgroundNineGrid(const CTinyImage& picture, const RECT& edges)
{
    m_nineGrid = picture;
    m_nineGridEdges = edges;
    MarkChanged();
}

void CViewItemBase::SetBackground(uint32_t argb)
{
    m_backgroundArgb = argb;
    MarkChanged();
}

void CViewItemBase::Draw(CCanvas& canvas, const RECT& rect, const RECT& clip) const
{
    constexpr int32_t rightGap = 5;
    if (m_image)
    {
        const CanvasClip inside(canvas.GetSurface(),
                                m_imageClip.IsEmpty() ? rect : OffsetRect(m_imageClip, rect.left, rect.top));
        canvas.DrawBitmap(m_image, rect, true);
    }
    else if (m_nineGrid)
        m_nineGrid->DrawNineGrid(canvas.GetSurface(), rect, m_nineGridEdges);
    else if (m_backgroundArgb)
        BlendRect(canvas.GetSurface(),
                  InsetRect(rect, {-ScaleX(overhang), GetMarginsInPixels().top, ScaleX(rightGap),
                                   -ScaleY(overhang)}),
                  m_backgroundArgb);
    OnPaint(canvas, {rect.left, rect.top}, clip);
}

// --- The element

bool CViewItemBase::AddFrame(QVObjt record)
{
    if (m_frame)
        return KZAssert(u"不支持添加多个Frame。"), false;
    if (!record.element)
        return KZAssert(u"尝试添加一个空的Frame。"), false;
    m_frame = std::move(record);
    MarkChanged();
    return true;
}

SIZE CViewItemBase::MeasureFrame() const
{
    const SIZE units = m_frame ? m_frame->element->GetSize() : SIZE();
    return {ScaleX(units.cx), ScaleY(units.cy)};
}

RECT CViewItemBase::GetFrameRect() const
{
    return RectAt({0, m_frame && m_frame->value1 & QVObjt::AboveText ? 0 : GetHeight() - m_frameSize.cy},
                  m_frameSize);
}

void CViewItemBase::RefreshFrameSize()
{
    if (MeasureFrame() != m_frameSize)
        MarkChanged();
}

void CViewItemBase::DetachFrame()
{
    const std::optional<QVObjt> gone = std::exchange(m_frame, std::nullopt);
    if (!gone)
        return;
    MarkChanged();
    if (GetSink())
        GetSink()->OnFrameRemove(gone->element, gone->id, gone->value2);
}

void CViewItemBase::Compose(int32_t width)
{
    if (m_frame && m_frame->value1 & QVObjt::TakesWidth && m_frame->element->GetSize().cx != UnscaleX(width))
        m_frame->element->SetWidth(UnscaleX(width));
    m_frameSize = MeasureFrame();
    const bool isAbove = m_frame && m_frame->value1 & QVObjt::AboveText;
    Reserve(isAbove ? m_frameSize.cy : 0, isAbove ? 0 : m_frameSize.cy);
    CRichText::Compose(width);
}

// --- The next use

void CViewItemBase::ClearDecor()
{
    SetBackgroundImage(nullptr);
    m_nineGrid.reset();
    DetachFrame();
}

void CViewItemBase::Reset()
{
    m_type = -1;
    m_tag = 0;
    m_top = 0;
    m_clickData = {};
    m_ticketColour = m_urlColour = defaultColour;
    SetBackground(0);
    SetLineSpacing(0);
    SetLineParams(0, 0);
    ClearDecor();
    Clear();
}
