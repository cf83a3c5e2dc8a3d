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
    m_question.Forget();
    return S_OK;
}

void ZRChargeActivityMgr::RequestChargeActivityInfo()
{
    GetActInfoReq request;
    request.set_act_id(chargeActivity);
    if (!m_question.Ask(Command::GetActInfo, request,
                        std::bind_front(&ZRChargeActivityMgr::OnRecvReply_ChargeActivityInfo, this)))
        Util::Log::Write(Util::Log::Failure, tag, u"RequestChargeActivityInfo Send Fail!");
}

void ZRChargeActivityMgr::OnRecvReply_ChargeActivityInfo(const ZRReply& reply, const GetActInfoRsp& answer)
{
    const uint32_t code = reply.code;
    const ActInfo& info = answer.act_info();
    if (!code)
        m_info = {info.value_1(), ZRChargeActivityInfo::State(info.status()), info.value_3()};
    else if (code == ErrorCode::TimeOut)
        Util::Log::Write(Util::Log::Failure, tag, u"Timeout, cmd=%u", Command::GetActInfo.number);
    else
        Util::Log::Write(Util::Log::Failure, tag, u"RequestChargeActivityInfo Recv Error=%d", code);
    Fire(&IZRChargeActivityMgrEvt::OnChargeActivityInfoCallback, this, code ? ZRChargeActivityInfo() : m_info,
         code);
}
