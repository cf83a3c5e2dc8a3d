#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/ZRQuestionLibCtrl.h"

#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/ZRQuestionLibPage.h"

HRESULT ZRQuestionLibCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:TruthGame.xml|QuestionLibCtrl", parent)))
        return E_FAIL;
    const auto page = Make<ZRQuestionLibPage>();
    page->SetQuestionHandler(m_onSelect);
    return page->Create(this);
}
