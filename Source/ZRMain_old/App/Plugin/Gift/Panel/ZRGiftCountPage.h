#pragma once

#include "Platform/Gui/Listener.h"

struct IZRGift;

// The page of the counts: those that mean something, with the level that the gift reaches, and a row to type
// any other.
class ZRGiftCountPage
{
public:
    using OnChoice = std::function<void(uint32_t count)>;

    // Without the service there is only that row.
    ZRGiftCountPage(IQVElement* list, IZRGift* gifts, uint32_t giftId, const OnChoice& onChoice);

private:
    void AddItems(IQVElement* list, IZRGift& gifts, uint32_t giftId, const OnChoice& onChoice);
    void AddEditRow(IQVElement* list, const OnChoice& onChoice);

    QVListener m_listener;
};
