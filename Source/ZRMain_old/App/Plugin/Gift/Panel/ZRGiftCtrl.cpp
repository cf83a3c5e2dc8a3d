#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCtrl.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Wait.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Report.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Include/IZRActivityLayerPlugin.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCountPage.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCtrlLogic.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftPage.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRSendToPage.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
constexpr struct
{
    std::u16string_view button;
    std::u16string_view page;
} selectors[] = {{u"Gift", u"GiftListContainer"}, {u"SendTo", u"SendToList"}, {u"Count", u"CountList"}};

// Empty if the code has no text of its own.
std::u16string DescribeRefusal(uint32_t code)
{
    switch (code)
    {
    case ErrorCode::BalanceTooLow: return KZLoadString(u"InsufficientBalanceTip");
    case ErrorCode::StockTooLow: return KZLoadString(u"StockTooLow");
    case ErrorCode::NetworkError: return KZLoadString(u"NetworkError_Text");
    default: return {};
    }
}

// The page keeps its own margins as a distance from the button, and stays there when the window is resized.
void PlaceOver(IQVElement& page, const IQVElement& button)
{
    const RECT around = page.GetParent()->GetRectInWindow();
    const RECT below = button.GetRectInWindow();
    const RECT own = page.GetMargins();
    page.SetMargins(own.left + below.left - around.left, 0, 0, own.bottom + around.bottom - below.top);
}

bool IsWithin(ComPtr<IQVElement> element, const IQVElement* ancestor)
{
    while (element && element.Get() != ancestor)
        element = element->GetParent();
    return element;
}
} // namespace

// The pop-up is built for each opening, its pages when first shown: levels and seats may have changed.
struct ZRGiftCtrl::Popup
{
    ~Popup() { panel->Destroy(); }

    ComPtr<IQVElement> panel;
    CKZTimerCallbackPtr flowerTimer;
    std::optional<ZRGiftPage> gifts;
    std::optional<ZRGiftCountPage> counts;
    std::optional<ZRSendToPage> receivers;
    QVListener listener;
};

ZRGiftCtrl::ZRGiftCtrl() : m_gifts(Util::Core::GetService<IZRGift>())
{
    m_giftEvents->OnGetGiftList = [this](const std::vector<ZRGiftInfo>& gifts, uint32_t defaultGiftId)
    { OnGetGiftList(gifts, defaultGiftId); };
    m_giftEvents->OnGiftChange = [this](uint32_t giftId, uint32_t stock, uint32_t onlineTime)
    { ChangeShelf([&] { m_shelf.SetStock(giftId, stock, onlineTime); }); };
    m_giftEvents->OnSendGift = [this](uint32_t, uint32_t code, std::u16string_view message)
    { OnSendGift(code, message); };
}

ZRGiftCtrl::~ZRGiftCtrl() = default;

HRESULT ZRGiftCtrl::Create(IQVElement* parent, IKZData*)
{
    if (!parent || FAILED(LoadLayout(u"platformxtml_old:Gift.xml|GiftCtrl", parent)))
        return E_FAIL;
    m_giftButton = Find<IQVPushButton>(u"Gift");
    m_sendToButton = Find<IQVPushButton>(u"SendTo");
    m_countButton = Find<IQVPushButton>(u"Count");
    m_giveAwayButton = Find<IQVButton>(u"GiveAway");
    if (!m_giftButton || !m_sendToButton || !m_countButton || !m_giveAwayButton)
        return E_FAIL;
    for (IQVPushButton* const button : {m_giftButton.Get(), m_sendToButton.Get(), m_countButton.Get()})
        On(button, QVEvent::PushedChange, [this, button] { OnPushed(button); });
    On(m_giveAwayButton, QVEvent::Click, [this] { OnGiveAwayClick(); });
    UpdateGiveAwayState();
    SetLogic(Make<ZRGiftCtrlLogic>());

    if (m_gifts)
    {
        m_giftEvents.SetEvtSrc(m_gifts);
        m_gifts->RequestGiftList();
        m_gifts->RequestGiftConfig();
    }
    return S_OK;
}

void ZRGiftCtrl::OnDestroy()
{
    m_giftEvents.ResetEvtSrc();
    m_tasks.RevokeAll();
    m_icons.Stop();
    m_popup.reset();
    SetLogic(nullptr);
}

// --- The pop-up

void ZRGiftCtrl::OnPushed(IQVPushButton* button)
{
    if (!button->IsPushed())
        return ShowPage(nullptr);
    // Free flowers are always given all at once, so there is no count to choose.
    if (button == m_countButton && m_giftId == FreeFlowerGiftId)
        return button->SetPushed(false);
    if (button == m_sendToButton && ZRSendToPage::GetReceivers(ZRAppUtil::GetRoom(m_plugin.Lock())).empty())
        return ShowPage(nullptr);
    ShowPage(button);
}

