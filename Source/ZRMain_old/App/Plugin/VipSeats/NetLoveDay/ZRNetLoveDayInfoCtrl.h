#pragma once

#include "Platform/Gui/IQVImage.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Ctrl/ZRBadgeIconCtrlHelper.h"

// Where a user stands in the love-day ranking; 0 is no rank.
struct ZRNetLoveDayUserInfo
{
    uint64_t uid = 0;
    uint64_t dayRank = 0;
    uint64_t totalRank = 0;
    std::u16string contributor; // who admires the user most
};

// The love-day rank and badges of a seat's user. Layouts place it by its class.
struct IZRNetLoveDayInfoCtrl : ComExtension<IZRNetLoveDayInfoCtrl, IQVControl>
{
    static constexpr GUID iid = "{8D68DF3B-929D-4D05-B4F7-519FB7928528}"_guid;

    virtual void SetSeat(IZRSeat* seat) = 0;
    virtual void SetNetLoveDayUserInfo(const ZRNetLoveDayUserInfo& info) = 0;
    virtual void HideInfo() = 0;
};

class ZRNetLoveDayInfoCtrl : public ControlBase<IZRNetLoveDayInfoCtrl>
{
public:
    static constexpr GUID clsid = "{4278C7E7-A6B0-4E33-A2D3-9224C393E51D}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetSeat(IZRSeat* seat) override { m_seat = seat; }
    void SetNetLoveDayUserInfo(const ZRNetLoveDayUserInfo& info) override;
    void HideInfo() override { SetHidden(true); }

private:
    void Show(std::u16string_view name, const std::u16string& text);
    void ShowBadges(IZRUser* user);

    ComPtr<IZRSeat> m_seat;
    std::vector<std::unique_ptr<ZRBadgeIconCtrlHelper>> m_badges;
};
