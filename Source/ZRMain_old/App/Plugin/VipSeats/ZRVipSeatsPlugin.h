#pragma once

#include "ZRMain_old/App/Include/IZRVipSeatsPlugin.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRMyAudioCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipZoneCtrl.h"

// The seats of the room window with the own audio, and the room's date.
class ZRVipSeatsPlugin : public ComClass<IZRPluginImpl<IZRVipSeatsPlugin>>
{
public:
    static constexpr GUID clsid = "{6664AAD3-9686-4B77-B04F-7062C41CEFB7}"_guid;

    ComPtr<IZRDatingProcess> GetDatingProcess() override { return m_process; }

protected:
    void OnInit() override;
    void OnUninit() override;

private:
    ComPtr<IZRDatingProcess> m_process;
    ComPtr<ZRVipZoneCtrl> m_zone;
    ComPtr<ZRMyAudioCtrl> m_audioBar;
};
