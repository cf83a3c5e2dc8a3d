#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ItemStack.h"

// What is selected across items: from the one that was pressed to the one that the pointer has reached. Each
// item keeps its own part, which runs from the anchor's side to the end's.
class CViewSelection
{
public:
    explicit CViewSelection(const CItemStack& items) : m_items(items) {}

    // The index of the item that the pointer has reached; -1 without a selection.
    int32_t GetEnd() const { return m_end; }
    bool IsOnly(int32_t index) const { return m_anchor == index && m_end == index; }
    void Collapse();
    void StartAt(int32_t index) { m_anchor = m_end = index; }
    // Selects all up to this item, which then moves the end of its own part to the pointer.
    void ExtendTo(int32_t index);
    void SelectAll();

    void OnInserted(int32_t index);
    // If the removed item was the only one, the selection goes on from the next item while the button is
    // down.
    void OnRemoved(int32_t index, bool isDragging);

    int32_t CountRuns() const;
    std::u16string GetText() const;
    // The document for the clipboard; empty when there is none.
    std::u16string GetRichText() const;

private:
    std::u16string Join(std::u16string (CRichText::*part)() const, std::u16string_view between) const;

    const CItemStack& m_items;
    int32_t m_anchor = -1;
    int32_t m_end = -1;
};
