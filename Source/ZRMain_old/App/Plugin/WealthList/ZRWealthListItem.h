#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

// A row of the wealth list. The name comes with the user's profile, which is fetched only for visible rows.
class ZRWealthListItem : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{E4A82D56-9B17-4C3E-AF60-3D58C1B7E294}"_guid;

    ZRWealthListItem();

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetEntry(uint32_t rank, uint64_t uid, uint32_t wealth);

private:
    void ShowName(std::u16string_view name);

    ComPtr<IQVLabel> m_rank;
    ComPtr<IQVLabel> m_name;
    ComPtr<IQVLabel> m_wealth;
    EventSink<IZRUserEvt> m_userEvents;
};
