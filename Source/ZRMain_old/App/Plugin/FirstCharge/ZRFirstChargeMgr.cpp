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
    m_rightRetry.Erase();
    return S_OK;
}

// --- The right

void ZRFirstChargeMgr::RequestGiftRight()
{
    GetUserLabelReq request;
    request.set_uid(ZRUtil::Core::GetSelfUid());
    if (!m_requests.Send(Command::GetUserLabel, request,
                         [this](const ZRReply& reply, const GetUserLabelRsp& answer)
                         { OnRecvReply_GetUserLabel(reply, answer); }))
    {
        Util::Log::Write(Util::Log::Failure, tag, u"CMD_GET_USER_LABEL Send Fail!");
        AskForRightAgain();
    }
}

// Without an answer, the offer would stay away for the whole evening.
void ZRFirstChargeMgr::AskForRightAgain() { m_rightRetry.SetTimeout(uint64_t(m_patience.Wait())); }

void ZRFirstChargeMgr::OnRecvReply_GetUserLabel(const ZRReply& reply, const GetUserLabelRsp& answer)
{
    const uint32_t code = reply.ServerCode();
    if (code == ErrorCode::TimeOut)
    {
        AskForRightAgain();
        return OnTimeOut(Command::GetUserLabel);
    }
    m_patience.Reset();
    if (code)
        Util::Log::Write(Util::Log::Failure, tag, u"GetUserLabel errorno %d", code);
    else if (answer.has_user_label() && m_decisionNews.Accept(reply))
        m_hasRight = answer.user_label().has_first_charge_right();
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, !code && GetGiftRight());
}

void ZRFirstChargeMgr::OnTimeOut(uint32_t command)
{
    Util::Log::Write(Util::Log::Failure, tag, u"GetUserLabel cmd %u timeout", command);
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, false);
}

// --- The decision

void ZRFirstChargeMgr::BuyFirstChargeGift()
{
    const auto gifts = Util::Core::GetService<IZRGift>();
    if (!gifts || gifts->GetBalance() < FirstChargePackPrice)
        return OpenPageForPack();
    gifts->RequestBalance();
    Decide(Decision::Buy);
}

void ZRFirstChargeMgr::Decide(Decision decision)
{
    ForgetPayPage();
    m_decisionNews.Renew();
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
    // The entry goes at once, and comes back when the server refuses.
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, false);
}

void ZRFirstChargeMgr::OnRecvReply_FirstChargeGift(Decision decision, const ZRReply& reply)
{
    m_isDeciding = false;
    if (reply.code == ErrorCode::TimeOut)
    {
        // The pack may have been bought. Until the server has told, it is not offered again.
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
    m_decisionNews.Renew();
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, GetGiftRight());
    Fire(&IZRFirstChargeMgrEvt::OnChargeRight, this, decision != Decision::GiveUp, reply.code);
    // Unless the user has turned to another page meanwhile, or left the room.
    if (reply.code == ErrorCode::BalanceTooLow && decision == Decision::Buy && !m_pageNews.IsOvertaken(reply))
        OpenPageForPack();
}

// --- The recharge page

bool ZRFirstChargeMgr::OnPayPageShown(ZRPayPage page)
{
    m_pageNews.Renew();
    if (m_page == Page::Sells && page != ZRPayPage::List)
        LeavePage();
    const Page shown = page == ZRPayPage::List                        ? Page::Sells
                       : page == ZRPayPage::Default && GetGiftRight() ? Page::Advertises
                                                                      : Page::Silent;
    // The same once more is still the same page to whoever has recharged on it.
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

// Whoever has recharged on it has agreed to what it said.
void ZRFirstChargeMgr::LeavePage()
{
    const auto onAnswer = [this, page = m_page, before = m_balanceBefore](const ZRReply& reply, uint32_t now)
    {
        if (before && now > *before && !m_decisionNews.IsOvertaken(reply) && GetGiftRight())
            Decide(page == Page::Sells ? Decision::BuyAfterRecharge : Decision::GiveUp);
    };
    BeginPage(Page::Silent);
    AskBalance(onAnswer);
}

// From now on, the balance tells nothing about a recharge on the page that is there.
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
