#include "ZRMain_old/App/Plugin/BigScreen/Gifts/ZRGiftMsgItem.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "ZRMain_old/App/Include/IZRGift.h"

#include <algorithm>

HRESULT ZRGiftMsgItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|MsgListViewItem", parent)))
        return E_FAIL;
    m_sender = Find<IQVLabel>(u"Sender");
    m_receiver = Find<IQVLabel>(u"Receiver");
    m_count = Find<IQVLabel>(u"GiftNum");
    if (!m_sender || !m_receiver || !m_count)
        return E_FAIL;
    m_picture.SetElement(Find<IQVImage>(u"GiftPic"));
    ShareRoomForNames();
    OnMessageOf(this, QVMsg::Sized, [this](QVMessage&) { ShareRoomForNames(); });
    return S_OK;
}

void ZRGiftMsgItem::Show(const ZRPushedGift& gift)
{
    const auto write = [](IQVLabel& label, std::u16string_view text)
    {
        label.SetText(text);
        label.SetTooltip(text);
    };
    write(*m_sender, gift.sender);
    write(*m_receiver, gift.receiver);
    write(*m_count, Format(KZLoadString(u"GiftNumTemplate"), gift.num));
    // The parcel stands for a picture that has not come, and covers that of the gift shown here before.
    if (std::exchange(m_pictureUrl, gift.picUrl) != gift.picUrl)
        m_picture.SetImageUrl(gift.picUrl, u"platformres:BigScreen/parcel.svg");
}

// Each name gets the width of its text, but at most half of the room that the words between the names leave.
void ZRGiftMsgItem::ShareRoomForNames()
{
    const int32_t between = m_receiver->GetRect().left - m_sender->GetRect().right;
    const int32_t half = std::max(1, (m_sender->GetParent()->GetSize().cx - between) / 2);
    m_sender->SetTextWidth(half);
    m_receiver->SetTextWidth(half);
}
