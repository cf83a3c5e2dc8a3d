#pragma once

#include "Platform/Gui/Listener.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ItemStack.h"

// The elements that stand in the items of a view. They are children of the view's own element.
class CItemFrames
{
public:
    explicit CItemFrames(const CItemStack& items) : m_items(items) {}

    // Gives the element's id; 0 when the item has an element already.
    uint32_t Add(CViewItemBase& item, QVObjt record, IQVElement* parent);
    // The item that holds the element; null when none does.
    CViewItemBase* Find(uint32_t id) const;
    CViewItemBase* Find(const IQVFrame* element) const;
    // An item has let go of the element.
    void Forget(IQVFrame* element);
    // The ids start again at 1.
    void RestartIds() { m_lastId = 0; }

    // The corner of an element, in units of the view.
    using Placed = std::pair<ComPtr<IQVFrame>, POINT>;
    // Shows these elements at their places, and hides all others.
    void Show(const std::vector<Placed>& seen);

private:
    CViewItemBase* Find(const std::function<bool(const QVObjt&)>& fits) const;

    const CItemStack& m_items;
    QVListener m_listener;
    std::vector<ComPtr<IQVFrame>> m_shown;
    uint32_t m_lastId = 0;
};
