#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/Listener.h"

class ZRGiftIcons;
class ZRGiftShelf;
struct ZRGiftInfo;

// The page of the gifts: the stock line, an item for each gift, and the free flower's tip.
class ZRGiftPage
{
public:
    using OnChoice = std::function<void(uint32_t giftId)>;

    // The frame has a "GiftList" and a "FreeGiftTip".
    ZRGiftPage(IQVElement* frame, const ZRGiftShelf& shelf, ZRGiftIcons& icons, OnChoice onChoice);

    // Keeps the items while the gifts are the same, because the user may be pressing one of them.
    void ShowGifts();
    // Shows the pictures of the visible gifts. Pictures that are not read yet follow one by one, so that the
    // room never waits for all of them.
    void ShowPictures() { ShowPictures(0); }
    // Updates everything that changes while the free flower grows.
    void ShowFlower();

private:
    struct Item
    {
        uint32_t giftId;
        ComPtr<IQVElement> element;
        ComPtr<IQVImage> picture;
        ComPtr<IQVLabel> price;
        ComPtr<IQVLabel> stock;
    };

    void FillGiftList();
    void AddItem(uint32_t giftId);
    void ShowItem(const Item& item, const ZRGiftInfo& gift);
    void ShowPictures(size_t mostToRead);
    void ShowStockLine();
    void ShowFreeGiftTip();
    void SetHover(const Item& item, bool isHovered);

    const ZRGiftShelf& m_shelf;
    ZRGiftIcons& m_icons;
    const OnChoice m_onChoice;
    const ComPtr<IQVElement> m_frame;
    const ComPtr<IQVElement> m_list;
    const ComPtr<IQVElement> m_tip;
    const int32_t m_mostHeight;
    ComPtr<IQVElement> m_stockLine;
    std::vector<Item> m_items; // in the order of the shelf; none when their layout is broken
    ComPtr<IQVElement> m_hoveredFlower;
    CKZTimerCallbackPtr m_nextPicture{[this](uint32_t) { ShowPictures(1); }};
    QVListener m_listener;
};
