#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod/Base/Util/Question.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"

// The server says whether the user has the right to the pack, and takes the decision. In between lies the
// recharge page. It cannot tell whether the user has recharged: that shows by how the balance has grown while
// the page was open.
//
//     the page        closed, or replaced after a recharge    replaced without one
//     Sells           the pack is bought                      nothing
//     Advertises      after a recharge, the pack is given up  nothing
//
// A page loses this meaning when it ends, and with any decision.
class ZRFirstChargeMgr : public ComClass<IZRFirstChargeMgr, IKZComponent, IEventSrcImpl<IZRFirstChargeMgrEvt>>
{
public:
    static constexpr GUID clsid = "{3F4FBF5E-902A-44A9-A290-DE65BF704968}"_guid;

    void RequestGiftRight() override;
    bool GetGiftRight() override { return m_hasRight && !m_isDeciding; }

    void OnOfferShown() override;
    void GiveUpFirstCharge() override { Decide(Decision::GiveUp); }
    void BuyFirstChargeGift() override;

    bool OnPayPageShown(ZRPayPage page) override;
    void OnPayWindowClosed() override;
    void ForgetPayPage() override
    {
        m_pageNews.Renew();
        BeginPage(Page::Silent);
    }
    void OnReward() override { ForgetBalance(); }
    HRESULT Uninit() override;

private:
    enum class Decision
    {
        GiveUp,
        Buy,
        BuyAfterRecharge // with too few beans, the recharge page does not open again
    };
    // What the recharge page says of the pack.
    enum class Page
    {
        Silent,
        Advertises,
        Sells
    };

    void OnRecvReply_GetUserLabel(const ZRReply& reply, const mavu::love::GetUserLabelRsp& answer);
    void Decide(Decision decision);
    void OnRecvReply_FirstChargeGift(Decision decision, const ZRReply& reply);
    void OnTimeOut(uint32_t command);

    void BeginPage(Page page);
    void LeavePage();
    void ForgetBalance();
    void AskBalance(std::function<void(const ZRReply& reply, uint32_t balance)> onAnswer);

    bool m_hasRight = false;
    bool m_isDeciding = false;
    Page m_page = Page::Silent;
    // The balance when the page came. No value while it is not known, or when something else than a recharge
    // has raised it.
    std::optional<uint32_t> m_balanceBefore;
    // True until the balance has come that tells whether the user recharged on the last page.
    bool m_awaitsBalance = false;

    ZRQuestion m_right;
    ZRNews m_pageNews; // renewed when the user turns to another page, or leaves the room
    ZRNews m_balanceNews;
    ZRRequests m_requests;
    AsyncTask::ScopedRunnableMethodFactory<ZRFirstChargeMgr> m_unsent{this};
};
