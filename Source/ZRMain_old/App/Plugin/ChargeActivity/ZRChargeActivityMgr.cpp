#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityMgr.h"

#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/activity.pb.h"

using namespace mavu::love;

namespace
{
constexpr char16_t tag[] = u"ZRChargeActivityMgr";
constexpr uint32_t chargeActivity = 3;
} // namespace

HRESULT ZRChargeActivityMgr::Uninit()
{
    m_requests.Forget();
    return S_OK;
}

void ZRChargeActivityMgr::RequestChargeActivityInfo()
{
    GetActInfoReq request;
    request.set_act_id(chargeActivity);
    if (!m_requests.Send(Command::GetActInfo, request,
                         [this](const ZRReply& reply, const GetActInfoRsp& answer)
                         { OnRecvReply_ChargeActivityInfo(reply.code, answer.act_info()); }))
        Util::Log::Write(Util::Log::Failure, tag, u"RequestChargeActivityInfo Send Fail!");
}

void ZRChargeActivityMgr::OnRecvReply_ChargeActivityInfo(uint32_t code, const ActInfo& info)
{
    if (code == ErrorCode::TimeOut)
        Util::Log::Write(Util::Log::Failure, tag, u"Timeout, cmd=%u", Command::GetActInfo.number);
    else if (code)
        Util::Log::Write(Util::Log::Failure, tag, u"RequestChargeActivityInfo Recv Error=%d", code);
    else
        m_info = {info.value_1(), ZRChargeActivityInfo::State(info.status()), info.value_3()};
    Fire(&IZRChargeActivityMgrEvt::OnChargeActivityInfoCallback, this, code ? ZRChargeActivityInfo() : m_info,
         code);
}
