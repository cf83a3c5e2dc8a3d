#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailWnd.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Ctrl/Photos/PhotoViewer.h"
#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"
#include "ZRMain_old/App/Plugin/Profile/Editor/ZRProfileImageEditorWnd.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <algorithm>

using namespace ZRUtil::Kernel;

namespace
{
constexpr size_t mostPhotos = 10;
constexpr uint32_t cellCount = 5;
constexpr uint32_t cellSize = 100;

// The own card opens with the first adore list that has entries.
ProfileCardMode FirstModeOf(IZRUser& self)
{
    return self.GetProp36()   ? ProfileCardMode::AdoreOther
           : self.GetProp37() ? ProfileCardMode::AdoreMe
                              : ProfileCardMode::Profile;
}
} // namespace

void ZRProfileDetailWnd::SetOwners(IZRPlugin* plugin, IZRProfileDetailWndMgr* manager)
{
    m_plugin = plugin;
    m_manager = manager;
}

bool ZRProfileDetailWnd::IsOwn() const { return IsSelfUser(m_user); }

HRESULT ZRProfileDetailWnd::Create(IQVElement* parent, IKZData*)
{
    if (!m_user || FAILED(LoadLayout(u"platformxtml_old:Profile.xml|ProfileDetailWnd", parent)))
        return E_FAIL;
    if (!CreateChildren())
    {
        Destroy();
        return E_FAIL;
    }
    m_header->onHeadClick = [this] { ChangePicture(ZRPictureKind::Head); };
    m_header->onFollowChange = [this] { m_view->RefreshAdoreState(); };
    m_tabs->onTabChange = [this](ProfileCardMode mode) { SwitchMode(mode); };
    m_wall->SetCellLayout(cellCount, cellSize, IsOwn());
    m_wall->SetAddCallback([this] { OnAddPicture(); });
    m_wall->SetDeleteCallback([this](size_t index) { OnDeletePicture(index); });
    m_wall->SetImageClickCallback([this](size_t index) { OnPictureClick(index); });
    On(Find(u"EditBtn"), QVEvent::Click, [this] { OnEditBtnClick(); });
    On(Find(u"SaveBtn"), QVEvent::Click, [this] { OnSaveBtnClick(); });
    On(Find(u"CancelBtn"), QVEvent::Click, [this] { OnCancelBtnClick(); });
    On(Find(u"CloseBtn"), QVEvent::Click, [this] { Close(); });

    m_userEvents->OnUserInfoChanged = [this](IZRUser*) { ShowUser(); };
    m_userEvents.SetEvtSrc(m_user);
    if (IsOwn())
        m_mode = FirstModeOf(*m_user);
    return S_OK;
}

bool ZRProfileDetailWnd::CreateChildren()
{
    m_header->SetPlugin(m_plugin.Lock());
    const std::pair<IQVElement*, std::u16string_view> places[] = {
        {m_header, u"headerFrame"}, {m_tabs, u"tabFrame"}, {m_wall, u"wallFrame"}, {m_view, u"pageFrame"}};
    for (const auto& [child, name] : places)
        if (const auto place = Find(name); !place || child->Create(place) != S_OK)
            return false;
    return true;
}

void ZRProfileDetailWnd::Init(bool edit)
{
    m_user->ForceUpdate(ZRUserLevel::Full);
    m_header->LoadUser(m_user);
    // A card that is being edited stays so when it is opened again, so that nothing typed is lost.
    SetEditing((edit || m_isEditing) && IsOwn());
    ShowUser();
}

// --- What is shown

void ZRProfileDetailWnd::ShowState()
{
    const bool isProfile = m_mode == ProfileCardMode::Profile;
    // Until the profile has come, there is no form: to save an empty one would overwrite the profile.
    const auto own = Query<IZRUserModify>(m_user);
    const bool hasForm = m_isEditing && own && own->HasProfile();
    m_header->ShowEditButtons(hasForm, m_isEditing);
    m_tabs->SelectTab(m_mode);
    m_tabs->GetParent()->SetHidden(!IsOwn() || m_isEditing);
    m_wall->ShowDeleteButtons(m_isEditing);
    m_wall->GetParent()->SetHidden(!isProfile || (m_photos.empty() && !IsOwn()));
    m_view->SetHidden(!isProfile || m_isEditing);
    if (const auto tip = Find(u"PageLoading"))
        tip->SetHidden(!isProfile ||
                       (m_isEditing ? hasForm : ZRUserTexts::IsKnown(*m_user, ZRUserLevel::Full)));
    if (ShowPage(m_edit, hasForm))
        m_edit->Load(own->GetForm(), ZRUserTexts::GetNickOrDefault(*m_user));
    if (ShowPage(m_adoreMe, m_mode == ProfileCardMode::AdoreMe))
        m_adoreMe->Refresh();
    if (ShowPage(m_adoreOther, m_mode == ProfileCardMode::AdoreOther))
        m_adoreOther->Refresh();
}

