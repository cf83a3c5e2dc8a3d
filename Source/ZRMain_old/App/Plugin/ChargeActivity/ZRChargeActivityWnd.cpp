#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityWnd.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVText.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"

namespace
{
std::u16string GetPageAddress()
{
    const auto self = ZRUtil::Kernel::GetSelfUser();
    return Format(u"%s?uid=%llu&gender=%d&fromid=%u", KZLoadString(u"URL_ChargeActivity"),
                  self ? self->GetUid() : 0, self ? int32_t(self->GetGender()) : 0,
                  ZRUtil::Core::GetFromId());
}
} // namespace

HRESULT ZRChargeActivityWnd::Create(IQVElement* owner, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:ChargeActivity\\ChargeActivity.xml|ChargeActivityWindow", owner)))
        return E_FAIL;
    if (const auto title = Find<IQVText>(u"title"))
        SetCaption(title->GetText());
    m_page.Create(Find(u"PageFrame"), {.functions = {{u"CloseWindow", [this] { m_page.Close(); }},
                                                     {u"OpenChargeWindow", [this] { OpenChargeWindow(); }}},
                                       .isSeeThrough = true});
    m_page.Load(GetPageAddress());
    return S_OK;
}

void ZRChargeActivityWnd::OpenChargeWindow()
{
    if (const auto payWindow = Util::Core::GetService<IZRPayWindowMgr>())
        payWindow->ShowPayWindow(ZRPayPage::Default);
    m_page.Close();
}
