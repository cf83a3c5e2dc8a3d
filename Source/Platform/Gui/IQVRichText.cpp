#include "Platform/Gui/IQVRichText.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/Private/ShownText.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Painter.h"

#include <cmath>

using namespace Util::QV::DPI;

namespace
{
// What "Type" tells of an item.
constexpr uint32_t textType = 1;
constexpr uint32_t linkType = 2;

constexpr size_t none = SIZE_MAX;
} // namespace

struct QVRichTextState
{
    std::vector<ComPtr<IKZData>> items;
    std::vector<int> ends; // where each item ends in the layout's text
    bool runsLeft = false;
    size_t hovered = none;
    QTextLayout layout;
    std::vector<std::pair<size_t, ShownInk>> ink; // by item

    bool IsLink(size_t item) const
    {
        return item < items.size() && items[item]->GetNumber<uint32_t>("Type") == linkType;
    }

    // Breaks the text into lines, in pixels; a width of 0 is no limit.
    QSizeF Compose(const QVLook& look, double width);
    uint32_t ColourOf(size_t item, const QVLook& look, uint8_t state) const;
    size_t ItemAt(QPointF point) const;
};

QSizeF QVRichTextState::Compose(const QVLook& look, double width)
{
    ShownText shown(look.Font());
    size_t room = ShownText::longest;
    ends.clear();
    for (const ComPtr<IKZData>& item : items)
    {
        const QVFont* const own = QVFont::Named(item->GetText("font"));
        QFont font = own ? own->OnScreen() : look.Font();
        font.setUnderline(item->GetNumber<int32_t>("underLiner"));
        const std::u16string whole = Util::Text::ReplaceAll(item->GetText("content"), u"\n", u"\u2028");
        const std::u16string_view content = Util::Text::CutAtCluster(whole, room);
        room -= content.size();
        shown.OpenIsolate();
        shown.Add(content, font);
        shown.CloseIsolate();
        ends.push_back(shown.Length());
    }

    ink.clear();
    shown.GiveTo(layout);
    QTextOption option;
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    option.setTextDirection(runsLeft ? Qt::RightToLeft : Qt::LeftToRight);
    layout.setTextOption(option);
    QSizeF used(0, 0);
    layout.beginLayout();
    for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine())
    {
        line.setLineWidth(width != 0 ? width + 1 : ShownText::unlimited);
        line.setPosition({0, used.height()});
        const int end = line.textStart() + line.textLength();
        for (int start = line.textStart(); start < end;)
        {
            const auto item = size_t(std::ranges::upper_bound(ends, start) - ends.begin());
            const int next = std::min(end, ends[item]);
            ink.emplace_back(item, shown.InkOf(line, start, next - start));
            start = next;
        }
        used = {std::max(used.width(), line.naturalTextWidth()), used.height() + std::ceil(line.height())};
    }
    layout.endLayout();
    return used;
}

uint32_t QVRichTextState::ColourOf(size_t item, const QVLook& look, uint8_t state) const
{
    const char* const colour = item != hovered || !IsLink(item) ? "normalColor"
                               : state & QVLooks::Pressed       ? "pushedColor"
                                                                : "highlightColor";
    return items[item]->GetNumber(colour, look.color);
}

size_t QVRichTextState::ItemAt(QPointF point) const
{
    for (int i = 0; i < layout.lineCount(); ++i)
    {
        const QTextLine line = layout.lineAt(i);
        if (!line.naturalTextRect().contains(point))
            continue;
        const int at = line.xToCursor(point.x(), QTextLine::CursorOnCharacter);
        return size_t(std::ranges::upper_bound(ends, at) - ends.begin());
    }
    return none;
}

IQVRichText::IQVRichText() : m_text(std::make_unique<QVRichTextState>())
{
    QVNode::Of(*this).SetKind(u"Label");
    QVNode::Of(*this).solid = true;
}
IQVRichText::~IQVRichText() = default;

HRESULT IQVRichText::AppendItem(std::u16string_view kind, IKZData* item)
{
    if (!item || (kind != u"text" && kind != u"link"))
        return E_INVALIDARG;
    item->Set("Type", kind == u"link" ? linkType : textType);
    m_text->items.push_back(item);
    QVNode::Of(*this).ContentChanged();
    Redraw();
    return S_OK;
}

ComPtr<IKZData> IQVRichText::GetItem(size_t index) const
{
    return index < m_text->items.size() ? m_text->items[index] : nullptr;
}

void IQVRichText::AppendText(std::u16string_view text, uint32_t argb)
{
    const auto item = Make<IKZData>();
    item->Set("content", text);
    item->Set("normalColor", argb);
    AppendItem(u"text", item);
}

void IQVRichText::Clear()
{
    m_text->items.clear();
    m_text->hovered = none;
    QVNode::Of(*this).ContentChanged();
    Redraw();
}

void IQVRichText::SetRunsLeft(bool runsLeft)
{
    m_text->runsLeft = runsLeft;
    Redraw();
}

SIZE IQVRichText::GetContentSize() { return CalcSize(QVNode::Of(*this).wish.cx, Auto); }

SIZE IQVRichText::CalcSize(int32_t width, int32_t)
{
    const QVLook& look = QVNode::Of(*this).looks->In(0);
    const QSizeF used = m_text->Compose(look, width == Auto ? 0 : ScaleX(width));
    const SIZE dpi = ScreenDpi();
    return {int32_t(std::ceil(used.width() * 96 / dpi.cx)), int32_t(std::ceil(used.height() * 96 / dpi.cy))};
}

void IQVRichText::Draw(QVPainter& painter)
{
    const QVNode& node = QVNode::Of(*this);
    const QVLook& look = node.looks->In(node.state);
    const QPointF corner = painter.Box().topLeft();
    const QSizeF used = m_text->Compose(look, painter.Box().width());
    // However many accents are piled on a letter, they do not reach the elements above and below.
    const double beside = used.height(), below = look.Font().pixelSize() / 8.0;
    painter.Qt().save();
    painter.Qt().setClipRect(QRectF(corner, used).adjusted(-beside, 0, beside, below), Qt::IntersectClip);
    for (const auto& [item, ink] : m_text->ink)
    {
        painter.Qt().setPen(QColor::fromRgba(m_text->ColourOf(item, look, node.state)));
        ink.Draw(painter.Qt(), corner);
    }
    painter.Qt().restore();
}

bool IQVRichText::Act(QVMessage& message)
{
    const RECT place = GetScreenRect();
    const size_t item =
        message.number == QVMsg::MouseLeave
            ? none
            : m_text->ItemAt(QPointF(message.point.x - place.left, message.point.y - place.top));
    switch (message.number)
    {
    case QVMsg::MouseMove:
    case QVMsg::MouseLeave:
        if (std::exchange(m_text->hovered, item) != item)
            Redraw();
        return false;
    case QVMsg::Cursor:
        if (m_text->IsLink(item))
            message.cursor = QVCursor::Hand;
        return m_text->IsLink(item);
    case QVMsg::LeftClick:
        if (m_text->IsLink(item))
        {
            const auto data = Make<IKZData>();
            data->Set("nIndex", item);
            Fire(QVEvent::ItemClick, data);
        }
        return IQVControl::Act(message) || m_text->IsLink(item);
    default: return IQVControl::Act(message);
    }
}
