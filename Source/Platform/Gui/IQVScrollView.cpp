#include "Platform/Gui/IQVScrollView.h"

#include "Platform/Gui/Private/Node.h"

#include <algorithm>

namespace
{
constexpr int32_t notch = 60; // how far one notch of the wheel scrolls, in units
} // namespace

IQVScrollView::IQVScrollView()
{
    QVNode& node = QVNode::Of(*this);
    node.clips = true;
    node.solid = true;
    node.stacks = true;
}

HRESULT IQVScrollView::Create(IQVElement* parent, IKZData* data)
{
    const HRESULT result = IQVControl::Create(parent, data);
    m_bar->Create(this);
    return result;
}

void IQVScrollView::Reveal(IQVElement* element)
{
    const RECT view = GetRectInWindow();
    const RECT wanted = element->GetRectInWindow();
    if (wanted.top < view.top)
        SetScrollPos(GetScrollPos() + wanted.top - view.top);
    else if (wanted.bottom > view.bottom)
        SetScrollPos(GetScrollPos() + std::min(wanted.bottom - view.bottom, wanted.top - view.top));
}

void IQVScrollView::ArrangeChildren()
{
    // Placing the content may call this function again.
    if (std::exchange(m_isArranging, true))
        return;
    const SIZE size = GetSize();
    m_bar->SetRange(MeasureContent(), size.cy);
    PlaceContent(-GetScrollPos());
    QVNode& bar = QVNode::Of(*m_bar);
    bar.Place(bar.WantedPlace(size));
    m_isArranging = false;
    OnContentPlaced();
}

int32_t IQVScrollView::MeasureContent()
{
    int32_t height = 0;
    QVNode::Of(*this).ForEachShownChild(
        [&](QVNode& child)
        {
            if (&child.element != m_bar)
                height = std::max(height, child.WantedPlace(GetSize()).bottom + child.margins.bottom);
        });
    return height;
}

void IQVScrollView::PlaceContent(int32_t top)
{
    for (const auto& child : GetChildren())
    {
        QVNode& node = QVNode::Of(*child);
        const RECT place = node.WantedPlace(GetSize());
        if (child != m_bar)
            node.Place({place.left, place.top + top, place.right, place.bottom + top});
    }
}

bool IQVScrollView::Act(QVMessage& message)
{
    if (message.number != QVMsg::Wheel)
        return IQVControl::Act(message);
    // A view at its end leaves the wheel to the view around it.
    const int32_t before = GetScrollPos();
    SetScrollPos(before - message.delta * notch / 120);
    return GetScrollPos() != before;
}
