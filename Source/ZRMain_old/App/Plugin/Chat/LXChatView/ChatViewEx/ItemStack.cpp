#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ItemStack.h"

void CItemStack::Insert(int32_t index, std::unique_ptr<CViewItemBase> item)
{
    m_items.insert(m_items.begin() + index, std::move(item));
    Loosen(index);
}

std::unique_ptr<CViewItemBase> CItemStack::Remove(int32_t index)
{
    std::unique_ptr<CViewItemBase> item = std::move(m_items[size_t(index)]);
    m_items.erase(m_items.begin() + index);
    // Tops count from wherever the first item once stood, so the others keep theirs when that one goes.
    Loosen(index ? index : std::max(0, m_stacked - 1));
    return item;
}

void CItemStack::Stack(int32_t width)
{
    if (std::exchange(m_width, width) != width)
        m_stacked = 0;
    for (; m_stacked < Count(); ++m_stacked)
    {
        CViewItemBase& item = (*this)[m_stacked];
        item.Compose(width);
        const CViewItemBase* const above = m_stacked ? &(*this)[m_stacked - 1] : nullptr;
        item.SetTop(above ? above->GetTop() + above->GetHeight() : 0);
    }
}

int32_t CItemStack::GetHeight() const
{
    return IsEmpty() ? 0 : TopOf(*m_items.back()) + m_items.back()->GetHeight();
}

int32_t CItemStack::TopOf(const CViewItemBase& item) const
{
    return int32_t(item.GetTop() - m_items.front()->GetTop());
}

int32_t CItemStack::Find(int32_t y) const
{
    const auto hit = std::ranges::partition_point(m_items, [&](const auto& item)
                                                  { return TopOf(*item) + item->GetHeight() <= y; });
    return std::min(int32_t(hit - m_items.begin()), Count() - 1);
}