void ZRGiftCtrl::ShowPage(IQVPushButton* button)
{
    if (!button)
        m_popup.reset();
    else if (!m_popup)
        OpenPopup();
    for (const auto& selector : selectors)
    {
        const auto each = Find<IQVPushButton>(selector.button);
        each->SetPushed(m_popup && each == button);
        if (!m_popup)
            continue;
        const auto page = m_popup->panel->FindByName(selector.page);
        page->SetHidden(each != button);
        if (each == button)
            FillPage(button, page);
    }
}

void ZRGiftCtrl::OpenPopup()
{
    const auto parent = GetPopupParent();
    const auto panel =
        parent ? Util::QV::CreateElementByXtml(u"platformxtml_old:Gift.xml|SelectPanel", parent) : nullptr;
    if (!panel)
        return;
    for (const auto name : {u"GiftListContainer", u"GiftList", u"FreeGiftTip", u"CountList", u"SendToList"})
        if (!panel->FindByName(name))
            return panel->Destroy();
    for (const auto& selector : selectors)
        PlaceOver(*panel->FindByName(selector.page), *Find(selector.button));

    const auto tick = [this](uint32_t)
    {
        FollowFlower();
        if (m_popup->gifts)
            m_popup->gifts->ShowFlower();
    };
    m_popup.reset(new Popup{panel, CKZTimerCallbackPtr(tick)});
    m_popup->flowerTimer.SetInterval(1000);
    m_popup->listener.OnMessage(ZRAppUtil::GetMainWnd(m_plugin.Lock()), QVMsg::LeftDown,
                                [this](IQVElement* pressed, QVMessage&)
                                {
                                    if (!IsWithin(pressed, this) && !IsWithin(pressed, m_popup->panel))
                                        ShowPage(nullptr);
                                });
    m_popup->listener.OnMessage(GetOwnerWin(), QVMsg::KeyDown,
                                [this](QVMessage& message)
                                {
                                    if (message.key == QVKey::Escape)
                                        ShowPage(nullptr);
                                });
    FollowFlower();
    if (m_gifts)
        m_gifts->RequestGiftList();
}

void ZRGiftCtrl::FillPage(IQVPushButton* button, IQVElement* page)
{
    const auto thenClose = [this](auto take)
    {
        return [this, take](const auto& choice)
        {
            take(choice);
            ShowPage(nullptr);
        };
    };
    if (button == m_giftButton && !m_popup->gifts)
        m_popup->gifts.emplace(page, m_shelf, m_icons,
                               thenClose([this](uint32_t giftId) { SetGift(*m_shelf.Find(giftId)); }));
    else if (button == m_countButton && !m_popup->counts)
        m_popup->counts.emplace(page, m_gifts, m_giftId,
                                thenClose([this](uint32_t count) { SetCount(m_chosenCount = count); }));
    else if (button == m_sendToButton && !m_popup->receivers)
        m_popup->receivers.emplace(page, ZRAppUtil::GetRoom(m_plugin.Lock()),
                                   thenClose([this](const std::u16string& label) { SetReceiver(label); }));
}

// The pop-up lies over the activity layers, if there are any.
ComPtr<IQVElement> ZRGiftCtrl::GetPopupParent() const
{
    const auto plugin = m_plugin.Lock();
    const auto layers = ZRAppUtil::GetPlugin<IZRActivityLayerPlugin>(plugin, ZRPluginKey::ActivityLayer);
    if (const auto frame = layers ? layers->GetContentFrame() : nullptr)
        return frame;
    const auto center = plugin ? plugin->GetPluginCenter() : nullptr;
    return center ? center->GetRegion(ZRRegion::MainFrame) : nullptr;
}

// --- What the server says of the gifts

void ZRGiftCtrl::OnGetGiftList(const std::vector<ZRGiftInfo>& gifts, uint32_t defaultGiftId)
{
    ChangeShelf([&] { m_shelf.SetGifts(gifts); });
    constexpr uint32_t firstGiftId = 1;
    for (const uint32_t giftId : {defaultGiftId, firstGiftId})
        if (const ZRGiftInfo* const gift = m_giftId ? nullptr : m_shelf.Find(giftId))
            SetGift(*gift);
    m_icons.Fetch(gifts);
}

void ZRGiftCtrl::ChangeShelf(const std::function<void()>& change)
{
    const uint64_t price = m_shelf.GetPrice(m_giftId, m_count);
    change();
    // Whoever gives away owned gifts, click by click, does not mean to buy more when the last one has gone.
    if (m_shelf.GetPrice(m_giftId, m_count) > price)
    {
        constexpr uint64_t slowestDoubleClick = 500;
        m_pause = WaitWith({m_giveAwayButton});
        m_pauseEnd.SetTimeout(slowestDoubleClick);
    }
    FollowFlower();
    if (m_popup && m_popup->gifts)
        m_popup->gifts->ShowGifts();
}

