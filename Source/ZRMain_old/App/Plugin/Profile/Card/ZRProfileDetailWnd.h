#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod/Base/Util/Report.h"
#include "ZRMain_old/App/Ctrl/Photos/ImageWallCtrl.h"
#include "ZRMain_old/App/Include/IZRProfileDetailWndInner.h"
#include "ZRMain_old/App/Plugin/Profile/Adore/ZRAdorePages.h"
#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailEditCtrl.h"
#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailHeaderCtrl.h"
#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailViewCtrl.h"
#include "ZRMain_old/App/Plugin/Profile/Card/ZRSelfProfileTabCtrl.h"
#include "ZRMain_old/App/Plugin/Profile/IZRProfileDetailWndMgr.h"

// A user's profile card: a header, the photos, and one page under them. The own card has tabs for the two
// adore lists, and can be edited. User, mode and editing decide what is shown.
class ZRProfileDetailWnd : public ControlBase<IZRProfileDetailWndInner>
{
public:
    static constexpr GUID clsid = "{88434221-4A6E-4267-A239-18A72E1D40F3}"_guid;

    // SetOwners and SetUser are to be called before Create.
    void SetOwners(IZRPlugin* plugin, IZRProfileDetailWndMgr* manager);
    void SetUser(IZRUser* user) { m_user = user; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    ComPtr<IZRUser> GetUser() const { return m_user; }
    // To be called whenever the card is asked for, also when it is open already.
    void Init(bool edit);

    void ShowAdoreOverlay(bool show) override;
    void ShowEditTip(std::u16string_view text) { m_header->ShowEditTip(text); }

protected:
    void OnDestroy() override { m_userEvents.ResetEvtSrc(); }

private:
    bool IsOwn() const;
    bool CreateChildren();
    void ShowState();
    template <class Page>
    bool ShowPage(ComPtr<Page>& page, bool show);
    void ShowUser();
    void ShowPhotos();
    bool LeaveGaps(const std::vector<std::u16string>& photos);
    void SwitchMode(ProfileCardMode mode);

    void SetEditing(bool edit);
    bool MayEdit();
    void OnEditBtnClick();
    void OnSaveBtnClick();
    void OnCancelBtnClick();

    void OnAddPicture();
    void ChangePicture(ZRPictureKind kind);
    void OnDeletePicture(size_t index);
    void OnPictureClick(size_t index);
    void Report(std::u16string_view action, std::u16string_view module, ZRUserRole targetRole = {});

    WeakPtr<IZRPlugin> m_plugin;
    WeakPtr<IZRProfileDetailWndMgr> m_manager;
    ComPtr<IZRUser> m_user;
    ProfileCardMode m_mode = ProfileCardMode::Profile;
    bool m_isEditing = false;
    int32_t m_overlays = 0;
    std::vector<std::u16string> m_photos; // the keys by place on the wall; empty where one was deleted

    const ComPtr<ZRProfileDetailHeaderCtrl> m_header = Make<ZRProfileDetailHeaderCtrl>();
    const ComPtr<ZRSelfProfileTabCtrl> m_tabs = Make<ZRSelfProfileTabCtrl>();
    const ComPtr<ImageWallCtrl> m_wall = Make<ImageWallCtrl>();
    const ComPtr<ZRProfileDetailViewCtrl> m_view = Make<ZRProfileDetailViewCtrl>();
    // These pages are built when they are first shown.
    ComPtr<ZRProfileDetailEditCtrl> m_edit;
    ComPtr<ZRAdoreMePage> m_adoreMe;
    ComPtr<ZRAdoreOtherPage> m_adoreOther;
    EventSink<IZRUserEvt> m_userEvents;
};
