#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverPairAniItem.h"

#include "Platform/Core/Encode.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"

namespace
{
constexpr uint32_t swfIdOfTheMovie = 2;
constexpr char16_t movie[] = u"platformmisc:\\animation\\dating\\hand_effect_for_fresh.swf";

// The movie cannot wait for a download. If the large head is not on disk yet, a smaller one will do that the
// room has shown already.
std::u16string GetFlashAvatarPath(IZRUser& user)
{
    for (const int32_t size : {120, 100, 80})
    {
        const auto url = ZRUtil::Kernel::MakeHeadImageUrl(user.GetHeadUrl(), size);
        if (const auto file = CachedHttpDownload::GetCachePath(url); FS::IsFileExist(file))
            return FS::ConvertToPureFile(file);
    }
    return FS::ConvertToPureFile(GetDefaultHead(user.GetGender()));
}

// False when nobody is there to play it.
bool AskForMovie(const std::u16string& url)
{
    using Events = IFullScreenAnimationEventExt;
    const auto point = Util::Core::GetExtensionPoint(Events::iid);
    if (!point)
        return false;
    const Util::Perf::Scope measured(u"*.ExtPt-CallExten<%s>", "OnShow(sUrl, kAnimationType_Hand)");
    bool isTaken = false;
    for (const KZExtension& extension : point->Extensions().All())
        isTaken |= SUCCEEDED(Call(Query<Events>(extension.object).Get(), &Events::OnShow, url,
                                  ZRFullScreenAnimationType::Hand));
    return isTaken;
}
} // namespace

ZRLoverPairAniItem::ZRLoverPairAniItem()
{
    m_movieEvents->OnDone = [this](std::u16string_view url, ZRFullScreenAnimationType)
    {
        if (!m_flashUrl.empty() && url == m_flashUrl)
            Finish();
    };
}

HRESULT ZRLoverPairAniItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|LoverPairAniItem", parent)))
    {
        Util::Log::Write(Util::Log::Failure, u"ZRLoverPairAniItem", u"Create fail!");
        return E_FAIL;
    }
    m_manItem = BuildIn<ZRMaleLoverItem>(Find(u"ItemContainer"));
    m_womanItem = BuildIn<ZRFemaleLoverItem>(Find(u"ItemContainer"));
    m_cast = {m_manItem, m_womanItem, Find(u"GenderLogo"), Find(u"HeartPieces")};
    if (!m_cast.man || !m_cast.woman || !m_cast.logo || !m_cast.heart)
        return E_FAIL;
    SetLoverMode(ZRLoverMode::Large);
    LoverPairAnimation::PlaceWaiting(m_cast);
    return S_OK;
}

void ZRLoverPairAniItem::OnDestroy()
{
    StopAnimation();
    m_movieEvents.Unregister();
}

void ZRLoverPairAniItem::SetLovers(IZRUser* man, IZRUser* woman)
{
    m_man = man;
    m_woman = woman;
    m_manItem->SetUser(man);
    m_womanItem->SetUser(woman);
}

void ZRLoverPairAniItem::SetMode(ZRLoverMode mode)
{
    SetLoverMode(mode);
    m_cast.heart->SetHidden(true);
    m_cast.logo->SetHidden(true);
    LoverPairAnimation::PlaceResting(m_cast);
}

void ZRLoverPairAniItem::SetLoverMode(ZRLoverMode mode)
{
    m_manItem->SetMode(mode);
    m_womanItem->SetMode(mode);
    const SIZE size = LoverPairAnimation::GetStageSize(m_cast);
    SetSize(size.cx, size.cy);
}

void ZRLoverPairAniItem::StartAnimation(std::function<void()> onDone)
{
    StopAnimation();
    m_onDone = std::move(onDone);
    if (m_man->GetSwfId() == swfIdOfTheMovie || m_woman->GetSwfId() == swfIdOfTheMovie)
        ShowSpecAnimation();
    else
        m_animation.emplace(m_cast, [this] { Finish(); });
}

void ZRLoverPairAniItem::StopAnimation()
{
    m_onDone = nullptr;
    m_animation.reset();
    m_flashUrl.clear();
}

void ZRLoverPairAniItem::ShowSpecAnimation()
{
    const ComPtr<IQVElement> held = this;
    const std::u16string url =
        Format(u"%s?man_avatar=%s&woman_avatar=%s&man_name=%s&woman_name=%s", FS::ConvertToPureFile(movie),
               GetFlashAvatarPath(*m_man), GetFlashAvatarPath(*m_woman),
               Util::Encode::EncodeUrl(m_man->GetNick()), Util::Encode::EncodeUrl(m_woman->GetNick()));
    m_flashUrl = url;
    if (!AskForMovie(url))
        Finish();
}

void ZRLoverPairAniItem::Finish()
{
    const ComPtr<IQVElement> held = this;
    const auto onDone = m_onDone;
    StopAnimation();
    if (onDone)
        onDone();
}
