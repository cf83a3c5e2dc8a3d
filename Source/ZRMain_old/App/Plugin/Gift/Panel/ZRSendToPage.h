#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/Listener.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

// A gift goes to a seat, and so to whoever sits there when it is sent.
struct ZRGiftReceiver
{
    std::u16string label; // of the seat
    ComPtr<IZRUser> user;

    bool operator==(const ZRGiftReceiver&) const = default;
};

// The page of those who can be given to. While it is open, it follows who sits down and who leaves.
class ZRSendToPage
{
public:
    using OnChoice = std::function<void(const std::u16string& label)>;

    // The people who sit now: the host, then the guests.
    static std::vector<ZRGiftReceiver> GetReceivers(IZRRoom* room);

    ZRSendToPage(IQVElement* list, IZRRoom* room, OnChoice onChoice);

private:
    void ShowReceivers();

    const ComPtr<IQVElement> m_list;
    const ComPtr<IZRRoom> m_room;
    const OnChoice m_onChoice;
    std::vector<ZRGiftReceiver> m_receivers;
    EventSink<IZRDatingListEvt> m_seatsEvents;
    QVListener m_listener;
};
