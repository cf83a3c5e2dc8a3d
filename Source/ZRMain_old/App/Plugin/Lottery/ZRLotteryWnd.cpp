#include "ZRMain_old/App/Plugin/Lottery/ZRLotteryWnd.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
std::u16string GetPageAddress()
{
    return Format(u"%s&timestamp=%lld", ZRAppUtil::AppendSelfParams(KZLoadString(u"URL_Lottery")),
                  int64_t(Clock::UnixMilliseconds() / 1000));
}

void OpenChargeWindow()
{
    if (const auto payWindow = Util::Core::GetService<IZRPayWindowMgr>())
        payWindow->ShowPayWindow(ZRPayPage::Default);
}
} // namespace

HRESULT ZRLotteryWnd::Create(IQVElement* owner, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:Lottery\\Lottery.xml|LotteryWindow", owner)))
        return E_FAIL;
    On(Find(u"closeBtn"), QVEvent::Click, [this] { Close(); });
    CreatePage(
        {.functions = {{u"OpenUserInfoCard", [this](std::u16string_view uid) { OpenUserInfoCard(uid); }},
                       {u"OpenChargeWindow", OpenChargeWindow},
                       {u"OnNewLottery", ZRGift::OnReward}}});
    m_page.Load(GetPageAddress());
    return S_OK;
}

void ZRLotteryWnd::OpenUserInfoCard(std::u16string_view uid)
{
    if (const uint64_t number = Util::Text::ToNumber<uint64_t>(uid).value_or(0))
        ZRAppUtil::ShowProfileCard(m_plugin.Lock(), number);
}
