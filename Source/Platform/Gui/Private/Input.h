#pragma once

#include "Platform/Gui/IQVTipWin.h"
#include "Platform/Gui/Private/Native.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Presses.h"

// Turns what pointer and keyboard do in a window into messages to its elements. Points are pixels in the
// window.
class QVInput
{
public:
    explicit QVInput(QVWindow& window) : m_window(window) {}

    void Move(QPointF point, uint32_t flags, QEvent* native);
    // `button` is 0 if it is neither the left nor the right one. Only text fields and pages use such a
    // button.
    void Press(uint32_t button, QPointF point, uint32_t flags, QEvent* native);
    void Release(uint32_t button, QPointF point, uint32_t flags, QEvent* native);
    void Wheel(int32_t delta, QPointF point, uint32_t flags, QEvent* native);
    void Leave();
    // To be called when the desktop takes a drag over: it tells neither the release nor that the pointer has
    // left.
    void Abandon();
    bool IsPressed() const { return m_pressed; }
    // False if no element used the key.
    bool Key(bool down, uint32_t key, uint32_t flags, QEvent* native);
    // Something is dragged over that point, or dropped there; without a point it has left the window. True
    // when the element there takes it.
    bool Drag(QEvent* native, std::optional<QPointF> point);

    // The window itself where there is nothing else. With a time of the clock, the elements are those that
    // were shown then.
    ComPtr<IQVElement> HitTest(QPointF point, uint64_t clock = QVChanges::now) const;

    void SetFocus(QVNode* node, bool byUser = false);
    // The element with the focus looks like it only while the window has the keys.
    void ShowFocus(bool hasKeys);
    QVNode* Focus() const { return QVNode::Of(m_focus.Get()); }
    // Gives the focus to the next or previous element that takes it; false when there is none.
    bool MoveFocus(bool forward);
    void PressDefault();
    // A window or an element has gone from that place on the screen. Presses on their way there were not
    // meant for what lies below.
    static void NoteGone(const RECT& window) { s_presses.NoteGone(window); }
    // The user has waited for a panel, with the pointer on an element. Both are places on the screen.
    static void NoteAwaited(const RECT& panel, const RECT& element) { s_presses.NoteAwaited(panel, element); }
    // Something was typed, in whichever window.
    static void NoteKey() { s_presses.NoteKey(); }
    // The element was hidden or disabled: the focus does not stay in it.
    void Withdraw(const QVNode& node);
    void Forget(const QVNode& node);
    QVCursor Cursor() const { return m_cursor; }
    const ComPtr<IQVTipWin>& Tooltip() const { return m_tooltip; }

    // The name of the button that Return presses when nobody else has use for the key.
    std::u16string defaultButton;

private:
    using Chain = std::vector<ComPtr<IQVElement>>;

    QVMessage MakeMessage(uint32_t number, uint32_t flags, QVNativeEvent* native) const;
    void Hover(IQVElement* under);
    void SetPressed(IQVElement* element, bool isSeen);
    void FindCursor(IQVElement* target);
    void FollowTooltip();
    void ShowTooltip();
    void HideTooltip();

    static inline QVPresses s_presses; // in whichever window

    QVWindow& m_window;
    Chain m_hovered; // from the root to the nearest
    ComPtr<IQVElement> m_pressed;
    ComPtr<IQVElement> m_focus;
    ComPtr<IQVElement> m_draggedOver;
    QVCursor m_cursor = QVCursor::Default;
    QPointF m_point;
    ComPtr<IQVElement> m_tipped;
    std::u16string m_tipText;
    ComPtr<IQVTipWin> m_tooltip;
    CKZTimerCallbackPtr m_tooltipDelay{[this](uint32_t) { ShowTooltip(); }};
};
