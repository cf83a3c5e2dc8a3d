#pragma once

#include "Platform/Core/PlatformCore.h"
#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Plugin/BigScreen/Gifts/ZRGiftMsgItem.h"
#include "ZRMain_old/App/Plugin/BigScreen/Gifts/ZRGiftScreenAnimation.h"

#include <deque>

// The gifts that are given in the room, the latest at the bottom. Once the list is full, new ones wait and
// are scrolled in, a few at a time.
class ZRGiftScreen : public ComExtension<ZRGiftScreen, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{7F899A79-6618-4CD6-A875-98015D015E1D}"_guid;
    static constexpr GUID iid = "{B40CE7EB-CBDC-4087-A1F2-535958F44587}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

protected:
    void OnDestroy() override;

private:
    void OnPushGift(const ZRPushedGift& gift);
    void ProcessPending();
    void ShowLatest();
    // The scroll position at which the first `rows` rows end at the bottom of the list.
    int32_t EndOf(int32_t rows) const;

    ComPtr<IQVListView> m_list;
    ZRRowList<ZRPushedGift, ZRGiftMsgItem> m_rows;
    std::deque<ZRPushedGift> m_pending;
    ZRGiftScreenAnimation m_scroll{[this] { ProcessPending(); }};
    ExtensionPtr<IZRGiftEvt> m_giftEvents;
};