void ZRGiftCtrl::OnPicture()
{
    if (const ZRGiftInfo* const gift = m_shelf.Find(m_giftId))
        m_giftButton->SetImage(m_icons.Get(*gift));
    if (m_popup && m_popup->gifts)
        m_popup->gifts->ShowPictures();
}

// --- The choice

void ZRGiftCtrl::SetGift(const ZRGiftInfo& gift)
{
    m_giftId = gift.giftId;
    m_giftButton->SetText(gift.name);
    m_giftButton->SetImage(m_icons.Get(gift));
    SetCount(m_chosenCount);
    FollowFlower();
    UpdateGiveAwayState();
}

void ZRGiftCtrl::SetCount(uint32_t count)
{
    m_count = count;
    m_countButton->SetText(Format(KZLoadString(u"GiftCount"), count));
    UpdateGiveAwayState();
}

void ZRGiftCtrl::SetReceiver(std::u16string_view label)
{
    m_receiver = label;
    m_sendToButton->SetText(label);
    UpdateGiveAwayState();
}

void ZRGiftCtrl::FollowFlower()
{
    if (const ZRGiftInfo* const flower = m_giftId == FreeFlowerGiftId ? m_shelf.Find(m_giftId) : nullptr)
        SetCount(uint32_t(m_shelf.CountHeld(*flower)));
}

void ZRGiftCtrl::UpdateGiveAwayState()
{
    m_giveAwayButton->SetEnabled(m_giftId && m_count && !m_receiver.empty());
}

// --- Sending

void ZRGiftCtrl::OnGiveAwayClick()
{
    using namespace ZRUtil::Kernel;
    const ComPtr<IQVElement> held = this;
    if (m_countButton->IsPushed() && !m_popup->counts->TakeTyped())
        return;
    const auto plugin = m_plugin.Lock();
    const auto room = ZRAppUtil::GetRoom(plugin);
    const auto receivers = ZRSendToPage::GetReceivers(room);
    const auto receiver = std::ranges::find(receivers, m_receiver, &ZRGiftReceiver::label);
    if (receiver == receivers.end())
    {
        m_receiver.clear();
        UpdateGiveAwayState();
        return ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(plugin), u"NoVipHere");
    }

    const auto self = GetSelfUser();
    const ZRGiftOrder order{.roomId = room->GetId(),
                            .receiverId = receiver->user->GetUid(),
                            .giftId = m_giftId,
                            .count = m_count,
                            .sender = self ? self->GetNick() : u"",
                            .receiver = m_receiver};
    const bool isRefused = m_gifts && !m_gifts->SendGift(order);
    ZRUtil::Report::ReportInRoom(u"click", u"sentgift", room, GetUserRoomRole(order.receiverId, room));
    if (isRefused)
        return ShowRefusal(ErrorCode::NetworkError);
    // Until the answer comes, the next click must not count on the same gifts.
    ChangeShelf([&] { m_shelf.Take(order.giftId, order.count); });
}

void ZRGiftCtrl::OnSendGift(uint32_t code, std::u16string_view message)
{
    if (code == ErrorCode::Success)
        return;
    m_gifts->RequestGiftList(); // puts the gift back on the shelf
    if (DescribeRefusal(code).empty())
        Util::Log::Write(Util::Log::Failure, u"ZRGiftCtrl", u"error code = %d, error msg %s", code, message);
    // Posted, because the service's other listeners must not wait for a message box.
    m_tasks.Post(0, &ZRGiftCtrl::ShowRefusal, code);
}

void ZRGiftCtrl::ShowRefusal(uint32_t code)
{
    // On a slow connection, several quick clicks are refused together. One box is enough.
    if (code == m_shownRefusal)
        return;
    const bool lacksMoney = code == ErrorCode::BalanceTooLow;
    const std::u16string text = DescribeRefusal(code);
    const uint32_t shownBelow = std::exchange(m_shownRefusal, code);
    const int32_t answer = ZRUtil::ShowMessageBox(
        ZRAppUtil::GetMainWnd(m_plugin.Lock()), text.empty() ? KZLoadString(u"SendGiftError_Text") : text,
        KZLoadString(lacksMoney ? u"CANCEL" : u"OK"), lacksMoney ? KZLoadString(u"Recharge") : u"");
    m_shownRefusal = shownBelow;
    if (!lacksMoney || IsDestroyed())
        return;
    if (answer != MessageBoxResult::SecondButton)
        m_gifts->RequestBalance();
    else if (const auto payWindow = Util::Core::GetService<IZRPayWindowMgr>())
        payWindow->ShowPayWindow(ZRPayPage::Default);
}