// True if the page was hidden before and is visible now.
template <class Page>
bool ZRProfileDetailWnd::ShowPage(ComPtr<Page>& page, bool show)
{
    const bool wasShown = page && !page->IsHidden();
    if (show && !page)
    {
        page = Make<Page>();
        if constexpr (requires { page->SetPlugin(nullptr); })
            page->SetPlugin(m_plugin.Lock());
        if (FAILED(page->Create(Find(u"pageFrame"))))
            page = nullptr;
    }
    if (page)
        page->SetHidden(!show);
    return page && show && !wasShown;
}

void ZRProfileDetailWnd::ShowUser()
{
    // The desktop's list of windows shows the caption.
    SetCaption(ZRUserTexts::GetNickOrDefault(*m_user));
    ShowPhotos();
    // A page may have waited for the profile.
    ShowState();
}

// Sets the photos only if they have changed, since the wall would return to its first page.
void ZRProfileDetailWnd::ShowPhotos()
{
    std::vector<std::u16string> photos = m_user->GetPhotoList();
    if (photos == m_photos || (m_isEditing && LeaveGaps(photos)))
        return;
    m_photos = photos;
    ResolveUserPicUrls(photos, 120);
    m_wall->SetImageList(std::move(photos));
}

// Until the editing ends, a deleted photo leaves its place empty: the next one would come under the pointer
// of a hand that still clicks. False if there are new photos.
bool ZRProfileDetailWnd::LeaveGaps(const std::vector<std::u16string>& photos)
{
    std::vector<std::u16string> places = m_photos;
    auto next = photos.begin();
    for (std::u16string& place : places)
        if (next != photos.end() && place == *next)
            ++next;
        else
            place.clear();
    if (next != photos.end())
        return false;
    for (size_t index = 0; index < places.size(); ++index)
        if (places[index] != m_photos[index])
            m_wall->RemoveImage(index);
    m_photos = std::move(places);
    return true;
}

void ZRProfileDetailWnd::SwitchMode(ProfileCardMode mode)
{
    m_mode = mode;
    ShowState();
}

void ZRProfileDetailWnd::ShowAdoreOverlay(bool show)
{
    m_overlays += show ? 1 : -1;
    if (const auto overlay = Find(u"adoreInfoOverlay"))
        overlay->SetHidden(m_overlays <= 0);
}

// --- Editing

void ZRProfileDetailWnd::SetEditing(bool edit)
{
    m_isEditing = edit;
    ShowPhotos();
    if (edit)
        m_mode = ProfileCardMode::Profile;
    else
        m_view->LoadUser(m_user);
    ShowState();
}

// Users who host, have a seat or wait for one cannot edit their profile: everybody may be looking at it.
bool ZRProfileDetailWnd::MayEdit()
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const uint64_t self = m_user->GetUid();
    if (!IsUserInWaitingList(self, room) && !IsUserOnSeat(self, room) && !IsSelfHost(room))
        return true;
    ShowEditTip(KZLoadString(u"Profile_VIP_Edit_Tip"));
    return false;
}

void ZRProfileDetailWnd::OnEditBtnClick()
{
    if (!MayEdit())
        return;
    SetEditing(true);
    Report(u"pv", u"user_edit");
    Report(u"click", u"edit");
}

void ZRProfileDetailWnd::OnSaveBtnClick()
{
    const auto manager = m_manager.Lock();
    if (!manager || !m_edit || !MayEdit())
        return;
    const auto form = m_edit->Read();
    if (!form)
        return;
    manager->Save(*form, m_edit->GetLoaded());
    SetEditing(false);
}

void ZRProfileDetailWnd::OnCancelBtnClick()
{
    if (const auto profile = Query<IZRUserModify>(m_user))
        profile->DropForm();
    SetEditing(false);
    Report(u"click", u"edit_cancel");
}

// --- Pictures

void ZRProfileDetailWnd::OnAddPicture()
{
    if (m_user->GetPhotoList().size() >= mostPhotos)
        return ZRUtil::ShowPrompt(this, u"UploadImageLimit");
    ChangePicture(ZRPictureKind::Photo);
}

void ZRProfileDetailWnd::ChangePicture(ZRPictureKind kind)
{
    const auto manager = m_manager.Lock();
    // The card may be closed while the user picks a picture.
    const std::u16string file = ZRProfileImageEditorWnd::PickAndCut(this, kind);
    if (manager && !file.empty())
        manager->Upload(kind, file);
}

// The photo disappears from the wall when the server has accepted the change.
void ZRProfileDetailWnd::OnDeletePicture(size_t index)
{
    const auto profile = Query<IZRUserModify>(m_user);
    if (!profile || index >= m_photos.size())
        return;
    profile->DeletePhotos({&m_photos[index], 1});
    profile->Commit();
}

void ZRProfileDetailWnd::OnPictureClick(size_t index)
{
    const std::vector<std::u16string> photos = m_user->GetPhotoList();
    ZRUtil::ViewPhotos(photos, size_t(std::ranges::find(photos, m_photos.at(index)) - photos.begin()));
    Report(u"click", u"see_photo", GetUserRoomRole(m_user->GetUid(), ZRAppUtil::GetRoom(m_plugin.Lock())));
}

void ZRProfileDetailWnd::Report(std::u16string_view action, std::u16string_view module, ZRUserRole targetRole)
{
    ZRUtil::Report::ReportInRoom(action, module, ZRAppUtil::GetRoom(m_plugin.Lock()), targetRole);
}
