#pragma once

#include "ZRMain_old/App/Include/IZRDatingStage.h"

// The stage before the host starts the date. It adds nothing to the seats.
class ZRStageUnstarted : public ComClass<IZRStageUnstarted>
{
public:
    static constexpr GUID clsid = "{26BDD9D2-C714-4F82-BA25-DC7E46C631CE}"_guid;

    explicit ZRStageUnstarted(int32_t previousStageNo = -1) : m_previousStageNo(previousStageNo) {}

    HRESULT Start() override { return S_OK; }
    void Stop() override {}
    int32_t GetStageNo() override { return m_previousStageNo; }

private:
    const int32_t m_previousStageNo;
};
