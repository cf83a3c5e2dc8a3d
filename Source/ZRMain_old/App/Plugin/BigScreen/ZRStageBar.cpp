#include "ZRMain_old/App/Plugin/BigScreen/ZRStageBar.h"

#include "Platform/Core/StringTable.h"
#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"

namespace
{
constexpr struct
{
    ZRDatingStage stageNo;
    std::u16string_view titleKey;
    bool hasArrow;
} sections[] = {{ZRDatingStage::SelfIntro, u"VipSelfIntro", true},
                {ZRDatingStage::ChooseLover, u"ChooseLover", true},
                {ZRDatingStage::ShowResult, u"ShowResult", false}};
} // namespace

HRESULT ZRStageBar::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|StageBar", parent)))
        return E_FAIL;
    const auto panel = Find(u"InnerPanel");
    if (!panel)
        return E_FAIL;
    for (const auto& [stageNo, titleKey, hasArrow] : sections)
        if (const auto section = BuildIn<ZRStageBarSection>(panel))
        {
            section->SetTitle(KZLoadString(titleKey));
            section->ShowArrow(hasArrow);
            m_sections[stageNo] = section;
        }
    return S_OK;
}

void ZRStageBar::SetStage(ZRDatingStage stageNo)
{
    for (const auto& [itsStage, section] : m_sections)
        section->SetSelected(itsStage == stageNo);
}
