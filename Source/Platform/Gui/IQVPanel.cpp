#include "Platform/Gui/IQVPanel.h"

#include "Platform/Gui/Private/Node.h"

#include <algorithm>

// Takes what is lacking from the largest sizes: each gets an equal share, and the larger ones what the
// smaller ones leave of theirs.
static void Squeeze(std::vector<int32_t*> sizes, int64_t lack)
{
    std::ranges::stable_sort(sizes, {}, [](const int32_t* size) { return *size; });
    int64_t left = -lack;
    for (const int32_t* size : sizes)
        left += *size;
    for (auto sharers = int64_t(sizes.size()); int32_t* const size : sizes)
    {
        *size = int32_t(std::clamp<int64_t>(left / sharers--, 0, *size));
        left -= *size;
    }
}

IQVPanel::IQVPanel() { QVNode::Of(*this).stacks = true; }

void IQVPanel::SetOrient(std::u16string_view orient)
{
    m_orient = orient == u"WRAP" ? Orient::Wrap : orient == u"H" ? Orient::Horizontal : Orient::Vertical;
    Arrange();
}

bool IQVPanel::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name != "orient")
        return IQVControl::SetAttribute(name, value);
    SetOrient(value);
    return value == u"V" || value == u"H" || value == u"WRAP";
}

template <class Visit>
void IQVPanel::ForEachStackedChild(Visit visit) const
{
    for (const auto& element : QVNode::Of(*this).children.All())
        if (QVNode& child = QVNode::Of(*element); !child.hidden || child.keepsRoom)
            visit(child);
}

SIZE IQVPanel::CalcSize(int32_t width, int32_t height) { return Stack({width, height}, false); }
void IQVPanel::ArrangeChildren() { Stack(GetSize(), true); }

SIZE IQVPanel::Stack(SIZE room, bool place)
{
    return m_orient == Orient::Wrap ? StackRows(room.cx, place) : StackLine(room, place);
}

// Along the line, children stand one after the other; across it, each stands as it is anchored. What is left
// over goes to those that are stretched along the line, and to those of them that yield only when there are
// no others. What is lacking comes from those that yield, the largest first.
SIZE IQVPanel::StackLine(SIZE room, bool place)
{
    const bool isDown = m_orient == Orient::Vertical;
    const auto along = isDown ? &SIZE::cy : &SIZE::cx;
    const auto across = isDown ? &SIZE::cx : &SIZE::cy;
    const auto start = isDown ? &RECT::top : &RECT::left;
    const auto end = isDown ? &RECT::bottom : &RECT::right;
    const auto nearSide = isDown ? &RECT::left : &RECT::top;
    const auto farSide = isDown ? &RECT::right : &RECT::bottom;
    const auto isStretched = [=](const QVNode& child)
    { return isDown ? child.IsStretchedDown() : child.IsStretchedAcross(); };

    SIZE free = room;
    free.*along = Auto;
    SIZE used;
    std::vector<std::pair<QVNode*, SIZE>> shown;
    ForEachStackedChild(
        [&](QVNode& child)
        {
            const SIZE size = child.WantedSize(free);
            const RECT& margins = child.margins;
            used.*along += margins.*start + size.*along + margins.*end;
            used.*across = std::max(used.*across, margins.*nearSide + size.*across + margins.*farSide);
            shown.emplace_back(&child, size);
        });
    if (!place)
        return used;

    std::vector<int32_t*> yielding;
    for (auto& [child, size] : shown)
        if (child->yields)
            yielding.push_back(&(size.*along));
    if (const int32_t lack = used.*along - room.*along; lack > 0)
        Squeeze(std::move(yielding), lack);

    const bool isClaimed = std::ranges::any_of(shown, [&](auto& each)
                                               { return isStretched(*each.first) && !each.first->yields; });
    const auto grows = [&](const QVNode& child)
    { return isStretched(child) && !(child.yields && isClaimed); };
    const auto growing =
        int32_t(std::ranges::count_if(shown, [&](auto& each) { return grows(*each.first); }));
    const int32_t share = growing ? std::max(0, room.*along - used.*along) / growing : 0;
    int32_t next = 0;
    for (auto& [child, size] : shown)
    {
        const RECT margins = child->margins;
        if (grows(*child))
            size.*along += share;
        RECT rect = child->PlaceIn(room, size);
        rect.*start = next + margins.*start;
        rect.*end = rect.*start + size.*along;
        next = rect.*end + margins.*end;
        child->Place(rect);
    }
    return used;
}

SIZE IQVPanel::StackRows(int32_t width, bool place)
{
    SIZE used;
    POINT next;
    ForEachStackedChild(
        [&](QVNode& child)
        {
            const SIZE size = child.WantedSize({Auto, Auto});
            const RECT margins = child.margins;
            const int32_t taken = margins.left + size.cx + margins.right;
            if (width != Auto && next.x && next.x + taken > width)
                next = {0, used.cy};
            const POINT at{next.x + margins.left, next.y + margins.top};
            next.x += taken;
            used = {std::max(used.cx, next.x), std::max(used.cy, at.y + size.cy + margins.bottom)};
            if (place)
                child.Place({at.x, at.y, at.x + size.cx, at.y + size.cy});
        });
    return used;
}
