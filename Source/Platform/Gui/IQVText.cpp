#include "Platform/Gui/IQVText.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Painter.h"
#include "Platform/Gui/Private/TextState.h"
#include "Platform/Gui/Private/Values.h"

namespace
{
// The gap between picture and text.
constexpr int32_t gap = 6;
// How far letters may stand out of the element: accents beside it, and what some scripts have below it.
constexpr int32_t overhang = 10;
} // namespace

IQVText::IQVText() : m_text(std::make_unique<QVTextState>())
{
    QVNode::Of(*this).solid = true;
    QVNode::Of(*this).SetKind(u"Label");
}
IQVText::~IQVText() = default;

void IQVText::SetText(std::u16string_view text)
{
    if (text == m_text->block.GetText())
        return;
    m_text->block.SetText(text);
    QVNode& node = QVNode::Of(*this);
    node.Redraw(RECT{-overhang, -overhang, node.place.Width() + overhang, node.place.Height() + overhang});
    node.ContentChanged();
}
std::u16string IQVText::GetText() const { return m_text->block.GetText(); }
void IQVText::SetTextColor(uint32_t argb)
{
    QVNode::Of(*this).AlterLooks([=](QVLook& look) { look.color = argb; });
}
void IQVText::SetFont(std::u16string_view font) { SetAttribute("font", font); }
void IQVText::SetTextAlign(std::u16string_view align) { SetAttribute("align", align); }
void IQVText::SetTextWidth(int32_t width)
{
    m_text->widest = width;
    QVNode::Of(*this).ContentChanged();
}

bool IQVText::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name == "text")
        return SetText(value), true;
    if (name == "key")
    {
        const std::u16string text = KZLoadString(value);
        SetText(text);
        return !text.empty();
    }
    if (name == "textwidth")
        return QVValues::Take(QVValues::Number(value), [this](int32_t width) { SetTextWidth(width); });
    if (name == "wrap")
        return QVValues::Take(QVValues::Flag(value), [this](bool wrap) { m_text->block.SetWrap(wrap); });
    return IQVControl::SetAttribute(name, value);
}

SIZE IQVText::CalcSize(int32_t width, int32_t)
{
    using namespace Util::QV::DPI;
    const QVLook& look = QVNode::Of(*this).looks->In(0);
    const TexturePtr& icon = m_text->picture ? m_text->picture : look.icon;
    const SIZE picture = GetTextureSize(icon);
    const bool hasText = !m_text->block.GetText().empty() || !icon;
    const int32_t beside =
        look.padding.left + look.padding.right + picture.cx + (picture.cx && hasText ? gap : 0);
    const int32_t widest = width != Auto ? std::max(1, width - beside) : m_text->widest;
    const SIZE pixels = hasText ? m_text->block.Measure(look.Font(), ScaleX(widest)) : SIZE();
    const SIZE dpi = ScreenDpi();
    const int32_t units = (pixels.cx * 96 + dpi.cx - 1) / dpi.cx;
    return {(m_text->widest ? std::min(units, m_text->widest) : units) + beside,
            std::max(picture.cy, (pixels.cy * 96 + dpi.cy - 1) / dpi.cy) + look.padding.top +
                look.padding.bottom};
}

void IQVText::Draw(QVPainter& painter)
{
    using namespace Util::QV::DPI;
    const QVNode& node = QVNode::Of(*this);
    const QVLook& look = node.looks->In(node.state);
    uint8_t align = look.align;
    RECT padding = look.padding;
    if (!(align & (QVNode::Left | QVNode::Right)))
    {
        // A centred text may use the padding, by the same amount on both sides.
        const int32_t spare = std::min(padding.left, padding.right);
        padding.left -= spare;
        padding.right -= spare;
    }
    QRect room = painter.Inside(padding).translated(ScaleX(m_text->offset.x), ScaleY(m_text->offset.y));
    if (const TexturePtr& icon = m_text->picture ? m_text->picture : look.icon)
    {
        // Picture and text stand side by side, and are aligned together.
        const SIZE units = GetTextureSize(icon);
        const QSize size = QSize(ScaleX(units.cx), ScaleY(units.cy));
        const QSize fitting = size.width() > room.width() || size.height() > room.height()
                                  ? size.scaled(room.size(), Qt::KeepAspectRatio)
                                  : size;
        const int text =
            m_text->block.GetText().empty() ? 0 : ScaleX(gap) + m_text->block.Measure(look.Font(), 0).cx;
        const int free = std::max(0, room.width() - fitting.width() - text);
        const int left = room.left() + (align & QVNode::Left ? 0 : align & QVNode::Right ? free : free / 2);
        const int top = room.top() + (room.height() - fitting.height()) / 2;
        painter.DrawPicture({QPoint(left, top), fitting}, *icon);
        room.setLeft(left + fitting.width() + ScaleX(gap));
        align |= QVNode::Left;
    }
    painter.Qt().setPen(QColor::fromRgba(look.color));
    m_text->block.Draw(painter.Qt(), look.Font(), room, align);
}
