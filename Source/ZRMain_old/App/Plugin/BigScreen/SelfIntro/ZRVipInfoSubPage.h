#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Ctrl/FloatingTip/ZRFloatingTip.h"
#include "ZRMain_old/App/Ctrl/Photos/ImageWallCtrl.h"
#include "ZRMain_old/App/Ctrl/Photos/ZRShapedImageHelper.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/IZRDatingBaseSubPage.h"

// The card of a seat's user: name, numbers, declarations, and the photos or else the head. Until Stop, the
// card follows changes of the seat and the profile.
class ZRVipInfoSubPage : public ComExtension<ZRVipInfoSubPage, ZRDatingBaseSubPageImpl>
{
public:
    static constexpr GUID clsid = "{AAD20325-821E-447F-96C3-34B412EC50F7}"_guid;
    static constexpr GUID iid = "{C1F33B94-A55F-4C00-BCDE-8999B8398C00}"_guid;

    ZRVipInfoSubPage();

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // The card is blank if the seat is empty or null.
    void SetSeat(IZRSeat* seat);
    void Stop() override;

protected:
    void OnDestroy() override { Stop(); }

private:
    void ShowUser(IZRUser& user);
    void ShowSeatInfo(IZRUser& user);
    void ShowUserPhotos(IZRUser& user);
    void ShowNoImageTip();
    POINT GetTipPos() const;
    void OpenPhoto(size_t index);

    ComPtr<IZRSeat> m_seat;
    // The keys of the photos on the wall; no value until the wall has been filled for this user.
    std::optional<std::vector<std::u16string>> m_photos;

    ComPtr<ImageWallCtrl> m_wall;
    ZRShapedImageHelper m_head;
    ZRFloatingTip m_noImageTip;
    EventSink<IZRSeatEvt> m_seatEvents;
    EventSink<IZRUserEvt> m_userEvents;
};
