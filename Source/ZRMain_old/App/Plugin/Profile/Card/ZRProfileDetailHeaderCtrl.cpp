#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailHeaderCtrl.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/Canvas.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"

namespace
{
constexpr int32_t headSize = 80;
// A face that is as wide as the card is blurred until only its colours are left.
constexpr int32_t blurredSide = 5;
constexpr uint64_t tipTime = 3000;
// This picture also gives any other ground its shape, since the card has round corners.
constexpr char16_t plainGround[] = u"platformres:App\\default.png";
} // namespace

ZRHeadBkgCtrlHelper::ZRHeadBkgCtrlHelper() : ZRShapedImageHelper(plainGround) {}

TexturePtr ZRHeadBkgCtrlHelper::Compose(const TexturePtr& picture)
{
    return ZRShapedImageHelper::Compose(ResizeTexture(picture, blurredSide, blurredSide));
}

HRESULT ZRProfileDetailHeaderCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:Profile.xml|ProfileDetailHeader", parent)))
        return E_FAIL;
    const auto head = Find<IQVImage>(u"PeeragesHead");
    const auto follow = Find<IQVButton>(u"PeeragesWatchBtn");
    m_tip = Find<IQVLabel>(u"EditTips");
    if (!head || !follow || !m_tip)
        return E_FAIL;

    m_head.SetElement(head);
    m_head.SetHeadFrame(u"platformres:Profile\\peerages_custom_frame.png");
    m_background.SetElement(Find<IQVImage>(u"HeaderBkg"));
    m_peerage.SetPlugin(m_plugin.Lock());
    m_follow.Init(follow, [this] { onFollowChange(); });
    m_liveApp.Init(this, m_plugin.Lock());
    // The own head can be clicked. Anywhere else in the header, a press begins to move the card.
    OnMessageOf(head, QVMsg::LeftDown, [this](QVMessage& press) { press.handled = m_isOwn; });
    On(head, QVEvent::LeftClick,
       [this]
       {
           if (m_isOwn)
               onHeadClick();
       });
    m_userEvents->OnUserInfoChanged = [this](IZRUser* user) { ShowUser(*user); };
    return S_OK;
}

void ZRProfileDetailHeaderCtrl::LoadUser(IZRUser* user)
{
    m_isOwn = ZRUtil::Kernel::IsSelfUser(user);
    if (m_isOwn)
        Find(u"PeeragesHead")->SetStyle(u"OwnHead");
    Show(u"PeeragesWatchBtn", !m_isOwn);
    m_head.SetUser(user, headSize, true);
    m_follow.SetUser(user->GetUid());
    m_liveApp.SetUser(user->GetUid());
    m_userEvents.SetEvtSrc(user, true);
    ShowUser(*user);
}

void ZRProfileDetailHeaderCtrl::ShowUser(IZRUser& user)
{
    const std::u16string url = ZRUtil::Kernel::MakeHeadImageUrl(user.GetHeadUrl(), headSize);
    if (std::exchange(m_backgroundUrl, url) != url)
        m_background.SetImageUrl(url);
    m_peerage.Init(Find<IQVImage>(u"PeeragesIcon"), user.GetPeeragesInfo(), m_isOwn, true);
    m_follow.ShowState(m_follow.IsFollowed());

    const bool isKnown = ZRUserTexts::IsKnown(user, ZRUserLevel::Brief);
    const auto numberOf = [=](uint32_t number) { return isKnown ? Util::Text::FromNumber(number) : u""; };
    const std::pair<std::u16string_view, std::u16string> texts[] = {
        {u"Nick", isKnown ? ZRUserTexts::GetNickOrDefault(user) : user.GetNick()},
        {u"ShortID", user.GetShortId() ? Format(u"ID:%llu", user.GetShortId()) : u""},
        {u"LoveAmount", numberOf(user.GetLoveAmount())},
        {u"GiftAmount", numberOf(user.GetGiftAmount())}};
    for (const auto& [name, text] : texts)
        if (const auto label = Find<IQVLabel>(name))
            label->SetText(text);
    if (const auto nick = Find<IQVLabel>(u"Nick"))
        nick->SetTooltip(nick->GetText());
}

void ZRProfileDetailHeaderCtrl::ShowEditButtons(bool canSave, bool canCancel)
{
    Show(u"SaveBtn", canSave);
    Show(u"CancelBtn", canCancel);
}

void ZRProfileDetailHeaderCtrl::ShowEditTip(std::u16string_view text)
{
    m_tip->SetText(text);
    m_tip->SetHidden(false);
    m_tipTime.SetTimeout(tipTime);
}

void ZRProfileDetailHeaderCtrl::Show(std::u16string_view name, bool show)
{
    if (const auto element = Find(name))
        element->SetHidden(!show);
}
