#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerSubView.h"

#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <algorithm>

namespace
{
// The room's elements have found their places by then.
constexpr uint64_t layoutDelay = 9;

// Offsets may be any number. What lies further out than this is out of sight all the same.
int32_t Near(int64_t place)
{
    constexpr int64_t farthest = 2 * ZRSignedInPage::largestSide;
    return int32_t(std::clamp(place, -farthest, farthest));
}

// Where a layer of that length starts, on one axis. One that is larger than its anchor stays centred.
int32_t Align(int32_t align, int64_t start, int64_t end, int32_t length, int32_t offset)
{
    switch (align)
    {
    case ZRLayoutInfo::Right:
    case ZRLayoutInfo::Bottom: return Near(end - offset - length);
    case ZRLayoutInfo::Middle: return Near(start + offset + (end - start - length) / 2);
    default: return Near(start + offset);
    }
}
} // namespace

bool ZRActivityLayerSubView::Init(IZRPlugin* plugin, IQVFrame* parent)
{
    if (FAILED(
            LoadLayout(u"platformxtml_old:ActivityLayer\\ActivityLayer.xml|ActivityLayerSubView", parent)) ||
        !GetContentFrame())
        return Destroy(), false;
    m_plugin = plugin;
    OnMessageOf(parent, QVMsg::Sized, [this](QVMessage&) { m_layoutDue.SetTimeout(layoutDelay); });
    return true;
}

void ZRActivityLayerSubView::SetLayout(const ZRLayoutInfo& layout, int32_t zOrder)
{
    m_layout = layout;
    const bool isAbsolute = layout.layoutType == 0;
    if (isAbsolute)
    {
        m_layout.horzAlign = m_layout.vertAlign = ZRLayoutInfo::Middle;
        m_layout.nativeWidgetName.clear();
    }
    SetZOrder(int32_t(std::min<int64_t>(int64_t(10) - zOrder, INT32_MAX)));
}

void ZRActivityLayerSubView::Show()
{
    DoLayout();
    SetHidden(false);
}

void ZRActivityLayerSubView::DoLayout()
{
    const auto room = ZRAppUtil::GetMainWnd(m_plugin.Lock());
    if (!room)
        return;
    const RECT whole = room->GetRectInWindow();
    if (!m_layout.width || !m_layout.height)
        return SetRect({0, 0, whole.Width(), whole.Height()});

    const auto named =
        m_layout.nativeWidgetName.empty() ? nullptr : room->FindByName(m_layout.nativeWidgetName);
    const RECT anchor = named ? named->GetRectInWindow() : whole;
    const int32_t x =
        Align(m_layout.horzAlign, anchor.left, anchor.right, m_layout.width, m_layout.offsetX) - whole.left;
    const int32_t y =
        Align(m_layout.vertAlign, anchor.top, anchor.bottom, m_layout.height, m_layout.offsetY) - whole.top;
    SetRect({x, y, x + m_layout.width, y + m_layout.height});
}
