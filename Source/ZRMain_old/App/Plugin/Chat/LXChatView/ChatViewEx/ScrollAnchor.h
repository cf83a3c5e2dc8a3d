#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ViewItemBase.h"

// Keeps the visible items in place while a view does not follow its newest item. The anchor is one of the
// items, and the distance from its top to the scroll position.
class CScrollAnchor
{
public:
    bool IsHolding() const { return m_isHolding; }
    void Hold(bool isHolding) { m_isHolding = isHolding; }

    // To be called when the items have their places. The top is where this item stands in the content.
    void Set(const CViewItemBase* item, int32_t top, int32_t position)
    {
        m_item = item;
        m_offset = position - top;
        m_position = position;
    }
    // The view was scrolled while the items may have no places yet.
    void MoveTo(int32_t position) { m_offset += position - std::exchange(m_position, position); }
    void OnRemoved(const CViewItemBase& item, const CViewItemBase* next)
    {
        if (m_item != &item)
            return;
        m_item = next;
        m_offset -= item.GetHeight();
    }

    // Null while there has been no item.
    const CViewItemBase* GetItem() const { return m_item; }
    int32_t PositionFor(int32_t top) const { return top + m_offset; }

private:
    bool m_isHolding = false;
    const CViewItemBase* m_item = nullptr;
    int32_t m_offset = 0;
    int32_t m_position = 0;
};
