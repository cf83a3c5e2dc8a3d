#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

// A row for a guest who was sold in an auction: who may ask the guest, the price, and the question.
struct IZRQuestionListItem : ComExtension<IZRQuestionListItem, IQVControl>
{
    static constexpr GUID iid = "{5992DB2B-C506-47F7-9780-98C93F0005D1}"_guid;

    // To be called before Create. The host marks questions as answered.
    virtual void SetHostMode(bool isHost) = 0;
    virtual void SetData(const ZRAskingQuesInfo& info) = 0;
};

class ZRQuestionListItem : public ControlBase<IZRQuestionListItem>
{
public:
    static constexpr GUID clsid = "{35787084-2DAF-4CEC-99B4-B7D70C847C9C}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetHostMode(bool isHost) override { m_isHost = isHost; }
    void SetData(const ZRAskingQuesInfo& info) override;

private:
    void OnStateBtnClick();

    bool m_isHost = false;
    uint64_t m_answerUid = 0;
    ZRHeadCtrlHelperBase m_head;
};
