#include "ZRMain_old/App/Plugin/FirstCharge/ZRFirstChargeGiftWnd.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Gui/Keys.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

namespace
{
constexpr uint32_t packPrice = 30;
}

HRESULT ZRFirstChargeGiftWnd::Create(IQVElement* owner, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:FirstChargeGift.xml|FirstChargeGiftWindow", owner)))
        return E_FAIL;
    On(Find(u"closeBtn"), QVEvent::Click, [this] { Close(); });
    On(Find(u"giveUpBtn"), QVEvent::Click, [this] { GiveUp(); });
    On(Find(u"buyBtn"), QVEvent::Click, [this] { Buy(); });
    ShowPrice();
    // At a first visit the offer is there before the pay switch has answered. A balance follows that answer.
    m_giftEvents->OnFinanceChange = [this](uint32_t) { ShowPrice(); };
    m_giftEvents.SetEvtSrc(Util::Core::GetService<IZRGift>());
    return S_OK;
}

void ZRFirstChargeGiftWnd::ShowPrice()
{
    if (const auto price = Find<IQVText>(u"packPrice"))
        price->SetText(Format(ZRPaySwitch::LoadCurrencyText(u"GiftListPriceFmt"), packPrice));
}

void ZRFirstChargeGiftWnd::OnMessage(IQVElement*, QVMessage& message)
{
    if (message.number == QVMsg::KeyDown && message.key == QVKey::Escape)
        Close();
}

void ZRFirstChargeGiftWnd::GiveUp()
{
    if (const auto offer = Util::Core::GetService<IZRFirstChargeMgr>())
        offer->GiveUpFirstCharge();
    Close();
}

void ZRFirstChargeGiftWnd::Buy()
{
    const auto gifts = Util::Core::GetService<IZRGift>();
    const uint32_t balance = gifts ? gifts->GetBalance() : 0;
    if (gifts)
        gifts->RequestBalance();
    Close();
    if (balance < packPrice)
    {
        if (const auto payWindow = Util::Core::GetService<IZRPayWindowMgr>())
            payWindow->ShowPayWindow(ZRPayPage::List);
    }
    else if (const auto offer = Util::Core::GetService<IZRFirstChargeMgr>())
        offer->BuyFirstChargeGift();
}
