#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ViewItemBase.h"

#include <deque>

// The items of a view, one below the other. Only those that may have moved are stacked anew. All in pixels.
class CItemStack
{
public:
    int32_t Count() const { return int32_t(m_items.size()); }
    bool IsEmpty() const { return m_items.empty(); }
    CViewItemBase& operator[](int32_t index) const { return *m_items[size_t(index)]; }
    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }
    void Insert(int32_t index, std::unique_ptr<CViewItemBase> item);
    std::unique_ptr<CViewItemBase> Remove(int32_t index);

    // Call this when the items from this one on may have moved.
    void Loosen(int32_t from) { m_stacked = std::min(m_stacked, from); }
    void Stack(int32_t width);

    // --- As they were stacked last

    int32_t GetWidth() const { return m_width; }
    int32_t GetHeight() const;
    int32_t TopOf(const CViewItemBase& item) const;
    // The item at this height, or else the nearest one; -1 without items.
    int32_t Find(int32_t y) const;

private:
    std::deque<std::unique_ptr<CViewItemBase>> m_items;
    int32_t m_stacked = 0; // so many items have their places, counted from the top
    int32_t m_width = 0;
};
