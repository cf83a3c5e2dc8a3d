#include "ZRMain_old/App/Ctrl/Adore/ZRProfileUtils.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/Adore/ZRAdoreInfoWnd.h"
#include "ZRMain_old/App/Ctrl/Adore/ZRAdoreMsgBox.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"
#include "ZRMain_old/App/Include/IZRProfileDetailWndInner.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

namespace
{
bool IsThere(IQVWin* window) { return window && !window->IsDestroyed(); }

// Dims the window for as long as this object lives, if it is a profile card.
class Dimmed
{
public:
    explicit Dimmed(IQVWin* window) : m_card(Query<IZRProfileDetailWndInner>(window)) { Show(true); }
    ~Dimmed() { Show(false); }

private:
    void Show(bool show)
    {
        if (m_card)
            m_card->ShowAdoreOverlay(show);
    }

    const ComPtr<IZRProfileDetailWndInner> m_card;
};

template <class Bubble>
void ShowBubble(IQVWin* window, std::u16string_view text, uint32_t milliseconds)
{
    const auto bubble = Make<Bubble>();
    if (IsThere(window) && SUCCEEDED(bubble->ShowText(text, milliseconds)))
        bubble->ShowModal(window);
}
} // namespace

std::u16string ZRProfileUtils::GetPronoun(uint32_t gender)
{
    return KZLoadString(gender == ZRGender::Male ? u"He" : gender == ZRGender::Female ? u"She" : u"HeOrShe");
}

bool ZRProfileUtils::IsFirstVipSeatAdore()
{
    static bool wasTold = false;
    const auto self = ZRUtil::Kernel::GetSelfUser();
    if (wasTold || (self && self->GetProp36()))
        return false;
    wasTold = bool(self);
    return true;
}

bool ZRProfileUtils::ConfirmPayAdore(IQVWin* window)
{
    const auto boxes = Util::Core::GetService<IZRMessageBoxService>();
    const auto domain = ZRUtil::Core::OpenStore(u"ZRUserBriefCtrl");
    if (!IsThere(window))
        return false;
    if (domain && domain->GetInt("PayAdoreNotice"))
        return true;

    const ComPtr<IQVWin> held = window;
    const Dimmed dimmed(window);
    const auto box = Make<ZRMessageBox>();
    box->SetTitle(KZLoadString(u"Prompt"));
    box->SetText(ZRPaySwitch::LoadCurrencyText(u"PayAdoreNotice"));
    box->SetButtonText(KZLoadString(u"OK"), u"");
    bool askNoMore = false;
    if (!boxes || boxes->Show(window, box, &askNoMore) != MessageBoxResult::FirstButton)
        return false;
    if (askNoMore && domain)
        domain->SetInt("PayAdoreNotice", 1);
    return IsThere(window);
}

void ZRProfileUtils::ShowSendAdoreError(IQVWin* window, ZRAdoreType type, uint32_t errorCode)
{
    if (!IsThere(window) || errorCode == ErrorCode::Success)
        return;
    const ComPtr<IQVWin> held = window;
    const bool lacksMoney = type == ZRAdoreType::Paid && errorCode == ErrorCode::BalanceTooLow;
    const std::u16string_view textKey = errorCode == ErrorCode::TimeOut ? u"AdoreFailed_TimeOut"
                                        : lacksMoney                    ? u"AdoreFailed_BalanceTooLow"
                                                                        : u"AdoreFailed";
    const int32_t answer = ZRUtil::ShowMessageBox(window, KZLoadString(textKey), KZLoadString(u"OK"));
    if (!lacksMoney || answer != MessageBoxResult::FirstButton || !IsThere(window))
        return;
    if (const auto pay = Util::Core::GetService<IZRPayWindowMgr>())
        pay->ShowPayWindow(ZRPayPage::Default);
}

void ZRProfileUtils::ShowAdoreMsgBox(IQVWin* window, std::u16string_view text, uint32_t milliseconds)
{
    const Dimmed dimmed(window);
    ShowBubble<ZRAdoreMsgBox>(window, text, milliseconds);
}

void ZRProfileUtils::ShowVipSeatAdoreMsgBox(IQVWin* window, std::u16string_view text, uint32_t milliseconds)
{
    ShowBubble<ZRVipSeatAdoreMsgBox>(window, text, milliseconds);
}

void ZRProfileUtils::ShowAdoreInfoWnd(IQVWin* window)
{
    const Dimmed dimmed(window);
    const auto rules = Make<ZRAdoreInfoWnd>();
    if (IsThere(window) && SUCCEEDED(rules->Build()))
        rules->ShowModal(window);
}
