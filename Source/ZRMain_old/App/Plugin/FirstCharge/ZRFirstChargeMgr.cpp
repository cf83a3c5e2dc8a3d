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
}

HRESULT ZRFirstChargeMgr::Uninit()
{
    m_questions.Forget();
    m_decisions.Forget();
    return S_OK;
}

void ZRFirstChargeMgr::RequestGiftRight()
{
    GetUserLabelReq request;
    request.set_uid(ZRUtil::Core::GetSelfUid());
    if (!m_questions.Send(Command::GetUserLabel, request,
                          [this](const ZRReply& reply, const GetUserLabelRsp& answer)
                          { OnRecvReply_GetUserLabel(reply.ServerCode(), answer); }))
        Util::Log::Write(Util::Log::Failure, tag, u"CMD_GET_USER_LABEL Send Fail!");
}

void ZRFirstChargeMgr::OnRecvReply_GetUserLabel(uint32_t code, const GetUserLabelRsp& answer)
{
    if (code == ErrorCode::TimeOut)
        return OnTimeOut(Command::GetUserLabel);
    if (code)
        Util::Log::Write(Util::Log::Failure, tag, u"GetUserLabel errorno %d", code);
    else if (answer.has_user_label())
        m_hasRight = answer.user_label().has_first_charge_right();
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, !code && m_hasRight);
}

bool ZRFirstChargeMgr::SendFirstChargeReq(bool buy)
{
    FirstChargeGiftReq request;
    ZRGift::FillPayAccount(request);
    request.set_give_up(!buy);
    const bool isSent =
        m_decisions.Send(Command::FirstChargeGift, request,
                         [this, buy](const ZRReply& reply) { OnRecvReply_FirstChargeGift(buy, reply.code); });
    if (!isSent)
        Util::Log::Write(Util::Log::Failure, tag, u"CMD_FIRST_CHARGE_GIFT Send Fail!");
    return isSent;
}

void ZRFirstChargeMgr::OnRecvReply_FirstChargeGift(bool buy, uint32_t code)
{
    if (code == ErrorCode::TimeOut)
    {
        // The pack may have been bought.
        RequestGiftRight();
        if (const auto gifts = Util::Core::GetService<IZRGift>())
        {
            gifts->RequestGiftList();
            gifts->RequestBalance();
        }
        return OnTimeOut(Command::FirstChargeGift);
    }
    if (code)
        Util::Log::Write(Util::Log::Failure, tag, u"FirstChargeGift errorno %d", code);
    else
    {
        m_hasRight = false;
        // A late answer would bring the right back.
        m_questions.Forget();
    }
    Fire(&IZRFirstChargeMgrEvt::OnChargeRight, this, buy, code);
}

void ZRFirstChargeMgr::OnTimeOut(uint32_t command)
{
    Util::Log::Write(Util::Log::Failure, tag, u"GetUserLabel cmd %u timeout", command);
    Fire(&IZRFirstChargeMgrEvt::OnRightGet, this, false);
}
