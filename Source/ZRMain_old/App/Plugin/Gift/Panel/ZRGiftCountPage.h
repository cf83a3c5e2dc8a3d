#pragma once

#include "Platform/Gui/IQVEdit.h"
#include "Platform/Gui/Listener.h"

struct IZRGift;

// The page of the counts: those that mean something, with the level that the gift reaches, and a row to type
// any other.
class ZRGiftCountPage
{
public:
    using OnChoice = std::function<void(uint32_t count)>;

    // Without `gifts`, the page has only the row to type in.
    ZRGiftCountPage(IQVElement* list, IZRGift* gifts, uint32_t giftId, OnChoice onChoice);

    // Chooses what is typed, if anything is. False, and the box is empty again, if that is no count.
    bool TakeTyped();

private:
    void AddItems(IQVElement* list, IZRGift& gifts, uint32_t giftId);
    void AddEditRow(IQVElement* list);

    const OnChoice m_onChoice;
    ComPtr<IQVEdit> m_edit;
    QVListener m_listener;
};
