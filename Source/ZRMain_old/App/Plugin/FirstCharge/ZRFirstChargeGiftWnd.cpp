#include "ZRMain_old/App/Plugin/FirstCharge/ZRFirstChargeGiftWnd.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Gui/IQVText.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

HRESULT ZRFirstChargeGiftWnd::Create(IQVElement* owner, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:FirstChargeGift.xml|FirstChargeGiftWindow", owner)))
        return E_FAIL;
    On(Find(u"closeBtn"), QVEvent::Click, [this] { Close(); });
    On(Find(u"giveUpBtn"), QVEvent::Click, [this] { Decide(&IZRFirstChargeMgr::GiveUpFirstCharge); });
    On(Find(u"buyBtn"), QVEvent::Click, [this] { Decide(&IZRFirstChargeMgr::BuyFirstChargeGift); });
    ShowPrice();
    // At a first visit the offer may open before the pay switch, which chooses the currency, has its answer.
    // A new balance follows that answer.
    m_giftEvents->OnFinanceChange = [this](uint32_t) { ShowPrice(); };
    m_giftEvents.SetEvtSrc(Util::Core::GetService<IZRGift>());
    return S_OK;
}

void ZRFirstChargeGiftWnd::ShowPrice()
{
    if (const auto price = Find<IQVText>(u"packPrice"))
        price->SetText(Format(ZRPaySwitch::LoadCurrencyText(u"GiftListPriceFmt"), FirstChargePackPrice));
}

void ZRFirstChargeGiftWnd::Decide(void (IZRFirstChargeMgr::*decision)())
{
    Close();
    if (const auto offer = Util::Core::GetService<IZRFirstChargeMgr>())
        (offer.Get()->*decision)();
}
