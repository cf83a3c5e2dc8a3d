#include "ZRMain_old/App/Plugin/FirstCharge/ZRFirstChargeMgr.h"

#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/activity.pb.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "VUdod_old/Protocol/user.pb.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

using namespace mavu::love;

namespace
{
constexpr char16_t tag[] = u"ZRFirstChargeMgr";

void OpenPageForPack()
{
    if (const auto payWindow = Util::Core::GetService<IZRPayWindowMgr>())
        payWindow->ShowPayWindow(ZRPayPage::List);
}
} // namespace

HRESULT ZRFirstChargeMgr::Uninit()
{
    m_requests.Forget();
    m_unsent.RevokeAll();
    m_right.Forget();
    return S_OK;
}

// --- The right

void ZRFirstChargeMgr::RequestGiftRight()
{
    GetUserLabelReq request;
    request.set_uid(ZRUtil::Core::GetSelfUid());
    if (!m_right.Ask(Command::GetUserLabel, request,
                     [this](const ZRReply& reply, const GetUserLabelRsp& answer)
                     { OnRecvReply_GetUserLabel(reply, answer); }))
        Util::Log::Write(Util::Log::Failure, tag, u"CMD_GET_USER_LABEL Send Fail!");
}

void ZRFirstChargeMgr::OnRecvReply_GetUserLabel(const ZRReply& reply, const GetUserLabelRsp& answer)
{
    const uint32_t code = reply.ServerCode();
    if (code == ErrorCode::TimeOut)
        return OnTimeOut(Command::GetUserLabel);
    if (code)
        Util::Log::Write(Util::Log::Failure, tag, u"GetUserLabel errorno %d", code);
    else if (answer.has_user_label())
        m_hasRight = answer.user_label().has_first_charge_right();
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, !code && GetGiftRight());
}

void ZRFirstChargeMgr::OnTimeOut(uint32_t command)
{
    Util::Log::Write(Util::Log::Failure, tag, u"GetUserLabel cmd %u timeout", command);
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, false);
}

// --- The decision

void ZRFirstChargeMgr::OnOfferShown()
{
    m_right.Renew();
    if (m_page == Page::Advertises)
        ForgetBalance();
}

void ZRFirstChargeMgr::BuyFirstChargeGift()
{
    const auto gifts = Util::Core::GetService<IZRGift>();
    const bool isTooPoor = gifts && gifts->IsBalanceBelow(FirstChargePackPrice);
    if (gifts)
        gifts->RequestBalance();
    // If a recharge page is open or was just left, the user may have recharged: then the server has to
    // decide.
    if (isTooPoor && m_page == Page::Silent && !m_awaitsBalance)
        return OpenPageForPack();
    Decide(Decision::Buy);
}

void ZRFirstChargeMgr::Decide(Decision decision)
{
    const bool isOnSale = m_page == Page::Sells;
    ForgetPayPage();
    // The page that sells the pack does not hear of the decision, so it is closed.
    if (const auto payWindow = Util::Core::GetService<IZRPayWindowMgr>(); payWindow && isOnSale)
        payWindow->ClosePayWindow();
    m_right.Renew();
    if (std::exchange(m_isDeciding, true))
        return;
    FirstChargeGiftReq request;
    ZRGift::FillPayAccount(request);
    request.set_give_up(decision == Decision::GiveUp);
    if (!m_requests.Send(Command::FirstChargeGift, request,
                         [=, this](const ZRReply& reply) { OnRecvReply_FirstChargeGift(decision, reply); }))
    {
        Util::Log::Write(Util::Log::Failure, tag, u"CMD_FIRST_CHARGE_GIFT Send Fail!");
        m_unsent.Post(0, &ZRFirstChargeMgr::OnRecvReply_FirstChargeGift, decision,
                      ZRReply{.code = ErrorCode::NetworkError});
    }
    // The entrance to the offer is hidden at once, and comes back if the server refuses.
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, false);
}

