#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ItemFrames.h"

uint32_t CItemFrames::Add(CViewItemBase& item, QVObjt record, IQVElement* parent)
{
    IQVFrame* const element = record.element;
    record.id = m_lastId + 1;
    if (!item.AddFrame(std::move(record)))
        return 0;
    element->SetHidden(true);
    element->SetParent(parent);
    m_listener.OnMessage(element, QVMsg::Sized, [&item](QVMessage&) { item.RefreshFrameSize(); });
    m_listener.OnDestroyed(element, [&item] { item.DetachFrame(); });
    return ++m_lastId;
}

CViewItemBase* CItemFrames::Find(const std::function<bool(const QVObjt&)>& fits) const
{
    const auto found = std::ranges::find_if(m_items, [&](const auto& item)
                                            { return item->HasFrame() && fits(*item->GetFrame()); });
    return found == m_items.end() ? nullptr : found->get();
}

CViewItemBase* CItemFrames::Find(uint32_t id) const
{
    return Find([=](const QVObjt& record) { return record.id == id; });
}

CViewItemBase* CItemFrames::Find(const IQVFrame* element) const
{
    return Find([=](const QVObjt& record) { return record.element.Get() == element; });
}

void CItemFrames::Forget(IQVFrame* element)
{
    m_listener.Leave(element);
    std::erase_if(m_shown, [=](const auto& shown) { return shown.Get() == element; });
}

void CItemFrames::Show(const std::vector<Placed>& seen)
{
    for (const ComPtr<IQVFrame>& shown : std::exchange(m_shown, {}))
        if (std::ranges::none_of(seen, [&](const Placed& each) { return each.first == shown; }))
            shown->SetHidden(true);
    for (const auto& [element, place] : seen)
    {
        m_shown.push_back(element);
        if (element->GetPos() != place)
            element->SetPos(place.x, place.y);
        element->SetHidden(false);
    }
}
