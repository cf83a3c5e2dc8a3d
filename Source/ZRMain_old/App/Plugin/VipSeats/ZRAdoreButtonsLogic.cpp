#include "ZRMain_old/App/Plugin/VipSeats/ZRAdoreButtonsLogic.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVTipWin.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

namespace
{
std::u16string Word(std::u16string_view key) { return KZLoadString(key, u"platform"); }

// The user may wish not to be asked again.
bool ConfirmPayment(IQVWin* window)
{
    const auto domain = ZRUtil::Core::OpenStore(u"ZRUserBriefCtrl");
    if (domain && domain->GetInt("PayAdoreNotice"))
        return true;
    const auto boxes = Util::Core::GetService<IZRMessageBoxService>();
    const auto box = Make<ZRMessageBox>();
    box->SetTitle(Word(u"Prompt"));
    box->SetText(ZRPaySwitch::LoadCurrencyText(u"PayAdoreNotice"));
    box->SetButtonText(Word(u"OK"), u"");
    bool askNoMore = false;
    if (!boxes || boxes->Show(window, box, &askNoMore) != MessageBoxResult::FirstButton)
        return false;
    if (askNoMore && domain)
        domain->SetInt("PayAdoreNotice", 1);
    return true;
}

std::u16string_view TextOfError(ZRAdoreType type, uint32_t code)
{
    if (code == ErrorCode::TimeOut)
        return u"送喜欢失败，联接网络失败，请稍后再试。";
    if (code == ErrorCode::BalanceTooLow && type == ZRAdoreType::Paid)
        return u"送喜欢失败，您的余额已经不足，请充值之后再试。";
    return u"送喜欢失败，请稍后再试。";
}

// The very first like is explained.
bool IsFirstAdore()
{
    static bool wasFirst = false;
    const auto self = ZRUtil::Kernel::GetSelfUser();
    return self && self->GetProp36() == 0 && !std::exchange(wasFirst, true);
}
} // namespace

ZRAdoreButtonsLogic::ZRAdoreButtonsLogic()
    : m_adores(Util::Core::CreateObject<IZRAdoreMgr>(IZRAdoreMgr::clsid))
{
    m_events->OnSendAdoreResult = [this](IZRAdoreMgr*, ZRAdoreType type, uint64_t uid, uint32_t code)
    { OnResult(type, uid, code); };
    m_events->OnCheckMakeFriendsPermissionResult =
        [this](IZRAdoreMgr*, const ZRMakeFriendsPermissionInfo& permission)
    {
        if (permission.uid != m_uid)
            return;
        Enable(ZRAdoreType::Free, permission.canLike);
        Enable(ZRAdoreType::Paid, permission.canSuperLike);
    };
    m_events.SetEvtSrc(m_adores);
}

void ZRAdoreButtonsLogic::Init(IQVElement* control)
{
    m_control = control;
    m_free = control->FindByName<IQVButton>(u"freeAdoreBtn");
    m_paid = control->FindByName<IQVButton>(u"payAdoreBtn");
    for (const auto& [button, type] : {std::pair(m_free, ZRAdoreType::Free), {m_paid, ZRAdoreType::Paid}})
        if (button)
            m_listener.On(button, QVEvent::Click, [this, type = type] { Adore(type); });
}

void ZRAdoreButtonsLogic::SetUser(uint64_t uid)
{
    m_uid = uid;
    const bool isOffered = m_adores && uid && !ZRUtil::Core::IsSelf(uid);
    for (const auto& button : {m_free, m_paid})
        if (button)
            button->SetHidden(!isOffered);
    // Until the answer comes, nothing is known to be allowed.
    Enable(ZRAdoreType::Free, false);
    Enable(ZRAdoreType::Paid, false);
    if (isOffered)
        m_adores->CheckMakeFriendsPermission(uid);
}

void ZRAdoreButtonsLogic::Adore(ZRAdoreType type)
{
    // Others may be shown by the time the question is answered: what was paid goes to whom it was meant for.
    const ComPtr<IQVElement> held = m_control;
    const uint64_t uid = m_uid;
    if (type == ZRAdoreType::Paid && !ConfirmPayment(m_control->GetOwnerWin()))
        return;
    if (uid == m_uid)
        Enable(type, false);
    m_adores->AddAdore(type, uid);
}

void ZRAdoreButtonsLogic::OnResult(ZRAdoreType type, uint64_t uid, uint32_t code)
{
    if (code == 0)
        return ShowSuccess(uid);
    const uint32_t usedUp = type == ZRAdoreType::Free ? ErrorCode::AdoreLimit : ErrorCode::SuperAdoreLimit;
    if (uid == m_uid && code != usedUp)
        Enable(type, true);
    ZRUtil::ShowMessageBox(m_control->GetOwnerWin(), TextOfError(type, code), Word(u"OK"));
}

void ZRAdoreButtonsLogic::ShowSuccess(uint64_t uid)
{
    const auto user = ZRUtil::Kernel::GetUser(uid);
    const uint32_t gender = user ? user->GetGender() : ZRGender::Unknown;
    const std::u16string_view pronoun = gender == ZRGender::Male     ? u"他"
                                        : gender == ZRGender::Female ? u"她"
                                                                     : u"Ta";
    const bool isFirst = IsFirstAdore();
    const auto text = Word(isFirst ? u"FirstVipSeatAdoreSuccWndStr" : u"VipSeatAdoreSuccWndStr");
    Make<IQVTipWin>()->ShowAt(m_control, Format(text, pronoun), isFirst ? 4000 : 1500);
}

void ZRAdoreButtonsLogic::Enable(ZRAdoreType type, bool enable)
{
    if (const auto& button = type == ZRAdoreType::Free ? m_free : m_paid)
        button->SetEnabled(enable);
}
