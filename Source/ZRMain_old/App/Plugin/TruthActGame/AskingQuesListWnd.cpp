#include "ZRMain_old/App/Plugin/TruthActGame/AskingQuesListWnd.h"

HRESULT AskingQuesListWnd::Create(IQVElement* parent, IKZData* params)
{
    if (FAILED(LoadLayout(u"platformxtml:TruthGame.xml|AskingQuesWindow", parent)) || !Find(u"BtnClose") ||
        FAILED(m_content->Create(this, params)))
    {
        TruthActGame::NoteFailure(u"创建窗口失败");
        Destroy();
        return E_FAIL;
    }
    On(Find(u"BtnClose"), QVEvent::Click, [this] { Close(); });
    Centre();
    Show();
    m_content->FocusInput();
    return S_OK;
}

void AskingQuesListWnd::TurnToClicked()
{
    if (!m_content->TurnToClicked())
        return;
    Activate();
    m_content->FocusInput();
}
