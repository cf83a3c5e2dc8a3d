#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/RichText.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/Dpi.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/FaceMgrEx.h"

using namespace Util::QV::DPI;

namespace
{
constexpr char16_t wideBlank = 0x3000;

// Replaces characters by which a sender could break or reverse a line, or strike it through.
char16_t Tamed(char16_t c)
{
    constexpr char16_t strokeOverlay = 0x0336;
    constexpr char16_t lineSeparator = 0x2028, paragraphSeparator = 0x2029;
    const bool isControl = (c < u' ' && c != u'\r') || c == 0x7F || (c >= 0x202B && c <= 0x202D) ||
                           c == 0x206E || c == lineSeparator || c == paragraphSeparator;
    return isControl ? u' ' : c == strokeOverlay ? wideBlank : c;
}
} // namespace

// --- Set-up

void CRichText::SetMargins(const RECT& margins)
{
    m_margins = ScaleRECT(margins);
    MarkChanged();
}

void CRichText::SetLineParams(int32_t firstIndent, int32_t otherIndent)
{
    m_firstIndent = ScaleX(firstIndent);
    m_otherIndent = ScaleX(otherIndent);
    MarkChanged();
}

void CRichText::SetLineSpacing(int32_t spacing)
{
    m_lineSpacing = ScaleY(spacing);
    MarkChanged();
}

void CRichText::SetAlign(Align align)
{
    m_align = align;
    MarkChanged();
}

void CRichText::SetVAlign(VAlign align)
{
    m_vAlign = align;
    MarkChanged();
}

void CRichText::Reserve(int32_t above, int32_t below)
{
    m_isChanged |= above != m_reservedAbove || below != m_reservedBelow;
    m_reservedAbove = above;
    m_reservedBelow = below;
}

void CRichText::SetSelColors(const TSELCOLORS& colours)
{
    for (const auto colour : {&TSELCOLORS::active, &TSELCOLORS::inactive, &TSELCOLORS::text})
        if (colours.*colour != noColour)
            m_selColours.*colour = colours.*colour;
}

void CRichText::SetFont(std::u16string_view name, int32_t size, uint32_t style)
{
    Util::Log::Write(Util::Log::Detail, u"chatviewFont", u"richText设置字体 Font:%s, size:%lu", name, size);
    m_font = {std::u16string(name), size, style};
}

void CRichText::SetTextColor(COLORREF colour, COLORREF background)
{
    m_colour = colour;
    m_background = background;
}

void CRichText::MarkChanged()
{
    if (!std::exchange(m_isChanged, true) && m_sink)
        m_sink->OnTextChanged(*this);
}

// --- Making runs

bool CRichText::HasObjects() const
{
    if (!m_objects)
        KZAssert(u"0");
    return m_objects;
}

CRichText::Looks CRichText::PlainLooks()
{
    return {.font = &m_objects->fonts.Find(m_font),
            .colour = m_colour,
            .background = m_background,
            .isSpeech = m_isSpeech};
}

CRichText::Looks CRichText::LinkLooks(uint32_t linkId, COLORREF colour, COLORREF background)
{
    return {.font = &m_objects->fonts.Find(m_font),
            .colour = colour == noColour ? defaultLinkColour : colour,
            .background = background,
            .linkId = linkId,
            .isLink = true,
            .isUnderlined = m_underlinesLinks,
            .isSpeech = m_isSpeech};
}

CRichText::Runs CRichText::MakeRuns(std::u16string_view text, const Looks& looks)
{
    std::u16string tamed(text);
    std::ranges::transform(tamed, tamed.begin(), Tamed);
    Runs runs;
    runs.reserve(tamed.size());
    for (TextRuler::Cluster& cluster : looks.font->Measure(tamed))
    {
        if (cluster.text == u"\r")
            cluster = {};
        else if (cluster.width < 1)
        {
            Util::Log::Write(Util::Log::Detail, u"RichText", u"宽度为0的特殊字符：%.2x",
                             uint32_t(cluster.text[0]));
            cluster = looks.font->Measure({&wideBlank, 1}).front();
        }
        runs.push_back({RunKind::Character, looks, cluster.width, looks.font->GetHeight(),
                        std::move(cluster.text), cluster.isJoined});
    }
    return runs;
}

std::optional<CRichText::TRICHOBJTEX> CRichText::MakePicture(const TRICHIMAGE& image)
{
    TRICHIMGPOS* const placement = m_objects->pictures.NewPlacement(image.path, image.caption, this);
    if (!placement)
        return std::nullopt;
    placement->faceNumber = image.faceNumber;
    TRICHOBJTEX run{.kind = image.kind, .looks = PlainLooks(), .placement = placement};
    run.looks.isLink = image.isLink;
    run.looks.linkId =
        image.isLink ? NewLink({.param1 = image.param1, .param2 = image.param2}) : image.param1;
    const std::optional<SIZE> size = image.kind == RunKind::Face ? TFACE::size : image.size;
    placement->hasOwnSize = size.has_value();
    const SIZE pixels = size ? SIZE{ScaleX(size->cx), ScaleY(size->cy)} : placement->picture->GetSize();
    run.width = pixels.cx;
    run.height = pixels.cy;
    return run;
}

uint32_t CRichText::NewLink(TRICHLINK link)
{
    return m_linkIds.emplace_back(m_objects->links.Add(std::move(link)));
}

// --- Adding

