#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityWnd.h"

#include "Platform/Core/StringTable.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"
#include "ZRMain_old/App/ZRAppUtil.h"

HRESULT ZRChargeActivityWnd::Create(IQVElement* owner, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:ChargeActivity\\ChargeActivity.xml|ChargeActivityWindow", owner)))
        return E_FAIL;
    CreatePage({.functions = {{u"CloseWindow", [this] { m_page.Close(); }},
                              {u"OpenChargeWindow", [this] { OpenChargeWindow(); }}}});
    m_page.Load(ZRAppUtil::AppendSelfParams(KZLoadString(u"URL_ChargeActivity")));
    return S_OK;
}

void ZRChargeActivityWnd::OpenChargeWindow()
{
    if (const auto payWindow = Util::Core::GetService<IZRPayWindowMgr>())
        payWindow->ShowPayWindow(ZRPayPage::Default);
    m_page.Close();
}
