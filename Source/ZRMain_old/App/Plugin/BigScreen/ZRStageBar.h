#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Plugin/BigScreen/ZRStageBarSection.h"

#include <map>

// The three stages of a date in a row. The one that runs is lit; before the start, none is.
class ZRStageBar : public ComExtension<ZRStageBar, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{1E67B27A-BC89-409B-B878-98143A5810A6}"_guid;
    static constexpr GUID iid = "{45470AA5-1A1D-4654-9560-EB7F4B90E67F}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetStage(ZRDatingStage stageNo);

private:
    std::map<ZRDatingStage, ComPtr<ZRStageBarSection>> m_sections;
};