void CRichText::Append(Runs runs)
{
    m_runs.insert(m_runs.end(), std::move_iterator(runs.begin()), std::move_iterator(runs.end()));
    m_selection = {};
    MarkChanged();
}

int32_t CRichText::AddText(std::u16string_view text)
{
    if (text.empty() || !HasObjects())
        return 0;
    Append(MakeRuns(text, PlainLooks()));
    return int32_t(text.size());
}

uint32_t CRichText::AddLink(TRICHLINK link, COLORREF colour)
{
    if (link.text.empty() || !HasObjects())
        return 0;
    const uint32_t id = NewLink(link);
    Append(MakeRuns(link.text, LinkLooks(id, colour, m_background)));
    return id;
}

uint32_t CRichText::AddAtText(uint32_t mentionId, std::u16string_view name, COLORREF colour)
{
    if (!HasObjects())
        return 0;
    Looks looks = PlainLooks();
    looks.colour = colour;
    looks.linkId = mentionId;
    Append(MakeRuns(std::u16string(u"@").append(name), looks));
    return mentionId;
}

uint32_t CRichText::AddImage(const TRICHIMAGE& image, uint32_t* linkId)
{
    const auto run = HasObjects() ? MakePicture(image) : std::nullopt;
    if (!run)
        return 0;
    if (linkId && image.isLink)
        *linkId = run->looks.linkId;
    Append({*run});
    return run->placement->id;
}

// --- Changing

void CRichText::Replace(int32_t first, int32_t last, Runs runs, const std::vector<uint32_t>& goneLinks)
{
    HideTip();
    for (const TRICHOBJTEX& run : std::span(m_runs).subspan(first, last - first))
        if (run.placement)
            m_objects->pictures.ReleasePlacement(run.placement->id, run.kind == RunKind::Photo);
    const auto gap = m_runs.erase(m_runs.begin() + first, m_runs.begin() + last);
    m_runs.insert(gap, std::move_iterator(runs.begin()), std::move_iterator(runs.end()));
    // Items are reused, and would otherwise keep the memory of the longest text that they ever had.
    m_runs.shrink_to_fit();
    m_lines.clear();
    m_selection = {};
    m_pressedPicture = -1;
    m_hoveredLink = 0;
    m_pressPoint.reset();
    MarkChanged();

    // Last, because the handlers of a removed link may do anything to this text.
    std::erase_if(m_linkIds, [&](uint32_t id) { return std::ranges::count(goneLinks, id); });
    for (TRICHOBJECTS* const objects = m_objects; const uint32_t id : goneLinks)
        objects->links.Remove(id);
}

uint32_t CRichText::ReplaceImage(uint32_t placementId, const TRICHIMAGE& image, uint32_t* linkId)
{
    const auto old = std::ranges::find_if(m_runs, [=](const TRICHOBJTEX& run)
                                          { return run.placement && run.placement->id == placementId; });
    if (old == m_runs.end())
    {
        Util::Log::Write(Util::Log::Information, u"RichText", u"ReplaceImage, image: %d not find.",
                         placementId);
        return 0;
    }
    auto run = MakePicture(image);
    if (!run)
        return 0;
    if (m_objects->pictures.fixedSize)
    {
        run->width = old->width;
        run->height = old->height;
    }
    if (linkId && image.isLink)
        *linkId = run->looks.linkId;
    const uint32_t id = run->placement->id;
    const auto index = int32_t(old - m_runs.begin());
    Replace(index, index + 1, {*run}, std::vector<uint32_t>(old->looks.isLink, old->looks.linkId));
    return id;
}

uint32_t CRichText::UpdateLink(uint32_t linkId, std::u16string_view text, COLORREF colour,
                               COLORREF background)
{
    const auto carriesIt = [=](const TRICHOBJTEX& run)
    { return run.looks.isLink && run.looks.linkId == linkId; };
    const auto first = std::ranges::find_if(m_runs, carriesIt);
    const TRICHLINK* const old = first == m_runs.end() ? nullptr : m_objects->links.Find(linkId);
    if (!old)
        return 0;
    Util::Log::Write(Util::Log::Detail, u"chatviewFont", u"更新链接，设置字体 Font:%s, size:%lu", m_font.name,
                     m_font.size);
    const auto last = std::find_if_not(first, m_runs.end(), carriesIt);
    const uint32_t id =
        text.empty() ? 0 : NewLink({old->kind, std::u16string(text), old->param1, old->param2, old->data});
    Replace(int32_t(first - m_runs.begin()), int32_t(last - m_runs.begin()),
            MakeRuns(text, LinkLooks(id, colour, background)), {linkId});
    return id;
}

void CRichText::ClearLinkFlag(uint32_t linkId)
{
    for (TRICHOBJTEX& run : m_runs)
        if (run.looks.isLink && run.looks.linkId == linkId)
        {
            run.looks.isLink = run.looks.isUnderlined = false;
            run.looks.linkId = 0;
        }
    MarkChanged();
}

void CRichText::Clear()
{
    m_isSuspended = m_isSpeech = false;
    m_lastClick.reset();
    Replace(0, Count(), {}, std::exchange(m_linkIds, {}));
}

bool CRichText::HasImages() const { return std::ranges::any_of(m_runs, &TRICHOBJTEX::placement); }

bool CRichText::HasAnimation() const
{
    return std::ranges::any_of(m_runs, [](const TRICHOBJTEX& run)
                               { return run.placement && run.placement->picture->IsAnimated(); });
}
