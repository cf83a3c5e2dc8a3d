#include "ZRMain_old/App/Plugin/BigScreen/ZRDatingScreen.h"

#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRDatingResultPage.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRSelfIntroPage.h"
#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"
#include "ZRMain_old/App/Plugin/BigScreen/ZRStillPages.h"

HRESULT ZRDatingScreen::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|DatingScreen", parent)))
        return E_FAIL;
    // Built now, because other features look for this page and build their controls in it.
    GetPage(ZRDatingStage::SelfIntro);
    return S_OK;
}

void ZRDatingScreen::OnStageChange(ZRDatingStage stageNo, IZRDatingStage* stage)
{
    if (size_t(stageNo) >= m_pages.size() || IsDestroyed())
        return;
    if (m_currentPage)
    {
        m_currentPage->SetHidden(true);
        m_currentPage->OnStageLeave();
    }
    m_currentPage = GetPage(stageNo);
    if (m_currentPage)
    {
        m_currentPage->OnStageChange(m_seats, stage);
        m_currentPage->SetHidden(false);
    }
}

ComPtr<IZRDatingBasePage> ZRDatingScreen::GetPage(ZRDatingStage stageNo)
{
    auto& page = m_pages[size_t(stageNo)];
    if (!page)
        page = BuildPage(stageNo);
    return page;
}

ComPtr<IZRDatingBasePage> ZRDatingScreen::BuildPage(ZRDatingStage stageNo)
{
    switch (stageNo)
    {
    case ZRDatingStage::Unstarted: return BuildIn<ZRUnStartedPage>(this);
    case ZRDatingStage::SelfIntro: return BuildIn<ZRSelfIntroPage>(this);
    case ZRDatingStage::ChooseLover: return BuildIn<ZRChooseLoverPage>(this);
    default: break;
    }
    const auto page = BuildIn<ZRDatingResultPage>(this);
    // The couples appear over both screens, in a frame beside the one that this screen lies in.
    const auto around = GetParent() ? GetParent()->GetParent() : nullptr;
    if (page && around)
        page->SetAniContainer(around->FindByName(u"AniContainer"));
    return page;
}
