#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRVipInfoSubPage.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "ZRMain_old/App/Ctrl/Photos/PhotoViewer.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"
#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"

#include <algorithm>

using Util::Text::FromNumber;

namespace
{
constexpr uint32_t photosInARow = 3;
constexpr uint32_t photoCell = 100;
constexpr POINT tipOnWall{50, 32};

// The sizes that the servers are asked for.
constexpr int32_t smallPhoto = 120;
constexpr int32_t headSize = 160;

constexpr struct
{
    std::u16string_view label;
    std::u16string_view leadKey;
    std::u16string (IZRUser::*get)();
} declarations[] = {
    {u"UserTag", u"ProfileDetailDatingDeclarationHeis", &IZRUser::GetDeclarationHeIs},
    {u"Trend", u"ProfileDetailDatingDeclarationWant", &IZRUser::GetDeclarationWant},
    {u"Dosomething", u"ProfileDetailDatingDeclarationTogether", &IZRUser::GetDeclarationTogether}};

constexpr std::u16string_view frames[] = {u"Blank", u"Content", u"ImageFrm"};
constexpr std::u16string_view labels[] = {u"VipName", u"Popularity", u"GiftAmount",
                                          u"UserTag", u"Trend",      u"Dosomething"};
} // namespace

ZRVipInfoSubPage::ZRVipInfoSubPage() : m_head(GetDefaultHead(ZRGender::Male))
{
    m_seatEvents->OnUserChange = [this](IZRSeat* seat, IZRUser*)
    {
        if (seat == m_seat)
            SetSeat(seat);
    };
    m_userEvents->OnUserInfoChanged = [this](IZRUser* user)
    {
        if (m_seat && user == m_seat->GetUser())
            ShowUser(*user);
    };
}

HRESULT ZRVipInfoSubPage::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|VipInfoSubPage", parent)))
        return E_FAIL;
    const auto head = Find<IQVImage>(u"head");
    if (!head || !std::ranges::all_of(frames, [this](auto name) { return bool(Find(name)); }) ||
        !std::ranges::all_of(labels, [this](auto name) { return bool(Find<IQVLabel>(name)); }))
        return E_FAIL;
    m_wall = BuildIn<ImageWallCtrl>(Find(u"ImageFrm"));
    if (!m_wall)
        return E_FAIL;
    m_wall->SetCellLayout(photosInARow, photoCell, false);
    m_wall->SetImageClickCallback([this](size_t index) { OpenPhoto(index); });
    m_head.SetElement(head);
    OnMessageOf(this, QVMsg::Sized, [this](QVMessage&) { m_noImageTip.SetPos(GetTipPos()); });
    return S_OK;
}

void ZRVipInfoSubPage::SetSeat(IZRSeat* seat)
{
    const ComPtr<IZRSeat> held = seat;
    Stop();
    const auto user = seat ? seat->GetUser() : nullptr;
    m_seat = seat;
    m_seatEvents.SetEvtSrc(seat);
    m_userEvents.SetEvtSrc(user);
    Find(u"Content")->SetHidden(!user);
    Find(u"Blank")->SetHidden(user);
    if (user)
        ShowUser(*user);
}

void ZRVipInfoSubPage::Stop()
{
    m_seat = nullptr;
    m_seatEvents.ResetEvtSrc();
    m_userEvents.ResetEvtSrc();
    m_photos.reset();
    m_head.SetImageUrl({});
    m_noImageTip.SetVisible(false);
    if (m_wall)
        m_wall->SetImageList({});
}

void ZRVipInfoSubPage::ShowUser(IZRUser& user)
{
    ShowSeatInfo(user);
    ShowUserPhotos(user);
    m_noImageTip.SetPos(GetTipPos());
}

void ZRVipInfoSubPage::ShowSeatInfo(IZRUser& user)
{
    const auto write = [this](std::u16string_view name, const std::u16string& text)
    {
        const auto label = Find<IQVLabel>(name);
        label->SetText(text);
        label->SetTooltip(text);
        label->SetHidden(text.empty());
    };
    const bool isHost = m_seat->GetSeatType() == ZRSeatType::Host;
    write(u"VipName", isHost ? KZLoadString(u"HostTag") : ZRUserTexts::GetGuestName(*m_seat, user.GetNick()));
    if (const auto facts = Find(u"facts"))
        facts->SetHidden(!ZRUserTexts::IsKnown(user, ZRUserLevel::Brief));
    write(u"Popularity", FromNumber(user.GetPopularity()));
    write(u"GiftAmount", FromNumber(user.GetGiftAmount()));
    for (const auto& [label, leadKey, get] : declarations)
    {
        const std::u16string declaration = (user.*get)();
        write(label, declaration.empty() ? u"" : KZLoadString(leadKey) + u"：" + declaration);
    }
}

void ZRVipInfoSubPage::ShowUserPhotos(IZRUser& user)
{
    auto photos = user.GetPhotoList();
    const bool hasPhotos = !photos.empty();
    // Until the whole profile has come, an empty list does not mean that the user has no photos.
    const bool hasNone = photos.empty() && (m_photos || ZRUserTexts::IsKnown(user, ZRUserLevel::Full));
    Find(u"head")->SetHidden(!hasNone);
    if (const auto emptyWall = Find(u"NoImage"))
        emptyWall->SetHidden(!hasNone);
    if (!hasPhotos && !hasNone)
        return;
    if (hasNone)
        m_head.SetImageUrl(ZRUtil::Kernel::MakeHeadImageUrl(user.GetHeadUrl(), headSize),
                           GetDefaultHead(user.GetGender()));

    // Each gift changes the profile. That must neither turn the wall back nor bring up a tip that was closed.
    if (std::exchange(m_photos, photos) == photos)
        return;
    ZRUtil::Kernel::ResolveUserPicUrls(photos, smallPhoto);
    m_wall->SetImageList(std::move(photos));
    m_wall->SetHidden(!hasPhotos);
    hasPhotos ? m_noImageTip.SetVisible(false) : ShowNoImageTip();
}

void ZRVipInfoSubPage::ShowNoImageTip()
{
    if (!m_noImageTip.IsShown())
        m_noImageTip.Show(KZLoadString(u"VipNoImgTip"), this, GetTipPos());
    m_noImageTip.SetVisible(true);
}

POINT ZRVipInfoSubPage::GetTipPos() const
{
    const RECT page = GetRectInWindow();
    const RECT wall = m_wall->GetRectInWindow();
    return Moved({wall.left - page.left, wall.top - page.top}, tipOnWall);
}

void ZRVipInfoSubPage::OpenPhoto(size_t index)
{
    if (m_photos)
        ZRUtil::ViewPhotos(*m_photos, index);
}
