#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVButton.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Include/IZRBaseCtrl.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftIcons.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftShelf.h"

// The strip under the seats: which gift, for whom and how many, each with its page in a pop-up, and the
// button that sends. Whether a gift can be paid for, only the server says.
class ZRGiftCtrl : public ComExtension<ZRGiftCtrl, ControlBase<IZRBaseCtrl>>
{
public:
    static constexpr GUID clsid = "{2E82A445-EA31-4BB6-877E-A8C17BD7C074}"_guid;
    static constexpr GUID iid = "{ABB1879D-F699-480C-81B2-69181AA28124}"_guid;

    ZRGiftCtrl();
    ~ZRGiftCtrl() override;

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

protected:
    void OnDestroy() override;

private:
    struct Popup;

    void OnPushed(IQVPushButton* button);
    // Shows the page of that button; null closes the pop-up.
    void ShowPage(IQVPushButton* button);
    void OpenPopup();
    void FillPage(IQVPushButton* button, IQVElement* page);
    ComPtr<IQVElement> GetPopupParent() const;

    void OnGetGiftList(const std::vector<ZRGiftInfo>& gifts, uint32_t defaultGiftId);
    // Makes every change of what is on offer and in stock. If a click begins to cost more by it, the button
    // is off for a moment.
    void ChangeShelf(const std::function<void()>& change);
    void OnPicture();

    void SetGift(const ZRGiftInfo& gift);
    void SetCount(uint32_t count);
    void SetReceiver(std::u16string_view label);
    void FollowFlower();
    void UpdateGiveAwayState();

    void OnGiveAwayClick();
    void OnSendGift(uint32_t code, std::u16string_view message);
    void ShowRefusal(uint32_t code);

    WeakPtr<IZRPlugin> m_plugin;
    const ComPtr<IZRGift> m_gifts;
    ZRGiftShelf m_shelf;
    ZRGiftIcons m_icons{[this] { OnPicture(); }};

    // The chosen gift, which stays chosen after it was given.
    uint32_t m_giftId = 0;
    uint32_t m_count = 0;
    uint32_t m_chosenCount = 1; // by hand, for all gifts but the free flower
    std::u16string m_receiver;

    ComPtr<IQVPushButton> m_giftButton;
    ComPtr<IQVPushButton> m_sendToButton;
    ComPtr<IQVPushButton> m_countButton;
    ComPtr<IQVButton> m_giveAwayButton;
    std::unique_ptr<Popup> m_popup;
    uint32_t m_shownRefusal = 0;   // the code that a box is telling of
    std::shared_ptr<void> m_pause; // of the button that sends
    CKZTimerCallbackPtr m_pauseEnd{[this](uint32_t) { m_pause.reset(); }};

    EventSink<IZRGiftEvt> m_giftEvents;
    AsyncTask::ScopedRunnableMethodFactory<ZRGiftCtrl> m_tasks{this};
};
