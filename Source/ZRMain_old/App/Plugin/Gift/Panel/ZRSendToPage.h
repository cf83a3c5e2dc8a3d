#pragma once

#include "Platform/Gui/Listener.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

struct IZRRoom;

// A gift goes to a seat, and so to whoever sits there when it is sent.
struct ZRGiftReceiver
{
    std::u16string label; // of the seat
    ComPtr<IZRUser> user;
};

// The page of those who can be given to.
class ZRSendToPage
{
public:
    using OnChoice = std::function<void(const std::u16string& label)>;

    // As they sit now: the host, then the guests.
    static std::vector<ZRGiftReceiver> GetReceivers(IZRRoom* room);

    ZRSendToPage(IQVElement* list, IZRRoom* room, const OnChoice& onChoice);

private:
    QVListener m_listener;
};
