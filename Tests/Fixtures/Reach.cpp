#include "Tests/Fixtures/Reach.h"

#include "Platform/Core/Text.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Window.h"

namespace
{
template <class Fits>
std::vector<ComPtr<IQVWin>> WindowsThat(Fits fits)
{
    std::vector<ComPtr<IQVWin>> found;
    for (const QVWindow* window : QVWindow::All())
        if (!window->element.IsDestroyed() && fits(*window))
            found.push_back(&window->element);
    return found;
}

void Collect(QVNode& node, std::vector<ComPtr<IQVElement>>& found)
{
    if (!node.element.IsEnabled())
        return;
    node.ForEachShownChild([&](QVNode& child) { Collect(child, found); });
    if (node.TakesPointer() || node.focus != QVNode::Focus::Never)
        found.push_back(&node.element);
}
} // namespace

namespace Reach
{
std::vector<ComPtr<IQVWin>> Windows()
{
    return WindowsThat(
        [](const QVWindow& window)
        {
            return window.IsShown() && &window.OnScreen() == &window && window.kind != QVWindow::Kind::Tip &&
                   !window.IsBlocked();
        });
}

std::vector<ComPtr<IQVWin>> Modals() { return WindowsThat(std::mem_fn(&QVWindow::IsModal)); }

std::vector<ComPtr<IQVElement>> Elements(IQVElement& around)
{
    std::vector<ComPtr<IQVElement>> found;
    Collect(QVNode::Of(around), found);
    return found;
}

std::optional<POINT> PointOf(IQVElement& element)
{
    const QVNode& node = QVNode::Of(element);
    const QVWindow* const window = node.Window();
    if (!window)
        return std::nullopt;
    const RECT place = element.GetRectInWindow();
    constexpr std::pair<int32_t, int32_t> sixths[] = {{3, 3}, {1, 1}, {5, 1}, {1, 5}, {5, 5}};
    for (const auto& [across, down] : sixths)
    {
        const POINT units{place.left + place.Width() * across / 6, place.top + place.Height() * down / 6};
        const POINT pixels{Util::QV::DPI::ScaleX(units.x), Util::QV::DPI::ScaleY(units.y)};
        if (!window->Root().Box().Contains(units))
            continue;
        const auto hit =
            window->Root().HitTest(QPointF(units.x, units.y), window->ToScreen(QPointF(pixels.x, pixels.y)));
        if (hit && QVNode::Of(*hit).IsWithin(node))
            return pixels;
    }
    return std::nullopt;
}

std::string PathOf(IQVElement& element)
{
    const auto parent = element.GetParent();
    const std::string way = parent ? PathOf(*parent) : "";
    const std::string name = Util::Convert::Utf8FromWS(element.GetName());
    return way.empty() || name.empty() ? way + name : way + '/' + name;
}
} // namespace Reach
