#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/BaseCtrl/DuiScrollBar.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ItemStack.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ScrollAnchor.h"

// Where the items of a view stand in it: one below the other between its margins, beside the scroll bar, and
// as far up as that has scrolled them. The newest item stays in sight until the view is held; from then on,
// the visible ones stay in place. All in pixels.
class CItemLayout
{
public:
    CItemLayout(const CDuiCtrl& view, CItemStack& items, CDuiScrollBar& bar)
        : m_view(view),
          m_items(items),
          m_bar(bar)
    {
    }

    bool newestIsLast = true;
    // Call Loosen after changing one of these.
    RECT margins;
    int32_t bottomSpace = 0;
    int32_t barWidth = 0;

    bool IsHeld() const { return m_anchor.IsHolding(); }
    void Hold(bool isHeld) { m_anchor.Hold(isHeld); }
    void OnScrolled();
    // The item has left its stack, where it had this index.
    void OnRemoved(const CViewItemBase& item, int32_t index);

    // Call this when the items from this one on may have moved.
    void Loosen(int32_t from);
    bool IsLoose() const { return m_isLoose; }
    // Gives all items their places. False when they had them, or the view has no size.
    bool Settle();
    // While the items are given their places, their texts report changes, which need no new layout.
    bool IsSettling() const { return m_isSettling; }

    // How far new items have pushed the others up while a hand that presses now was on its way.
    int32_t GetUnseenRise() const;

    // --- As it was settled last

    RECT GetContentRect() const;
    int32_t OffsetOf(const CViewItemBase& item) const { return margins.top + m_items.TopOf(item); }
    RECT RectOf(const CViewItemBase& item) const;
    // The item at this height in the view, or else the nearest one; -1 without items.
    int32_t Find(int32_t y) const { return m_items.Find(y + m_bar.GetPos() - margins.top); }
    // The first item that reaches into the rectangle, and one past the last.
    std::pair<int32_t, int32_t> ItemsIn(const RECT& rect) const;

private:
    struct Rise
    {
        bool IsSeen() const;

        uint64_t time;
        int32_t pixels;
    };

    // Answers how high all content is.
    int32_t StackItems(bool besideBar);
    void PlaceBar();
    void SetAnchor();
    void NoteRise(int32_t pixels);

    const CDuiCtrl& m_view;
    CItemStack& m_items;
    CDuiScrollBar& m_bar;
    CScrollAnchor m_anchor;
    std::vector<Rise> m_rises; // the latest
    bool m_isLoose = false;
    bool m_isSettling = false;
};
