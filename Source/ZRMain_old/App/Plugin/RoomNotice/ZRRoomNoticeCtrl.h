#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"

// The panel around the notice: with the editor for the owner and for super administrators, and with the plain
// view for all others. The role counts that the user has when it is built.
class ZRRoomNoticeCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{59E8BB2A-AA12-4803-AFE9-39F78DF4B54B}"_guid;

    // The event by which it asks its owner to close it.
    static constexpr uint32_t CloseRequest = 65537;

    // To be called before Create.
    void SetRoom(IZRRoom* room) { m_room = room; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    template <class Body>
    void BuildBody();

    ComPtr<IZRRoom> m_room;
};
