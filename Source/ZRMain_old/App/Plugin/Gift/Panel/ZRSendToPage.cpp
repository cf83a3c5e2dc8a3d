#include "ZRMain_old/App/Plugin/Gift/Panel/ZRSendToPage.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRSendToItem.h"

std::vector<ZRGiftReceiver> ZRSendToPage::GetReceivers(IZRRoom* room)
{
    std::vector<ZRGiftReceiver> receivers;
    const auto seats = room ? room->GetDatingList() : nullptr;
    if (const auto host = ZRUtil::Kernel::GetHostUser(seats))
        receivers.push_back({KZLoadString(u"HostTag"), host});
    for (uint32_t position = 0; seats && position < seats->GetVipSeatCount(); ++position)
        if (const auto seat = seats->GetVipSeat(position); const auto guest = seat->GetUser())
            receivers.push_back({ZRUserTexts::GetGuestName(*seat), guest});
    return receivers;
}

ZRSendToPage::ZRSendToPage(IQVElement* list, IZRRoom* room, OnChoice onChoice)
    : m_list(list),
      m_room(room),
      m_onChoice(std::move(onChoice))
{
    m_seatsEvents->OnDatingListChange = [this](IZRDatingList*) { ShowReceivers(); };
    m_seatsEvents.SetEvtSrc(room ? room->GetDatingList() : nullptr);
    ShowReceivers();
}

void ZRSendToPage::ShowReceivers()
{
    std::vector<ZRGiftReceiver> receivers = GetReceivers(m_room);
    if (receivers == m_receivers)
        return;
    m_receivers = std::move(receivers);
    for (const auto& item : m_list->GetChildren())
        item->Destroy();
    for (const ZRGiftReceiver& receiver : m_receivers)
    {
        const auto item = Make<ZRSendToItem>();
        if (FAILED(item->Create(m_list)))
            break;
        item->SetUser(receiver.label, receiver.user);
        item->SetName(receiver.label);
        m_listener.On(item, QVEvent::Click,
                      [onChoice = m_onChoice, label = receiver.label] { onChoice(label); });
    }
}
