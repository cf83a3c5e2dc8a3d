#pragma once

#include "Platform/Gui/IQVButton.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

// Somebody to give to: the head, the name of the seat, and who sits there.
class ZRSendToItem : public ComExtension<ZRSendToItem, ControlBase<IQVButton>>
{
public:
    static constexpr GUID clsid = "{3B73DC81-CFCD-47FA-9C33-8D7D7E2ABEA6}"_guid;
    static constexpr GUID iid = "{B8F0928D-0300-484E-8D11-58DC283750FE}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // Call this when the item has its place, because the head is drawn for that size.
    void SetUser(std::u16string_view name, IZRUser* user);

private:
    void ShowNick(IZRUser& user);

    EventSink<IZRUserEvt> m_userEvents;
    ZRHeadCtrlHelper m_head;
};
