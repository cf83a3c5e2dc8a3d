#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Question.h"
#include "ZRMain_old/App/Include/IZRChargeActivityMgr.h"

class ZRChargeActivityMgr
    : public ComClass<IZRChargeActivityMgr, IKZComponent, IEventSrcImpl<IZRChargeActivityMgrEvt>>
{
public:
    static constexpr GUID clsid = "{CCED51D6-D9D8-497D-8E86-AF8B64A44EFD}"_guid;

    void RequestChargeActivityInfo() override;
    ZRChargeActivityInfo GetChargeActivityInfo() override { return m_info; }
    HRESULT Uninit() override;

private:
    void OnRecvReply_ChargeActivityInfo(const ZRReply& reply, const mavu::love::GetActInfoRsp& answer);

    ZRChargeActivityInfo m_info;
    ZRQuestion m_question;
};
