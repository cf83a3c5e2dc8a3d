#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/ZRUserInfoCtrlLogic.h"

struct IZRSeat;

// A guest who speaks with another: the head, and the name on a band in the colour of the seat's row.
class ZRSeatUserItem : public ComExtension<ZRSeatUserItem, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{996F09FC-32CE-4815-A06D-E206C9A607B2}"_guid;
    static constexpr GUID iid = "{D4593A8E-F0CB-492C-8BCA-4CD4CC0A54DA}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // Shows the seat's current user. The head's picture is chosen for the item's current size.
    void SetSeat(IZRSeat* seat);

protected:
    void OnDestroy() override { m_userInfo.SetUser(this, nullptr); }

private:
    // Fits head, name and band to the item's size.
    void UpdateLayout();

    ComPtr<IQVElement> m_head;
    ComPtr<IQVElement> m_name;
    ComPtr<IQVElement> m_band;
    ZRUserInfoCtrlLogic m_userInfo;
};
