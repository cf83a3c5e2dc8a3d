#include "ZRMain_old/App/Plugin/Gift/PayWindow/ZRPayWindowMgr.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Env.h"
#include "ZRMain_old/App/Include/IZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
std::u16string BuildPayUrl(ZRPayPage page, std::u16string_view query, bool hasBanner)
{
    const std::pair<bool, std::u16string_view> parts[] = {{!query.empty(), query},
                                                          {ZRUtil::Env::IsPaySandbox(), u"sandbox=true"},
                                                          {page == ZRPayPage::List, u"list=30"},
                                                          {hasBanner, u"show_header=true"}};
    std::u16string address = KZLoadString(u"URL_Recharge") + u"/vq_pay_v2";
    char16_t separator = u'?';
    for (const auto& [isWanted, part] : parts)
        if (isWanted)
            address.append(1, std::exchange(separator, u'&')).append(part);
    return address;
}
} // namespace

ZRPayWindowMgr::ZRPayWindowMgr()
{
    m_window.onGone = [this](auto) { OnWindowClosed(); };
}

HRESULT ZRPayWindowMgr::Uninit()
{
    m_window.onGone = nullptr;
    m_window.Close();
    return S_OK;
}

void ZRPayWindowMgr::ShowPayWindow(ZRPayPage page, std::u16string_view query)
{
    const auto parent = GetParent();
    const auto window = m_window.Open(parent, [&] { return BuildWindow(parent); });
    if (!window)
        return;
    const auto pack = GetPack();
    window->Open(BuildPayUrl(page, query, pack && pack->OnPayPageShown(page)));
}

ComPtr<ZRPayWindow> ZRPayWindowMgr::BuildWindow(IZRPlugin* parent)
{
    const auto window = Make<ZRPayWindow>();
    window->Create(ZRAppUtil::GetMainWnd(parent));
    window->onFirstChargeWanted = [this] { OnBannerClicked(); };
    return window;
}

void ZRPayWindowMgr::OnBannerClicked()
{
    if (const auto pack = GetPack())
        pack->ForgetPayPage();
    if (const auto offer =
            ZRAppUtil::GetPlugin<IZRFirstChargeGiftPlugin>(GetParent(), ZRPluginKey::FirstChargeGift))
        offer->ShowFirstChargeGift();
}

void ZRPayWindowMgr::OnWindowClosed()
{
    // Both the pack and the gift service ask for the new balance.
    if (const auto pack = GetPack())
        pack->OnPayWindowClosed();
    else if (const auto gifts = Util::Core::GetService<IZRGift>())
        gifts->RequestBalance();
}

ComPtr<IZRPlugin> ZRPayWindowMgr::GetParent() const
{
    const auto parent = m_parent.Lock();
    return parent && parent->GetPluginCenter() ? parent : nullptr;
}

ComPtr<IZRFirstChargeMgr> ZRPayWindowMgr::GetPack() const
{
    return ZRAppUtil::GetPlugin13Object(GetParent());
}
