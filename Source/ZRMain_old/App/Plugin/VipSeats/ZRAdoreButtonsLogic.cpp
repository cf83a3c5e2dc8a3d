#include "ZRMain_old/App/Plugin/VipSeats/ZRAdoreButtonsLogic.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/Adore/ZRProfileUtils.h"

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
    const bool isOffered = uid && !ZRUtil::Core::IsSelf(uid);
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
    // The control may show another user by the time the question is answered. The like goes to the user for
    // whom it was meant.
    const ComPtr<IQVElement> held = m_control;
    const uint64_t uid = m_uid;
    if (type == ZRAdoreType::Paid && !ZRProfileUtils::ConfirmPayAdore(m_control->GetOwnerWin()))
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
    // A like without an answer may have been given, and paid: the button is on again only if the server
    // allows another.
    if (uid == m_uid && code == ErrorCode::TimeOut)
        m_adores->CheckMakeFriendsPermission(uid);
    else if (uid == m_uid && code != usedUp)
        Enable(type, true);
    ZRProfileUtils::ShowSendAdoreError(m_control->GetOwnerWin(), type, code);
}

void ZRAdoreButtonsLogic::ShowSuccess(uint64_t uid)
{
    const auto user = ZRUtil::Kernel::GetUser(uid);
    const auto pronoun = ZRProfileUtils::GetPronoun(user ? user->GetGender() : ZRGender::Unknown);
    const auto text = [&](std::u16string_view key) { return Format(KZLoadString(key), pronoun); };
    // The very first like is explained.
    if (ZRProfileUtils::IsFirstVipSeatAdore())
        ZRProfileUtils::ShowAdoreMsgBox(m_control->GetOwnerWin(), text(u"FirstVipSeatAdoreSuccWndStr"), 4000);
    else
        ZRProfileUtils::ShowVipSeatAdoreMsgBox(m_control->GetOwnerWin(), text(u"VipSeatAdoreSuccWndStr"),
                                               1500);
}

void ZRAdoreButtonsLogic::Enable(ZRAdoreType type, bool enable)
{
    if (const auto& button = type == ZRAdoreType::Free ? m_free : m_paid)
        button->SetEnabled(enable);
}
