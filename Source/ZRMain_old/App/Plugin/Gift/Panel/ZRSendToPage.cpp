#include "ZRMain_old/App/Plugin/Gift/Panel/ZRSendToPage.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRSendToItem.h"

namespace
{
std::u16string GetLabel(IZRSeat& seat)
{
    std::u16string label = Format(KZLoadString(u"VipNumFormat"), seat.GetId());
    // Elsewhere a name follows the dot.
    if (label.ends_with(u'·'))
        label.pop_back();
    return label;
}
} // namespace

std::vector<ZRGiftReceiver> ZRSendToPage::GetReceivers(IZRRoom* room)
{
    std::vector<ZRGiftReceiver> receivers;
    const auto seats = room ? room->GetDatingList() : nullptr;
    if (const auto host = ZRUtil::Kernel::GetHostUser(seats))
        receivers.push_back({KZLoadString(u"HostTag"), host});
    for (uint32_t position = 0; seats && position < seats->GetVipSeatCount(); ++position)
        if (const auto seat = seats->GetVipSeat(position); const auto guest = seat->GetUser())
            receivers.push_back({GetLabel(*seat), guest});
    return receivers;
}

ZRSendToPage::ZRSendToPage(IQVElement* list, IZRRoom* room, const OnChoice& onChoice)
{
    for (const ZRGiftReceiver& receiver : GetReceivers(room))
    {
        const auto item = Make<ZRSendToItem>();
        if (FAILED(item->Create(list)))
            break;
        item->SetUser(receiver.label, receiver.user);
        item->SetName(receiver.label);
        m_listener.On(item, QVEvent::Click, [onChoice, label = receiver.label] { onChoice(label); });
    }
}
