#include "Platform/Gui/Private/Node.h"

#include "Platform/Core/Rects.h"
#include "Platform/Gui/Private/Window.h"

#include <algorithm>

void QVNode::Attach(QVNode& newParent)
{
    parent = &newParent;
    newParent.children.Add(&element);
    if (z || newParent.HasDepths())
        newParent.SortByDepth();
    Relayout();
}

void QVNode::Detach()
{
    const ComPtr<IQVElement> held = &element;
    RedrawAll();
    if (QVWindow* const hosting = Window())
        hosting->Forget(*this);
    QVNode* const formerParent = std::exchange(parent, nullptr);
    if (!formerParent || formerParent->destroyed)
        return;
    formerParent->children.Remove([&](auto& child) { return child.Get() == &element; });
    if (formerParent->HasDepths())
        formerParent->SortByDepth();
    formerParent->ChildChanged(*this);
}

void QVNode::Destroy()
{
    if (std::exchange(destroyed, true))
        return;
    const ComPtr<IQVElement> held = &element;
    Call(QVHandler::Destroyed, 0, {&element});
    element.OnDestroy();
    for (const auto& child : children.All())
    {
        Of(*child).Destroy();
        // Destroy does nothing for a child that is just being destroyed, so it is detached here.
        Of(*child).Detach();
    }
    // Handlers may have added new children meanwhile, which become free elements.
    for (const auto& child : children.All())
        Of(*child).parent = nullptr;
    children.Clear();
    if (window && parent)
        window->Forget(*this);
    Detach();
    // A handler may hold its own element, which would then never be freed.
    handlers.Clear();
}

const QVNode& QVNode::Root() const
{
    const QVNode* node = this;
    while (node->parent)
        node = node->parent;
    return *node;
}

bool QVNode::IsWithin(const QVNode& ancestor) const
{
    const QVNode* node = this;
    while (node && node != &ancestor)
        node = node->parent;
    return node;
}

void QVNode::Relayout()
{
    if (m_held || destroyed)
        return;
    if (parent)
        return parent->ChildChanged(*this);
    const SIZE size = WantedSize({});
    Place({place.left, place.top, place.left + size.cx, place.top + size.cy});
}

void QVNode::Rearrange()
{
    m_isArranged = false;
    if (!m_held && !destroyed && m_isPlaced)
        Place(place);
}

// The element may take its size from its children, and they take their places from it.
void QVNode::ChildChanged(QVNode& child)
{
    const ComPtr<IQVElement> held = &element;
    const ComPtr<IQVElement> heldChild = &child.element;
    if (collapses)
        element.SetHidden(std::ranges::all_of(children.All(), [](auto& each) { return Of(*each).hidden; }));
    if (stacks || m_held)
        m_isArranged = false;
    if (m_held || destroyed)
        return;
    ContentChanged();
    if (!m_isArranged)
        Place(place);
    else if (child.parent == this && !stacks)
        child.Place(child.WantedPlace(Size()));
}

void QVNode::ContentChanged()
{
    if (FitsContent())
        Relayout();
}

SIZE QVNode::WantedSize(SIZE room)
{
    SIZE size = wish;
    if (parent && IsStretchedAcross() && room.cx != IQVElement::Auto)
        size.cx = std::max(0, room.cx - margins.left - margins.right);
    if (parent && IsStretchedDown() && room.cy != IQVElement::Auto)
        size.cy = std::max(0, room.cy - margins.top - margins.bottom);
    if (size.cx == IQVElement::Auto || size.cy == IQVElement::Auto)
    {
        const SIZE content = element.CalcSize(size.cx, size.cy);
        size.cx = size.cx == IQVElement::Auto ? content.cx : size.cx;
        size.cy = size.cy == IQVElement::Auto ? content.cy : size.cy;
    }
    return size;
}

RECT QVNode::PlaceIn(SIZE room, SIZE size) const
{
    const auto start = [](bool first, bool last, int32_t before, int32_t after, int32_t free) {
        return first ? before : last ? free - after : free / 2 + before - after;
    };
    const int32_t x = start(anchor & Left, anchor & Right, margins.left, margins.right, room.cx - size.cx);
    const int32_t y = start(anchor & Top, anchor & Bottom, margins.top, margins.bottom, room.cy - size.cy);
    return {x, y, x + size.cx, y + size.cy};
}

void QVNode::Place(const RECT& newPlace)
{
    const ComPtr<IQVElement> held = &element;
    const bool isNew = !m_isPlaced || newPlace != place;
    const bool isResized =
        !m_isPlaced || newPlace.Width() != place.Width() || newPlace.Height() != place.Height();
    if (isNew)
        RedrawAll();
    const RECT before = std::exchange(place, newPlace);
    if (!std::exchange(m_isPlaced, true))
        changes.NoteBirth();
    else if (isNew)
        changes.NoteMove(before);
    if (!std::exchange(m_isArranged, true) || isResized)
        element.ArrangeChildren();
    if (!isNew)
        return;
    RedrawAll();
    if (window)
        window->OnPlaced(before);
    TellSized();
}

void QVNode::MoveTo(const RECT& to)
{
    const auto move =
        [](bool first, bool last, int32_t& before, int32_t& after, int32_t start, int32_t end, int32_t room)
    {
        if (last)
            after = room - end;
        if (first)
            before = start;
        else if (!last)
            before = start - (room - (end - start)) / 2 + after;
    };
    const SIZE room = parent ? parent->Size() : SIZE();
    move(anchor & Left, anchor & Right, margins.left, margins.right, to.left, to.right, room.cx);
    move(anchor & Top, anchor & Bottom, margins.top, margins.bottom, to.top, to.bottom, room.cy);
    if (parent)
        return Relayout();
    if (window)
        window->hasPlace = true;
    const SIZE size = WantedSize({});
    Place({to.left, to.top, to.left + size.cx, to.top + size.cy});
}

void QVNode::TellSized()
{
    QVMessage message{.number = QVMsg::Sized, .size = Size()};
    Tell(&element, message);
}

void QVNode::Hold() { ++m_held; }
void QVNode::Release()
{
    if (--m_held)
        return;
    const ComPtr<IQVElement> held = &element;
    m_isArranged = false;
    Relayout();
    RedrawAll();
}

POINT QVNode::OriginInWindow() const
{
    POINT origin;
    for (const QVNode* node = this; node->parent; node = node->parent)
        origin = {origin.x + node->place.left, origin.y + node->place.top};
    return origin;
}

RECT QVNode::PlaceInWindowAt(uint64_t clock) const
{
    const auto placeOf = [=](const QVNode& node) -> const RECT&
    {
        const RECT* const then = node.changes.PlaceAt(clock);
        return then ? *then : node.place;
    };
    RECT inWindow{0, 0, placeOf(*this).Width(), placeOf(*this).Height()};
    for (const QVNode* node = this; node->parent; node = node->parent)
    {
        const RECT& then = placeOf(*node);
        inWindow = OffsetRect(inWindow, then.left, then.top);
    }
    return inWindow;
}