void ZRFirstChargeMgr::OnRecvReply_FirstChargeGift(Decision decision, const ZRReply& reply)
{
    m_isDeciding = false;
    if (reply.code == ErrorCode::TimeOut)
    {
        // The pack may have been bought. It is not offered again until the server has answered.
        m_hasRight = false;
        RequestGiftRight();
        if (const auto gifts = Util::Core::GetService<IZRGift>())
        {
            gifts->RequestGiftList();
            gifts->RequestBalance();
        }
        return OnTimeOut(Command::FirstChargeGift);
    }
    if (reply.code)
        Util::Log::Write(Util::Log::Failure, tag, u"FirstChargeGift errorno %d", reply.code);
    else
        m_hasRight = false;
    m_right.Renew();
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, GetGiftRight());
    Fire(&IZRFirstChargeMgrEvt::OnChargeRight, this, decision != Decision::GiveUp, reply.code);
    // With too few beans, the user can recharge, unless another page was opened or the room was left.
    if (reply.code == ErrorCode::BalanceTooLow && decision == Decision::Buy && !m_pageNews.IsOvertaken(reply))
        OpenPageForPack();
}

// --- The recharge page

bool ZRFirstChargeMgr::OnPayPageShown(ZRPayPage page)
{
    m_pageNews.Renew();
    // The pack may be bought by leaving the page, so the next one does not advertise it.
    const bool mayBuy = m_page == Page::Sells && page != ZRPayPage::List;
    if (mayBuy)
        LeavePage();
    const bool isOffered = page == ZRPayPage::Default && !mayBuy && GetGiftRight();
    const Page shown = page == ZRPayPage::List ? Page::Sells : isOffered ? Page::Advertises : Page::Silent;
    // A page that is opened again is not begun anew, or a recharge on it would be overlooked.
    if (shown != m_page || shown == Page::Silent)
        BeginPage(shown);
    return shown == Page::Advertises;
}

void ZRFirstChargeMgr::OnPayWindowClosed()
{
    if (m_page != Page::Sells || !GetGiftRight())
        return LeavePage();
    if (const auto gifts = Util::Core::GetService<IZRGift>())
        gifts->RequestBalance();
    Decide(Decision::BuyAfterRecharge);
}

void ZRFirstChargeMgr::BeginPage(Page page)
{
    m_page = page;
    ForgetBalance();
    if (page != Page::Silent)
        AskBalance(
            [this](const ZRReply& reply, uint32_t balance)
            {
                if (!m_balanceNews.IsOvertaken(reply))
                    m_balanceBefore = balance;
            });
}

// Users who recharged on the page have accepted what it said: to buy the pack, or to give it up.
void ZRFirstChargeMgr::LeavePage()
{
    const auto onAnswer = [this, page = m_page, before = m_balanceBefore](const ZRReply& reply, uint32_t now)
    {
        m_awaitsBalance = false;
        if (before && now > *before && !m_right.IsOvertaken(reply) && GetGiftRight())
            Decide(page == Page::Sells ? Decision::BuyAfterRecharge : Decision::GiveUp);
    };
    BeginPage(Page::Silent);
    m_awaitsBalance = true;
    AskBalance(onAnswer);
}

// After a reward, a greater balance is no longer a sign that the user has recharged on the current page.
void ZRFirstChargeMgr::ForgetBalance()
{
    m_balanceBefore.reset();
    m_balanceNews.Renew();
}

void ZRFirstChargeMgr::AskBalance(std::function<void(const ZRReply& reply, uint32_t balance)> onAnswer)
{
    m_requests.Send(Command::GetBalance, ZRGift::MakeGetBalanceReq(),
                    [onAnswer = std::move(onAnswer)](const ZRReply& reply, const GetBalanceRsp& answer)
                    {
                        if (const auto gifts = Util::Core::GetService<IZRGift>())
                            gifts->TakeBalance(reply, answer.balance());
                        if (reply.Succeeded())
                            onAnswer(reply, answer.balance());
                    });
}
