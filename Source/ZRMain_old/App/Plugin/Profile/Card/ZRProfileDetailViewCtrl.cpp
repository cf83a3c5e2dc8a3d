#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailViewCtrl.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVScrollView.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Time.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/Adore/ZRProfileUtils.h"
#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"

struct ZRProfileDetailViewCtrl::Like
{
    ZRAdoreType type;
    bool ZRMakeFriendsPermissionInfo::*isAllowed;
    std::u16string_view button, style, usedUpStyle;
};

const ZRProfileDetailViewCtrl::Like ZRProfileDetailViewCtrl::likes[2] = {
    {ZRAdoreType::Free, &ZRMakeFriendsPermissionInfo::canLike, u"LoveBtn", u"ZR_redlike_Button_Default",
     u"ZR_redlike_Button_disabled"},
    {ZRAdoreType::Paid, &ZRMakeFriendsPermissionInfo::canSuperLike, u"SuperLoveBtn",
     u"ZR_redmlike_Button_Default", u"ZR_redmlike_Button_disabled"}};

namespace
{
constexpr uint32_t bubbleTime = 2000;
constexpr size_t badgesInRow = 5;

std::u16string PersonalLineOf(IZRUser& user)
{
    const auto measure = [](std::u16string_view key, uint32_t number)
    { return ZRUserTexts::IsMeasure(number) ? Format(KZLoadString(key), number) : u""; };
    const auto upTo = [](uint32_t last, uint32_t number)
    { return number && number <= last ? int32_t(number) : 1; };
    const int32_t sign =
        ZRUtil::Kernel::GetConstellation(upTo(12, user.GetBirthMonth()), upTo(31, user.GetBirthDay()));
    return Format(u"%s  %s  %s  %s  %s", Format(KZLoadString(u"age"), user.GetAge()),
                  KZLoadString(user.GetGender() == ZRGender::Male ? u"Male" : u"Female"),
                  ZRUtil::Kernel::GetConstellationText(sign), measure(u"Height", user.GetHeight()),
                  measure(u"Weight", user.GetWeight()));
}
} // namespace

HRESULT ZRProfileDetailViewCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:Profile.xml|ProfileDetailView", parent)))
        return E_FAIL;
    for (const auto name : {u"SelfFrame", u"OtherFrame", u"LoveBtn", u"SuperLoveBtn", u"AddPolluxFriendBtn",
                            u"badgeSection", u"badgeList"})
        if (!Find(name))
            return E_FAIL;
    m_adores = Util::Core::CreateObject<IZRAdoreMgr>(IZRAdoreMgr::clsid);
    if (!m_adores)
        return E_FAIL;

    if (const auto scroll = Find<IQVScrollView>(u"profileScrollView"))
        scroll->GetScrollBar()->SetStyle(u"ZR_ProfileScrollbar");
    for (const Like& like : likes)
        On(Find(like.button), QVEvent::Click, [this, &like] { OnLikeClick(like); });
    On(Find(u"AddPolluxFriendBtn"), QVEvent::Click, [this] { m_contacts.AddFriend(m_user->GetUid()); });
    On(Find(u"noneInfoBtn"), QVEvent::Click, [this] { ZRProfileUtils::ShowAdoreInfoWnd(GetOwnerWin()); });

    m_userEvents->OnUserInfoChanged = [this](IZRUser*) { ShowUser(); };
    m_adoreEvents->OnSendAdoreResult = [this](IZRAdoreMgr*, ZRAdoreType type, uint64_t, uint32_t code)
    { OnSendAdoreResult(likes[type == ZRAdoreType::Paid], code); };
    m_adoreEvents->OnCheckMakeFriendsPermissionResult =
        [this](IZRAdoreMgr*, const ZRMakeFriendsPermissionInfo& permission)
    {
        m_permission = permission;
        for (const Like& like : likes)
            Find(like.button)->SetEnabled(true);
        ShowAdoreState();
    };
    m_adoreEvents.SetEvtSrc(m_adores);
    ShowAdoreState();
    return S_OK;
}

void ZRProfileDetailViewCtrl::OnDestroy()
{
    m_userEvents.ResetEvtSrc();
    m_adoreEvents.ResetEvtSrc();
}

void ZRProfileDetailViewCtrl::LoadUser(IZRUser* user)
{
    m_user = user;
    m_userEvents.SetEvtSrc(user, true);
    if (const auto users = Util::Core::GetService<IZRUserMgr>())
        users->GetUserProperties(user->GetUid(), ZRPropertyType::General);
    const bool isOwn = ZRUtil::Kernel::IsSelfUser(user);
    Find(u"SelfFrame")->SetHidden(!isOwn);
    Find(u"OtherFrame")->SetHidden(isOwn);
    RefreshAdoreState();
    ShowUser();
}

void ZRProfileDetailViewCtrl::RefreshAdoreState()
{
    if (m_user)
        m_adores->CheckMakeFriendsPermission(m_user->GetUid());
}

