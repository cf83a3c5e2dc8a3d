#include "Platform/Gui/IQVPanel.h"

#include "Platform/Gui/Private/Node.h"

#include <algorithm>

namespace
{
// The way in which the children of a line stand one after the other.
struct Line
{
    explicit Line(bool isDown)
        : isDown(isDown),
          along(isDown ? &SIZE::cy : &SIZE::cx),
          across(isDown ? &SIZE::cx : &SIZE::cy),
          start(isDown ? &RECT::top : &RECT::left),
          end(isDown ? &RECT::bottom : &RECT::right),
          nearSide(isDown ? &RECT::left : &RECT::top),
          farSide(isDown ? &RECT::right : &RECT::bottom)
    {
    }
    bool Stretches(const QVNode& child) const
    {
        return isDown ? child.IsStretchedDown() : child.IsStretchedAcross();
    }

    const bool isDown;
    int32_t SIZE::*const along;
    int32_t SIZE::*const across;
    int32_t RECT::*const start;
    int32_t RECT::*const end;
    int32_t RECT::*const nearSide;
    int32_t RECT::*const farSide;
};

struct Child
{
    QVNode* node;
    SIZE size;
};

// Gives each child the size that it wants, and returns the room that all of them need.
SIZE Measure(const Line& line, std::vector<Child>& children, SIZE room)
{
    room.*line.along = IQVElement::Auto;
    SIZE used;
    for (auto& [node, size] : children)
    {
        size = node->WantedSize(room);
        const RECT& margins = node->margins;
        used.*line.along += margins.*line.start + size.*line.along + margins.*line.end;
        used.*line.across =
            std::max(used.*line.across, margins.*line.nearSide + size.*line.across + margins.*line.farSide);
    }
    return used;
}

// Reduces the largest sizes until their sum is smaller by `lack`. Each size gets an equal share of the room
// that is left, and what a small one does not need of its share goes to the larger ones.
void Squeeze(std::vector<int32_t*> sizes, int64_t lack)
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

// What is left over goes to the children that are stretched along the line, and to those of them that yield
// only when there are no others. What is lacking comes from those that yield, the largest first.
void ShareOut(const Line& line, std::vector<Child>& children, int32_t left)
{
    const auto sizesOf = [&](auto fits)
    {
        std::vector<int32_t*> sizes;
        for (auto& [node, size] : children)
            if (fits(*node))
                sizes.push_back(&(size.*line.along));
        return sizes;
    };
    if (left < 0)
        return Squeeze(sizesOf([](const QVNode& child) { return child.yields; }), -left);
    auto growing = sizesOf([&](const QVNode& child) { return line.Stretches(child) && !child.yields; });
    if (growing.empty())
        growing = sizesOf([&](const QVNode& child) { return line.Stretches(child); });
    for (int32_t* const size : growing)
        *size += left / int32_t(growing.size());
}

// The children stand one after the other; across the line, each stands as it is anchored.
void PlaceAlong(const Line& line, const std::vector<Child>& children, SIZE room)
{
    int32_t next = 0;
    for (const auto& [node, size] : children)
    {
        const RECT margins = node->margins;
        RECT rect = node->PlaceIn(room, size);
        rect.*line.start = next + margins.*line.start;
        rect.*line.end = rect.*line.start + size.*line.along;
        next = rect.*line.end + margins.*line.end;
        node->Place(rect);
    }
}
} // namespace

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

SIZE IQVPanel::StackLine(SIZE room, bool place)
{
    const Line line(m_orient == Orient::Vertical);
    std::vector<Child> children;
    ForEachStackedChild([&](QVNode& child) { children.push_back({&child, {}}); });
    const SIZE used = Measure(line, children, room);
    if (place)
    {
        ShareOut(line, children, room.*line.along - used.*line.along);
        PlaceAlong(line, children, room);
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
