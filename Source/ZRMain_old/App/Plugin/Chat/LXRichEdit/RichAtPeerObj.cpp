#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichAtPeerObj.h"

#include "Platform/Graphics/TextLine.h"
#include "Platform/Gui/Dpi.h"
#include "ZRMain_old/App/ZRGlobals.h"

using namespace Util::QV::DPI;

namespace
{
// Chinese characters are not legible below 11 points.
constexpr int32_t defaultPoints = 11;
constexpr int32_t leastHeight = 20;
} // namespace

CRichAtPeerObj::CRichAtPeerObj() : m_font(TRICHFONT{.size = defaultPoints}.ToSpec()) {}

void CRichAtPeerObj::SetFont(std::u16string_view face, int32_t height)
{
    m_font = {std::u16string(face), ScaleY(height)};
    Measure();
}

void CRichAtPeerObj::SetTextColor(COLORREF colour)
{
    m_colour = colour;
    Redraw();
}

void CRichAtPeerObj::SetUid(uint64_t uid)
{
    m_uid = uid;
    Redraw();
}

void CRichAtPeerObj::SetName(std::u16string_view name)
{
    m_name = name;
    Measure();
}

void CRichAtPeerObj::Measure()
{
    if (m_name.empty())
        return;
    const SIZE text = MeasureText(GetText(), m_font);
    SetExtent({text.cx + 2 * ZRGlobals::RichEditDistance(), std::max(text.cy, ScaleY(leastHeight))});
}

void CRichAtPeerObj::DrawObject(const CanvasPtr& canvas, const RECT& rect)
{
    if (!m_uid || m_name.empty())
        return;
    const SIZE text = MeasureText(GetText(), m_font);
    DrawText(canvas, {(rect.left + rect.right - text.cx) / 2, (rect.top + rect.bottom - text.cy) / 2},
             GetText(), m_font, ToArgb(m_colour));
}