void ZRProfileDetailViewCtrl::ShowUser()
{
    IZRUser& user = *m_user;
    const bool isMan = user.GetGender() == ZRGender::Male;
    const bool isKnown = ZRUserTexts::IsKnown(user, ZRUserLevel::Full);
    ShowText(u"personal", isKnown ? PersonalLineOf(user) : u"");
    ShowText(u"comefrom", isKnown ? ZRUserTexts::GetOrigin(user.GetAddrCountry(), user.GetAddrProvince(),
                                                           user.GetAddrCity())
                                  : u"");
    ShowText(u"usertag", user.GetDeclarationHeIs());
    ShowText(u"trend", user.GetDeclarationWant());
    ShowText(u"dosomething", user.GetDeclarationTogether());
    ShowText(u"toLoveLabel", KZLoadString(isMan ? u"MyLoveForHim" : u"MyLoveForHer"));
    ShowText(u"beLoveLabel", KZLoadString(isMan ? u"HisLoveForMe" : u"HerLoveForMe"));
    ShowBadges();
}

void ZRProfileDetailViewCtrl::ShowBadges()
{
    auto badges = m_user->GetBadgeList(ZRPropertyType::General);
    std::erase_if(badges, [](const auto& badge) { return badge->GetBadgePic().empty(); });
    if (std::ranges::equal(badges, m_badges, {}, &ComPtr<IZRUserBadgeInfo>::Get,
                           &ComPtr<IZRUserBadgeInfo>::Get))
        return;
    m_badges = std::move(badges);
    m_badgeIcons.clear();
    const auto list = Find(u"badgeList");
    list->RemoveAllChildren();
    Find(u"badgeSection")->SetHidden(m_badges.empty());
    for (const auto& badge : m_badges)
    {
        const size_t place = m_badgeIcons.size();
        const auto icon = Make<IQVImage>();
        icon->SetSize(56, 56);
        icon->SetMargins(0, place < badgesInRow ? 10 : 20, (place + 1) % badgesInRow ? 30 : 0, 0);
        icon->SetTooltip(badge->GetTip(ZRUtil::Kernel::IsSelfUser(m_user)));
        icon->Create(list);
        m_badgeIcons.emplace_back().SetElement(icon);
        m_badgeIcons.back().SetBadge(badge, 54);
    }
}

void ZRProfileDetailViewCtrl::ShowAdoreState()
{
    for (const Like& like : likes)
        Find(like.button)->SetStyle(m_permission.*like.isAllowed ? like.style : like.usedUpStyle);
    // A disabled button takes no pointer, so the frame around it has the tip.
    const auto contact = Find(u"AddPolluxFriendBtn");
    contact->SetEnabled(m_permission.canMakeFriends);
    contact->GetParent()->SetTooltip(m_permission.canMakeFriends ? u""
                                                                 : KZLoadString(u"AddPolluxBtnTooltip"));
    const auto valueOf = [this](uint64_t likes)
    { return m_permission.uid ? Util::Text::FromNumber(likes) : u""; };
    ShowText(u"toLoveValue", valueOf(m_permission.myAdoreValue));
    ShowText(u"beLoveValue", valueOf(m_permission.peerAdoreValue));
}

void ZRProfileDetailViewCtrl::ShowText(std::u16string_view name, std::u16string_view text)
{
    if (const auto label = Find<IQVLabel>(name))
    {
        label->SetText(text);
        label->SetHidden(text.empty());
    }
}

void ZRProfileDetailViewCtrl::OnLikeClick(const Like& like)
{
    const ComPtr<IQVElement> held = this;
    if (!(m_permission.*like.isAllowed))
        return ZRProfileUtils::ShowAdoreMsgBox(GetOwnerWin(), KZLoadString(u"AdoreLimitStr"), bubbleTime);
    if (like.type == ZRAdoreType::Paid && !ZRProfileUtils::ConfirmPayAdore(GetOwnerWin()))
        return;
    m_liking[&like - likes] = WaitWith({Find(like.button)});
    m_adores->AddAdore(like.type, m_user->GetUid());
}

void ZRProfileDetailViewCtrl::OnSendAdoreResult(const Like& like, uint32_t code)
{
    const ComPtr<IQVElement> held = this;
    m_liking[&like - likes].reset();
    // Without an answer the like may have been given, and paid: it is offered again when the server allows
    // it.
    if (code == ErrorCode::TimeOut)
        Find(like.button)->SetEnabled(false);
    // The server also knows of a like that was given elsewhere.
    if (code == ErrorCode::TimeOut || code == ErrorCode::AdoreLimit || code == ErrorCode::SuperAdoreLimit)
        RefreshAdoreState();
    if (code)
        return ZRProfileUtils::ShowSendAdoreError(GetOwnerWin(), like.type, code);
    // Counts the like at once, because the server's answer comes only while the bubble is shown.
    m_permission.*like.isAllowed = false;
    ++m_permission.myAdoreValue;
    ShowAdoreState();
    RefreshAdoreState();
    ZRProfileUtils::ShowAdoreMsgBox(GetOwnerWin(), KZLoadString(u"AdoreSuccWndStr"), bubbleTime);
}
