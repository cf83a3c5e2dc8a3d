#include "ZRMain_old/App/Plugin/SignInActivity/SignInActivityCtrl.h"

#include "Platform/Core/Text.h"

using Text = std::u16string_view;

SignInActivityCtrl::SignInActivityCtrl() { m_window.onClosed = ZRGift::OnReward; }

HRESULT SignInActivityCtrl::Create(IQVWin* host, std::u16string_view layout)
{
    const auto window = m_window.Build(host, layout);
    if (!window)
        return E_FAIL;
    // ResizeWindow and CloseWindow begin with a text that means nothing here.
    if (!m_page.Create(window->FindByName(u"PageFrame"),
                       {.functions = {{u"CloseWindow", [this](Text) { m_page.Close(); }},
                                      {u"ResizeWindow",
                                       [this](Text, Text width, Text height) { Resize(width, height); }}},
                        .cache = QVCache::Bypass,
                        .closeDelay = 10}))
        return window->Destroy(), E_FAIL;
    // After a click or a key, the server may soon add a reward to the balance. Neither the server nor the
    // page tells the client.
    for (const uint32_t release : {QVMsg::LeftUp, QVMsg::KeyUp})
        m_listener.OnMessage(window->FindByName(u"PageFrame"), release,
                             [this](QVMessage&)
                             {
                                 ZRGift::OnReward();
                                 m_payment.SetTimeout(1000);
                             });
    m_window.Show();
    return S_OK;
}

void SignInActivityCtrl::Resize(Text width, Text height)
{
    const auto side = [](Text text)
    { return int32_t(std::min<uint64_t>(Util::Text::LeadingNumber(text), ZRSignedInPage::largestSide)); };
    if (const SIZE size{side(width), side(height)}; size.cx && size.cy)
        m_window.Resize(size);
}
