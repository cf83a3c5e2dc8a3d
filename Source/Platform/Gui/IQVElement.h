#pragma once

#include "Platform/Core/Data.h"
#include "Platform/Core/Geometry.h"
#include "Platform/Gui/Events.h"

#include <functional>

struct IQVWin;
struct Texture;
struct QVNativeEvent;
class IQVTransform;
class QVNode;
class QVPainter;

// A window of the system.
using HWND = void*;
using TexturePtr = std::shared_ptr<Texture>;

// A piece of a window: it has a place in its parent, looks, children, and events. The tree owns its elements;
// calls on a destroyed element do no harm.
//
// The interfaces of the framework are classes, so that a control of the module is simply an element that can
// do more: it extends the interface of the kind that it is (see `ComExtension`), and overrides the hooks
// below.
//
// Places and sizes are units of 1/96 inch; only what says "screen" is in pixels.
struct IQVElement : ComSelf<IQVElement>
{
    static constexpr GUID iid = "{A1767715-E4D9-464D-B62A-57142C58B9EE}"_guid;

    // A size that comes from the content: a text's width, a panel's height.
    static constexpr int32_t Auto = -1;

    IQVElement();
    ~IQVElement() override;

    // Puts the element into the parent; without a parent, it stays free. A control with a layout overrides
    // this and builds its layout there. Called once.
    virtual HRESULT Create(IQVElement* parent, IKZData* data = nullptr);

    // --- Tree

    // Any descendant of that name and kind; level by level, the nearest first.
    template <class I = IQVElement>
    ComPtr<I> FindByName(std::u16string_view name)
    {
        return ComPtr<I>::Adopt(static_cast<I*>(Find(name, I::iid)));
    }
    // In order of creation.
    std::vector<ComPtr<IQVElement>> GetChildren() const;
    ComPtr<IQVElement> GetParent() const;
    ComPtr<IQVWin> GetOwnerWin() const;
    HWND GetHandle() const;
    void SetName(std::u16string_view name);
    std::u16string GetName() const;

    // Asks the listeners (QVEvent::Closing), tells them (QVEvent::Closed), and destroys the element. False
    // when a listener refused. If the element is a window that was shown by ShowModal, that call returns
    // `result`.
    virtual bool Close(int32_t result = 0);
    // Takes the element and its descendants out of the tree, without asking. A second time does nothing.
    void Destroy();
    bool IsDestroyed() const;
    void RemoveAllChildren();

    // --- Place

    void SetPos(int32_t x, int32_t y);
    POINT GetPos() const;
    void SetSize(int32_t width, int32_t height);
    SIZE GetSize() const;
    void SetWidth(int32_t width);
    void SetRect(const RECT& rect);
    RECT GetRect() const;
    void MoveToScreen(int32_t x, int32_t y);
    RECT GetRectInWindow() const;
    RECT GetScreenRect() const;

    // Distances from the edges that the element is anchored to, and from its neighbours in a panel.
    void SetMargins(int32_t left, int32_t top, int32_t right, int32_t bottom);
    RECT GetMargins() const;
    // Corners and edges, joined by commas: "TOPLEFT", "BOTTOMRIGHT", "CENTER", "TOPCENTER"; "TOPLEFT,RIGHT"
    // is fixed at the top left and stretched to the right.
    void SetAnchor(std::u16string_view anchor);
    // Takes the parent's whole area, less the margins.
    void SetFillParent(bool fill);
    // Places everything in the element again, after something changed that it cannot know of.
    void Arrange();

    // --- Looks

    // A hidden element takes no clicks, and gives its room in a panel to its neighbours.
    void SetHidden(bool hidden);
    bool IsHidden() const;
    void SetEnabled(bool enabled);
    bool IsEnabled() const;
    // Smaller is nearer to the viewer; among equals, the later one.
    void SetZOrder(int32_t z);
    // Fades the element with all descendants, as one picture.
    void SetAlpha(uint8_t alpha);
    uint8_t GetAlpha() const;
    // Turns the element about its middle.
    void SetTransform(const IQVTransform* transform);
    // A named set of looks from the style file.
    void SetStyle(std::u16string_view name);
    std::u16string GetStyle() const;
    // Sets an attribute of a layout or a style. False when this kind of element does not know the name or the
    // value.
    virtual bool SetAttribute(std::string_view name, std::u16string_view value);
    // A picture file; an empty path takes it away.
    void SetBackground(std::u16string_view path);
    void SetBackground(TexturePtr picture);
    void SetBackgroundColor(uint32_t argb);
    void SetTooltip(std::u16string_view text);

    void Redraw();
    void RedrawRect(const RECT& rect);
    // Between BeginUpdate and EndUpdate, the element is neither arranged nor drawn anew. Such pairs may be
    // nested.
    void BeginUpdate();
    void EndUpdate();

    // --- Input and events

    // An element that is hidden or disabled, or lies in such an element, cannot have the focus.
    void SetFocus();
    bool HasFocus() const;
    // Raises an event on the element itself.
    void Fire(uint32_t event, IKZData* data = nullptr);
    // A record for the module's own use.
    ComPtr<IKZData> GetData();

protected:
    // --- Hooks for controls

    // Gets the element's messages (see QVMsg), after its listeners.
    virtual void OnMessage(IQVElement* source, QVMessage& message);
    // The size that the content needs. Auto stands for a width or height that is not given.
    virtual SIZE CalcSize(int32_t width, int32_t height);
    // Called once, when the element is destroyed.
    virtual void OnDestroy() {}

    // --- Hooks for the kinds of the framework

    virtual void Draw(QVPainter& painter);
    // The element's own behaviour, for a message that no listener has marked as handled. False passes the
    // message on to the ancestors.
    virtual bool Act(QVMessage& message);
    virtual void ArrangeChildren();
    virtual bool OnNativeEvent(QVNativeEvent& event);

private:
    friend class QVNode;

    void* Find(std::u16string_view name, const GUID& id);

    const std::unique_ptr<QVNode> m_node;
};

// The base of everything that fills a region of a window.
struct IQVFrame : ComExtension<IQVFrame, IQVElement>
{
    static constexpr GUID iid = "{A5DFF81A-B003-4967-A286-87EB38041C7C}"_guid;

    // Null takes the frame out of its tree and closes it.
    void SetParent(IQVElement* parent);
};

struct IQVControl : ComExtension<IQVControl, IQVFrame>
{
    static constexpr GUID iid = "{0BFBD0C8-507B-46DC-BC8C-D68AF3BAF298}"_guid;
};
