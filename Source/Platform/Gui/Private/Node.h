#pragma once

#include "Platform/Com/StableList.h"
#include "Platform/Graphics/IQVTransform.h"
#include "Platform/Gui/Listener.h"
#include "Platform/Gui/Private/Changes.h"
#include "Platform/Gui/Private/Look.h"

#include <QTransform>

class QVWindow;

// The inside of an element: its place in the tree and in its parent, and how the framework arranges it,
// paints it and brings messages to it. Places are units, relative to the parent.
class QVNode
{
public:
    enum Edge : uint8_t
    {
        Left = 1,
        Top = 2,
        Right = 4,
        Bottom = 8
    };

    using Elements = StableList<ComPtr<IQVElement>>;

    explicit QVNode(IQVElement& element) : element(element) {}

    static QVNode& Of(IQVElement& element) { return *element.m_node; }
    static const QVNode& Of(const IQVElement& element) { return *element.m_node; }
    static QVNode* Of(IQVElement* element) { return element ? element->m_node.get() : nullptr; }

    // --- Tree

    void Attach(QVNode& newParent);
    void Detach();
    void Destroy();
    const QVNode& Root() const;
    QVWindow* Window() const { return Root().window; }
    bool IsWithin(const QVNode& ancestor) const;
    template <class Visit>
    void ForEachShownChild(Visit visit) const
    {
        for (const auto& child : children.All())
            if (!Of(*child).hidden)
                visit(Of(*child));
    }

    // --- Place

    // Something changed that decides on the element's place, its size or those of its children.
    void Relayout();
    // The children get new places, the element keeps its own.
    void Rearrange();
    // The content needs another size.
    void ContentChanged();
    // The size that the element wants in a parent with this room. A side of the room is Auto if it depends on
    // the children.
    SIZE WantedSize(SIZE room);
    RECT PlaceIn(SIZE room, SIZE size) const;
    RECT WantedPlace(SIZE room) { return PlaceIn(room, WantedSize(room)); }
    void Place(const RECT& newPlace);
    // Changes the margins so that the element comes to lie there.
    void MoveTo(const RECT& newPlace);
    void TellSized();
    void Hold();
    void Release();
    bool IsStretchedAcross() const { return anchor & Left && anchor & Right; }
    bool IsStretchedDown() const { return anchor & Top && anchor & Bottom; }
    bool FitsContent() const
    {
        return (wish.cx == IQVElement::Auto && !IsStretchedAcross()) ||
               (wish.cy == IQVElement::Auto && !IsStretchedDown());
    }
    SIZE Size() const { return {place.Width(), place.Height()}; }
    RECT Box() const { return {0, 0, place.Width(), place.Height()}; }
    POINT OriginInWindow() const;
    // Where the element lay at that time of the clock, which is no longer ago than QVChanges::memory.
    RECT PlaceInWindowAt(uint64_t clock) const;

    // --- Painting

    // The origin is the element's own, in the window.
    void Paint(QVPainter& painter, POINT origin);
    // A part of the element, or all that it covers with its descendants.
    void Redraw(const RECT& part);
    void Redraw(const QRect& part);
    void RedrawAll() { Redraw(Extent()); }
    void SetDepth(int32_t newZ);
    void SetState(QVLooks::State bit, bool on);
    // How elements of this kind look without a style of their own.
    void SetKind(std::u16string_view style);
    void SetLooks(std::shared_ptr<const QVLooks> newLooks);
    void AlterLooks(const QVLook::Change& change)
    {
        const auto altered = std::make_shared<QVLooks>(*looks);
        altered->Alter(change);
        SetLooks(altered);
    }

    // --- Events and messages

    void Call(QVHandler::Kind kind, uint32_t number, const QVHandler::Call& call);
    bool Hears(QVHandler::Kind kind, uint32_t number) const;
    // True when there is a handler; it gets the element's name.
    bool FireIfHeard(uint32_t event);
    void Tell(IQVElement* source, QVMessage& message);
    // Goes to the handlers of the element and its ancestors, and then to their own behaviour. True when one
    // of them dealt with the message.
    bool Send(QVMessage& message);
    bool Pass(const QVNativeEvent& event);
    // The nearest element under a point that counts from this element's origin. With a time of the clock,
    // that of the elements that were shown then.
    ComPtr<IQVElement> HitTest(QPointF point, POINT screen, uint64_t clock = QVChanges::now);
    bool TakesPointer() const;
    bool HearsPointer() const;
    // Neither hidden nor disabled, nor in an element that is. That the window is not shown yet does not
    // matter.
    bool IsUsable() const;
    // Disabled, or waiting for an answer.
    bool IsOff() const { return state & QVLooks::Disabled || waits; }
    // Another element lies over the middle of this one, and takes the pointer there.
    bool IsCovered() const;
    // Called when the element was hidden or disabled.
    void GiveUpFocus();

    IQVElement& element;
    QVNode* parent = nullptr;
    QVWindow* window = nullptr; // of a root
    Elements children;          // in order of creation
    std::u16string name;

    RECT place;
    SIZE wish{IQVElement::Auto, IQVElement::Auto};
    RECT margins;
    uint8_t anchor = Left | Top;

    std::shared_ptr<const QVLooks> looks = QVLooks::Plain();
    int32_t z = 0;
    uint8_t alpha = 255;
    uint8_t state = 0; // of its looks
    QVCursor cursor = QVCursor::Default;
    bool hidden = false;
    uint8_t waits = 0; // for so many answers; see WaitWith
    bool destroyed = false;
    bool solid = false;     // takes the pointer wherever it is
    bool stacks = false;    // a child's place depends on the others
    bool clips = false;     // shows its children only inside itself
    bool collapses = false; // hidden while it has nothing to show
    bool yields = false;    // in a panel, takes the room that is left over only when no other does
    bool keepsRoom = false; // in a panel, while it is hidden
    uint64_t standsFor = 0;
    QVChanges changes;
    enum class Focus : uint8_t
    {
        Never,
        ByKey,
        ByPointer // and by key
    };
    Focus focus = Focus::Never;

    StableList<std::shared_ptr<QVHandler>> handlers;
    std::u16string tooltip;
    std::u16string style;
    ComPtr<IKZData> data;
    IQVTransform::Angles angles;
    Elements byDepth; // the children from far to near, when that is not their order of creation

private:
    void ChildChanged(QVNode& child);
    // The area that the element covers with its descendants, as it lies and as it is seen when the element is
    // turned.
    QRect Extent() const;
    QRect SeenExtent() const;
    QPointF Middle() const { return QPointF(place.Width(), place.Height()) / 2; }
    bool IsTurned() const { return angles != IQVTransform::Angles(); }
    QTransform Turn(QPointF middle) const;
    void PaintContent(QVPainter& painter);
    bool HasDepths() const { return !byDepth.IsEmpty(); }
    void SortByDepth();
    Elements::Walk FarToNear() const;

    uint16_t m_held = 0;
    bool m_isPlaced = false;
    bool m_isArranged = true;
};
