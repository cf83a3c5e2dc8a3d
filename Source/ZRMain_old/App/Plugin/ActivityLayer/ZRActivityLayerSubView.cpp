#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerSubView.h"

#include "ZRMain_old/App/ZRAppUtil.h"

#include <algorithm>

namespace
{
// The room's elements have found their places by then.
constexpr uint64_t layoutDelay = 9;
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
        m_layout.nativeWidgetName.clear();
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
    const POINT place = m_layout.PlaceAt(anchor, {m_layout.width, m_layout.height});
    const int32_t x = place.x - whole.left;
    const int32_t y = place.y - whole.top;
    SetRect({x, y, x + m_layout.width, y + m_layout.height});
}
