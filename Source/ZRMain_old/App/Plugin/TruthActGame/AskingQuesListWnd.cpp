#include "ZRMain_old/App/Plugin/TruthActGame/AskingQuesListWnd.h"

#include "ZRMain_old/App/Plugin/TruthActGame/ZRQuestionListCtrl.h"

HRESULT AskingQuesListWnd::Create(IQVElement* parent, IKZData* params)
{
    const auto content = Make<ZRQuestionListCtrl>();
    if (FAILED(LoadLayout(u"platformxtml:TruthGame.xml|AskingQuesWindow", parent)) || !Find(u"BtnClose") ||
        FAILED(content->Create(this, params)))
    {
        TruthActGame::NoteFailure(u"创建窗口失败");
        Destroy();
        return E_FAIL;
    }
    On(Find(u"BtnClose"), QVEvent::Click, [this] { Close(); });
    Centre();
    Show();
    content->FocusInput();
    return S_OK;
}
