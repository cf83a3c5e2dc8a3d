#include "ZRMain_old/App/Plugin/Profile/ZRProfileCtrl.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/StandFor.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Net.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/ActivityWindow.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/ZRGlobals.h"

struct ZRProfileCtrl::Step
{
    std::u16string_view textKey;
    HRESULT (IZRVipAction::*act)(IZRActionEvt* callback);
    bool isLeaving;
};

ZRProfileCtrl::ZRProfileCtrl()
{
    m_waitingEvents->OnWaitingList = [this](bool) { UpdateSeatButton(); };
    m_processEvents->OnSelfVipSeatChange = [this](IZRSeat*, IZRSeat*) { UpdateSeatButton(); };
    m_processEvents->OnHostChanged = [this](IZRDatingProcess*, IZRUser*) { UpdateSeatButton(); };
    m_actionEvents->OnActionResult = [this](IZRAction*, int32_t action, uint32_t code, std::u16string_view)
    { OnActionResult(action, code); };
    m_giftEvents->OnFinanceChange = [this](uint32_t balance) { OnFinanceChange(balance); };
    m_activityEvents->OnNew = [this](int32_t, std::u16string_view id)
    { m_hasRechargeActivity |= id == ZRGlobals::chargeActivityId; };
}

HRESULT ZRProfileCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:Profile.xml|ProfileCtrl", parent)))
        return E_FAIL;
    m_seatButton = Find<IQVButton>(u"UpDownSeat");
    if (!m_seatButton)
        return E_FAIL;
    On(m_seatButton, QVEvent::Click, [this] { OnSeatButtonClick(); });
    if (const auto head = Find(u"head"))
        On(head, QVEvent::LeftClick,
           [this] { ZRAppUtil::ShowProfileCard(m_plugin.Lock(), ZRUtil::Core::GetSelfUid()); });

    const auto self = ZRUtil::Kernel::GetSelfUser();
    m_userInfo.SetUser(this, self);
    m_peerage.Init(this, m_plugin.Lock());
    m_guide.Init(this, m_plugin.Lock());
    if (self)
        self->ForceUpdate(ZRUserLevel::Full);

    const auto room = GetRoom();
    m_waitingEvents.SetEvtSrc(room ? room->GetWaitingList() : nullptr);
    m_processEvents.SetEvtSrc(ZRAppUtil::GetDatingProcess(m_plugin.Lock()));
    UpdateSeatButton();
    BindBalance();
    return S_OK;
}

// --- The seat button

const ZRProfileCtrl::Step& ZRProfileCtrl::GetNextStep() const
{
    static constexpr Step join = {u"UpSeat", &IZRVipAction::JoinWaiting, false};
    static constexpr Step stopWaiting = {u"LeaveWaiting", &IZRVipAction::QuitWaiting, true};
    static constexpr Step leaveSeat = {u"LeaveDating", &IZRVipAction::QuitVip, true};

    const auto room = GetRoom();
    const uint64_t self = ZRUtil::Core::GetSelfUid();
    if (ZRUtil::Kernel::IsSelfHost(room))
        return join;
    if (ZRUtil::Kernel::IsUserInWaitingList(self, room))
        return stopWaiting;
    return ZRUtil::Kernel::IsUserOnSeat(self, room) ? leaveSeat : join;
}

void ZRProfileCtrl::UpdateSeatButton()
{
    const Step& step = GetNextStep();
    StandFor(m_seatButton, std::hash<std::u16string_view>()(step.textKey));
    m_seatButton->SetStyle(step.isLeaving ? u"SecondaryButton" : u"PrimaryButton");
    m_seatButton->SetText(KZLoadString(step.textKey));
    m_seatButton->SetEnabled(!ZRUtil::Kernel::IsSelfHost(GetRoom()));
}

void ZRProfileCtrl::OnSeatButtonClick()
{
    const ComPtr<IQVElement> held = this;
    const Step& step = GetNextStep();
    // While the question stands, the host may bring the user up or take him off.
    if (step.isLeaving && (!ConfirmLeaving() || &step != &GetNextStep()))
        return;
    const auto date = ZRAppUtil::GetDatingProcess(m_plugin.Lock());
    const auto action = date ? date->GetVipAction() : nullptr;
    if (action && SUCCEEDED((action->*step.act)(m_actionEvents)))
        m_asking = WaitWith({m_seatButton});
    else
        ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(m_plugin.Lock()), u"SendNetworkDataFail");
}

bool ZRProfileCtrl::ConfirmLeaving()
{
    return ZRUtil::Confirm(ZRAppUtil::GetMainWnd(m_plugin.Lock()), KZLoadString(u"DoYouReallyLeave"));
}

void ZRProfileCtrl::OnActionResult(int32_t action, uint32_t code)
{
    m_asking.reset();
    if (action == IZRVipAction::JoinWaitingId && code == ErrorCode::WaitingListFull)
        ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(m_plugin.Lock()), u"WaitingListFull");
}

// --- The balance

void ZRProfileCtrl::BindBalance()
{
    ShowCurrency();
    On(Find(u"buyfinance"), QVEvent::Click, [this] { OnBuyFinanceClick(); });
    if (const auto gifts = Util::Core::GetService<IZRGift>())
    {
        m_giftEvents.SetEvtSrc(gifts);
        gifts->RequestBalance();
    }
}

void ZRProfileCtrl::ShowCurrency()
{
    if (const auto currency = Find<IQVText>(u"currency"))
        currency->SetText(ZRPaySwitch::GetCurrencyName());
}

void ZRProfileCtrl::OnFinanceChange(uint32_t balance)
{
    if (const auto text = Find<IQVText>(u"financeText"))
        text->SetText(Util::Text::FromNumber(balance));
    ShowCurrency();
    // The profile shows how much was spent, so it is fetched again.
    if (const auto users = Util::Core::GetService<IZRUserMgr>())
        users->RequestUpdate(ZRUtil::Core::GetSelfUid(), ZRUserLevel::Brief);
}

void ZRProfileCtrl::OnBuyFinanceClick()
{
    const auto plugin = m_plugin.Lock();
    if (!ZRUtil::Net::IsConnected())
        ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(plugin), u"NetworkError_Text");
    else if (m_hasRechargeActivity)
        ZRUtil::OpenActivityWindow(plugin,
                                   {.id = "charge_v2_Window",
                                    .title = KZLoadString(u"RechargeActivity"),
                                    .url = KZLoadString(u"URL_Recharge") + u"/lirio_recharge_v2?from=vqpc",
                                    .width = 660,
                                    .height = 582});
    else if (const auto payWindow = Util::Core::GetService<IZRPayWindowMgr>())
        payWindow->ShowPayWindow(ZRPayPage::Default);
}
