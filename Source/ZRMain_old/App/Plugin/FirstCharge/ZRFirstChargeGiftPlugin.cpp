#include "ZRMain_old/App/Plugin/FirstCharge/ZRFirstChargeGiftPlugin.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Env.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/Adore/ZRAdoreMsgBox.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
// True once for each account, for as long as the host keeps its store.
bool TakeFirstShowing()
{
    return Util::Core::GetService<IZRKeyValueDB>() && !ZRUtil::Env::GetAutoTest() &&
           ZRUtil::Core::IsFirstTime(ZRGift::GetAccountDomain(u"ZRFirstChargeGiftPlugin"), "HasShown");
}
} // namespace

ZRFirstChargeGiftPlugin::ZRFirstChargeGiftPlugin()
{
    // The event also says "no right" when the question has failed. The manager still has the last answer, so
    // that the offer is not taken back.
    m_offerEvents->OnRightGet = [this](IZRFirstChargeMgr* offer, bool) { OnRightGet(offer->GetGiftRight()); };
    m_offerEvents->OnChargeRight = [this](IZRFirstChargeMgr*, bool buy, uint32_t code)
    { OnChargeRight(buy, code); };
    m_window.onGone = [this](auto) { RemoveShades(); };
}

void ZRFirstChargeGiftPlugin::OnInit()
{
    const auto panel = GetPluginCenter()->GetRegion(ZRRegion::Profile);
    m_entry = panel ? panel->FindByName(u"firstChargeGift") : nullptr;
    if (!m_entry)
        return;
    m_listener.On(m_entry, QVEvent::Click, [this] { ShowFirstChargeGift(); });
    // The offer's window is hidden while the user is in the hall, as its shades are.
    m_hall.Start(this,
                 [this](bool isInHall)
                 {
                     m_isInHall = isInHall;
                     if (const auto window = m_window.Get())
                         isInHall ? window->Hide() : window->Show();
                 });
    if (const auto offer = GetFirstChargeMgr())
    {
        m_offerEvents.SetEvtSrc(offer);
        offer->RequestGiftRight();
    }
}

void ZRFirstChargeGiftPlugin::OnUninit()
{
    m_tasks.RevokeAll();
    m_offerEvents.ResetEvtSrc();
    // The pay window has gone with the room. That is no decision of the user about the offer.
    if (const auto offer = GetFirstChargeMgr())
        offer->ForgetPayPage();
    m_listener.LeaveAll();
    m_hall.Stop();
    RemoveShades();
    m_entry = nullptr;
}

ComPtr<IZRFirstChargeMgr> ZRFirstChargeGiftPlugin::GetFirstChargeMgr()
{
    return Util::Core::GetService<IZRFirstChargeMgr>();
}

// --- Entry and window

void ZRFirstChargeGiftPlugin::OnRightGet(bool hasRight)
{
    m_hasRight = hasRight;
    GetPluginCenter()->SetEntranceState(ZRPluginKey::FirstChargeGift, hasRight);
    UpdateEntry();
    if (hasRight)
        return;
    m_waitsForGuide = false;
    m_window.Close();
}

void ZRFirstChargeGiftPlugin::UpdateEntry()
{
    if (m_entry)
        m_entry->SetHidden(!m_hasRight);
    if (m_hasRight && TakeFirstShowing())
        OpenOffer(!m_isInHall);
}

void ZRFirstChargeGiftPlugin::OpenOffer(bool isSeen)
{
    const auto center = GetPluginCenter();
    const auto offer = GetFirstChargeMgr();
    // The banner of an old recharge page may still lead here.
    if (!center || m_waitsForGuide || (offer && !offer->GetGiftRight()))
        return;
    if (const auto guide = center->GetRegion(ZRRegion::NewbieGuide); guide && !guide->IsHidden())
        m_waitsForGuide = true;
    else if (const auto window = m_window.Open(this, [this] { return BuildWindow(); }); window && isSeen)
        window->Show();
    if (offer)
        offer->OnOfferShown();
}

bool ZRFirstChargeGiftPlugin::ResumeAfterNewbieGuide()
{
    if (!std::exchange(m_waitsForGuide, false))
        return false;
    ShowFirstChargeGift();
    return true;
}

ComPtr<ZRFirstChargeGiftWnd> ZRFirstChargeGiftPlugin::BuildWindow()
{
    const auto center = GetPluginCenter();
    const auto window = Make<ZRFirstChargeGiftWnd>();
    if (FAILED(window->Create(center->GetMainWnd())))
        return nullptr;
    const ComPtr<IQVElement> grounds[] = {center->GetMainWnd(), center->GetRegion(ZRRegion::MainFrame)};
    for (const auto& ground : grounds)
        if (const auto shade = Util::QV::CreateElementByXtml(
                u"platformxtml:FirstChargeGift.xml|FirstChargeGiftFrame", ground))
            m_shades.push_back(shade);
    return window;
}

void ZRFirstChargeGiftPlugin::RemoveShades()
{
    for (const auto& shade : std::exchange(m_shades, {}))
        shade->Destroy();
}

// --- How a purchase ended

void ZRFirstChargeGiftPlugin::OnChargeRight(bool buy, uint32_t code)
{
    if (buy && !code)
        OnBought();
    // If the balance is too low, the recharge page opens and says so.
    else if (buy && code != ErrorCode::BalanceTooLow)
        m_tasks.Post(0, &ZRFirstChargeGiftPlugin::ShowFailure);
}

void ZRFirstChargeGiftPlugin::OnBought()
{
    constexpr uint32_t tipTime = 3000;
    if (const auto tip = Make<ZRVipSeatAdoreMsgBox>();
        SUCCEEDED(tip->ShowText(KZLoadString(u"FirstChargeGift_Bought"), tipTime)))
    {
        tip->SetOwner(ZRAppUtil::GetMainWnd(this));
        tip->Show(false);
    }
    if (const auto gifts = Util::Core::GetService<IZRGift>())
    {
        gifts->RequestGiftList();
        gifts->RequestBalance();
    }
}

void ZRFirstChargeGiftPlugin::ShowFailure()
{
    ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(this), u"FirstChargeGift_Failed");
}
