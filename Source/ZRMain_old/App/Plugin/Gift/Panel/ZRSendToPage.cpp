#include "ZRMain_old/App/Plugin/Gift/Panel/ZRSendToPage.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRSendToItem.h"

#include <algorithm>
#include <ranges>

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
    const std::vector<ZRGiftReceiver> before = std::exchange(m_receivers, GetReceivers(m_room));
    // Items before the first change stand still, and keep the clicks on their way.
    const auto kept = std::ranges::mismatch(before, m_receivers).in1 - before.begin();
    for (const auto& item : m_list->GetChildren() | std::views::drop(kept))
        item->Destroy();
    for (const ZRGiftReceiver& receiver : m_receivers | std::views::drop(kept))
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
