#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Requests.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"

class ZRFirstChargeMgr : public ComClass<IZRFirstChargeMgr, IKZComponent, IEventSrcImpl<IZRFirstChargeMgrEvt>>
{
public:
    static constexpr GUID clsid = "{3F4FBF5E-902A-44A9-A290-DE65BF704968}"_guid;

    void RequestGiftRight() override;
    bool GetGiftRight() override { return m_hasRight; }
    bool GiveUpFirstCharge() override { return SendFirstChargeReq(false); }
    bool BuyFirstChargeGift() override { return SendFirstChargeReq(true); }
    HRESULT Uninit() override;

private:
    void OnRecvReply_GetUserLabel(uint32_t code, const mavu::love::GetUserLabelRsp& answer);
    bool SendFirstChargeReq(bool buy);
    void OnRecvReply_FirstChargeGift(bool buy, uint32_t code);
    void OnTimeOut(uint32_t command);

    bool m_hasRight = false;
    ZRRequests m_questions;
    ZRRequests m_decisions;
};
