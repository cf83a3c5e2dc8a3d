#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/Wait.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRAdoreMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Ctrl/ZRAddFriend.h"
#include "ZRMain_old/App/Ctrl/ZRBadgeIconCtrlHelper.h"

#include <list>

// The page of a card that is not being edited: the user's data, declarations and badges. Below them, another
// user's card has the buttons to like the user and to make friends, and the own card has the button to edit.
class ZRProfileDetailViewCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{01E52983-B2C9-4FFE-8598-5BE11C40FA9D}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void LoadUser(IZRUser* user);
    void RefreshAdoreState();

protected:
    void OnDestroy() override;

private:
    struct Like;
    static const Like likes[2];

    void ShowUser();
    void ShowBadges();
    void ShowAdoreState();
    // Without a text the label is hidden.
    void ShowText(std::u16string_view name, std::u16string_view text);
    void OnLikeClick(const Like& like);
    void OnSendAdoreResult(const Like& like, uint32_t code);

    ComPtr<IZRUser> m_user;
    ComPtr<IZRAdoreMgr> m_adores;
    // Until the server has answered, the permission names nobody, and a like may be tried.
    ZRMakeFriendsPermissionInfo m_permission{.canLike = true, .canSuperLike = true};
    std::shared_ptr<void> m_liking[2];
    ZRAddFriend m_contacts;
    std::vector<ComPtr<IZRUserBadgeInfo>> m_badges; // those that are shown
    std::list<ZRBadgeIconCtrlHelper> m_badgeIcons;
    EventSink<IZRUserEvt> m_userEvents;
    EventSink<IZRAdoreMgrEvt> m_adoreEvents;
};
