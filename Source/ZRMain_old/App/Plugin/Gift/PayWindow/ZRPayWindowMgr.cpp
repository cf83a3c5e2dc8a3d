#include "ZRMain_old/App/Plugin/Gift/PayWindow/ZRPayWindowMgr.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Env.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/ZRAppUtil.h"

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
    // Whoever looks at another page in the same window still wants the pack.
    m_buysPack = page == ZRPayPage::List || (m_buysPack && m_window.Get());
    const auto window = m_window.Open(parent, [&] { return BuildWindow(parent); });
    if (!window)
        return;
    const auto offer = ZRAppUtil::GetPlugin13Object(parent);
    const auto gifts = Util::Core::GetService<IZRGift>();
    m_showsHeader = page == ZRPayPage::Default && !m_buysPack && offer && offer->GetGiftRight();
    if (m_showsHeader && gifts)
        m_balanceBefore = gifts->GetBalance();
    window->Open(BuildPayUrl(page, query));
}

ComPtr<ZRPayWindow> ZRPayWindowMgr::BuildWindow(IZRPlugin* parent)
{
    const auto window = Make<ZRPayWindow>();
    window->Create(ZRAppUtil::GetMainWnd(parent));
    window->onFirstChargeWanted = [this]
    {
        if (const auto offer = GetOffer())
            offer->ShowFirstChargeGift();
    };
    return window;
}

std::u16string ZRPayWindowMgr::BuildPayUrl(ZRPayPage page, std::u16string_view query) const
{
    const std::pair<bool, std::u16string_view> parts[] = {{!query.empty(), query},
                                                          {ZRUtil::Env::IsPaySandbox(), u"sandbox=true"},
                                                          {page == ZRPayPage::List, u"list=30"},
                                                          {m_showsHeader, u"show_header=true"}};
    std::u16string address = KZLoadString(u"URL_Recharge") + u"/vq_pay_v2";
    char16_t separator = u'?';
    for (const auto& [isWanted, part] : parts)
        if (isWanted)
            address.append(1, std::exchange(separator, u'&')).append(part);
    return address;
}

// The first-charge plugin asks for the balance itself.
void ZRPayWindowMgr::OnWindowClosed()
{
    if (const auto offer = GetOffer(); offer && (m_buysPack || m_showsHeader))
        offer->OnPayWindowClosed(m_buysPack ? ZRPayPage::List : ZRPayPage::Default, m_balanceBefore);
    else if (const auto gifts = Util::Core::GetService<IZRGift>())
        gifts->RequestBalance();
}

ComPtr<IZRPlugin> ZRPayWindowMgr::GetParent() const
{
    const auto parent = m_parent.Lock();
    return parent && parent->GetPluginCenter() ? parent : nullptr;
}

ComPtr<IZRFirstChargeGiftPlugin> ZRPayWindowMgr::GetOffer() const
{
    return ZRAppUtil::GetPlugin<IZRFirstChargeGiftPlugin>(GetParent(), ZRPluginKey::FirstChargeGift);
}
