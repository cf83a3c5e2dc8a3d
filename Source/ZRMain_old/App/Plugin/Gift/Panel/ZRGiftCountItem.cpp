#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCountItem.h"

HRESULT ZRGiftCountItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:Gift.xml|CountListItem", parent)))
        return E_FAIL;
    m_count = Find<IQVLabel>(u"content1");
    m_meaning = Find<IQVLabel>(u"content2");
    return m_count && m_meaning ? S_OK : E_FAIL;
}

void ZRGiftCountItem::SetContent(std::u16string_view count, std::u16string_view meaning)
{
    m_count->SetText(count);
    m_meaning->SetText(meaning);
}

void ZRGiftCountItem::OnMessage(IQVElement* source, QVMessage& message)
{
    ControlBase::OnMessage(source, message);
    switch (message.number)
    {
    case QVMsg::MouseEnter:
    case QVMsg::MouseLeave:
    case QVMsg::LeftDown:
    case QVMsg::LeftUp: UpdateTextColor();
    }
}

void ZRGiftCountItem::UpdateTextColor()
{
    if (!m_count || !m_meaning)
        return;
    const bool isLit = GetState() & (Hovered | Pressed);
    m_count->SetStyle(isLit ? u"GiftCountLit" : u"GiftCount");
    m_meaning->SetStyle(isLit ? u"GiftCountWordLit" : u"GiftCountWord");
}
