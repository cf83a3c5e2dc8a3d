#include "ZRMain_old/App/Plugin/MigrateToFlick/ZRMigrateToFlickPlugin.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Encode.h"
#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/ZRAppUtil.h"

using Util::Encode::EncodeUrl;
using ZRMigrateToFlick::Page;

struct ZRMigrateToFlick::Page
{
    std::u16string_view window; // its node in the layout
    std::u16string_view file;
    std::u16string_view logLine;
    std::string_view lastShowKey = {};
};

namespace
{
constexpr Page anchorPage{u"FlickAnchorWnd", u"index.html", u"一期引导页，url = %s"};
constexpr Page guidePage{u"FlickGuideWnd", u"guide.html", u"二期引导页弹窗: %s",
                         "SecondPhaseGuidePageLastShowTime"};
constexpr Page privilegePage{u"FlickPrivilegeWnd", u"dialog.html", u"二期特权扶持: %s",
                             "SecondPhasePrivilegePageLastShowTime"};

constexpr std::u16string_view logTag = u"ZRMigrateToFlick";

std::u16string AnchorQuery(const FlickAppUserInfo& anchor)
{
    constexpr int32_t headSize = 80;
    const auto user = ZRUtil::Kernel::GetUser(anchor.zr_uid);
    const std::u16string head = user ? ZRUtil::Kernel::MakeHeadImageUrl(user->GetHeadUrl(), headSize) : u"";
    return Format(
        u"?selfUId=%llu&anchorFlickId=%llu&anchorUin=%llu&anchorHead=%s&anchorNick=%s&anchorFlickUId=%llu",
        ZRUtil::Core::GetSelfUid(), anchor.flick_id, anchor.uin, EncodeUrl(head),
        EncodeUrl(ZRUtil::Kernel::GetNickByUid(anchor.zr_uid)), anchor.flick_uid);
}

std::u16string PrivilegeQuery(const FlickAppUserInfo& self)
{
    const std::u16string nick = EncodeUrl(ZRUtil::Kernel::GetNickByUid(self.zr_uid));
    return Format(u"?userNick=%s&isFlickUser=%s", nick.empty() ? KZLoadString(u"SomeUser") : nick,
                  self.flick_id ? u"true" : u"false");
}

ComPtr<IZRKeyValueDomain> OpenStore() { return ZRUtil::Core::OpenStore(u"ZRMigrateToFlickDomain"); }

// The last showing is kept as a tick count; one in the future is from before the computer's last start.
bool IsDue(const Page& page, uint64_t intervalSeconds)
{
    if (!intervalSeconds)
        return false;
    const auto store = OpenStore();
    const uint32_t last = store ? uint32_t(store->GetInt(page.lastShowKey)) : 0;
    const uint32_t now = Clock::GetTickCount();
    return !last || last > now || (now - last) / 1000 > intervalSeconds;
}

void NoteShowing(const Page& page)
{
    const auto store = OpenStore();
    if (!store)
        return;
    const uint32_t now = Clock::GetTickCount();
    store->SetInt(page.lastShowKey, int32_t(now));
    Util::Log::Write(Util::Log::Information, logTag, u"write to db: key = %s, value = %llu", page.lastShowKey,
                     now);
}
} // namespace

void ZRMigrateToFlickPlugin::OnInit()
{
    m_users = Util::Core::GetService<IZRUserMgr>();
    if (!m_users)
        return;
    m_userEvents->OnFlickAppUserInfo = [this](const FlickAppUserInfo& user)
    { OnUserFlickAppInfoUpdated(user); };
    m_userEvents.SetEvtSrc(m_users);
    m_users->RequestUpdate(ZRUtil::Core::GetSelfUid(), ZRUserLevel::Brief);
}

void ZRMigrateToFlickPlugin::ShowFirstPhaseGuidePage(const FlickAppUserInfo& anchor)
{
    const auto build = [&] { return BuildWindow(anchorPage, AnchorQuery(anchor)); };
    if (const auto window = m_firstPhaseWindows.Open(this, build, anchor.zr_uid))
    {
        window->Open();
        window->Raise();
    }
}

// The intervals come with the record of any user. The signed-in user's own record is the last one that counts
// in this visit.
void ZRMigrateToFlickPlugin::OnUserFlickAppInfoUpdated(const FlickAppUserInfo& user)
{
    const FlickFrequencies intervals = m_users->GetFlickFrequencies();
    ShowSecondPhasePage(guidePage, intervals.guide);
    if (!ZRUtil::Core::IsSelf(user.zr_uid))
        return;
    m_userEvents.ResetEvtSrc();
    if (!user.in_white_list)
        return;
    Util::Log::Write(Util::Log::Information, logTag, u"特权扶持白名单用户, uid = %llu", user.zr_uid);
    ShowSecondPhasePage(privilegePage, intervals.privilege, PrivilegeQuery(user));
}

void ZRMigrateToFlickPlugin::ShowSecondPhasePage(const Page& page, uint64_t interval,
                                                 std::u16string_view query)
{
    if (m_isSecondPhaseShown || !IsDue(page, interval))
        return;
    m_isSecondPhaseShown = true;
    if (const auto window = m_secondPhaseWindow.Open(this, [&] { return BuildWindow(page, query); }))
    {
        window->Show();
        NoteShowing(page);
    }
}

ComPtr<ZRMigrateToFlick::PopupWebWindow> ZRMigrateToFlickPlugin::BuildWindow(const Page& page,
                                                                             std::u16string_view query)
{
    const std::u16string address =
        Format(u"%s/tessaly/pc/user_migrate/%s%s", KZLoadString(u"URL_Migration"), page.file, query);
    Util::Log::Write(Util::Log::Information, logTag, page.logLine, address);
    const auto window = Make<ZRMigrateToFlick::PopupWebWindow>();
    window->Build(ZRAppUtil::GetMainWnd(this), page.window, address);
    return window;
}
