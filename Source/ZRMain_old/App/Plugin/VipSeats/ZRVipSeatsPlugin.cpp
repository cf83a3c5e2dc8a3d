#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatsPlugin.h"

#include "VUdod/Base/Util/Report.h"

void ZRVipSeatsPlugin::OnInit()
{
    const auto room = GetRoom();
    m_process = Util::Core::CreateObject<IZRDatingProcess>(IZRDatingProcess::clsid);
    if (m_process && !m_process->SetRoom(room))
        m_process = nullptr;

    m_zone = Make<ZRVipZoneCtrl>();
    m_zone->SetPlugin(this);
    m_zone->Create(GetPluginCenter()->GetRegion(ZRRegion::VipSeats));
    m_audioBar = Make<ZRMyAudioCtrl>();
    m_audioBar->SetPlugin(this);
    m_audioBar->Create(GetPluginCenter()->GetRegion(ZRRegion::MainFrame));
    ZRUtil::Report::ReportInRoom(u"pv", u"date_main", room);
}

void ZRVipSeatsPlugin::OnUninit()
{
    m_audioBar->Destroy();
    m_audioBar = nullptr;
    m_zone->Destroy();
    m_zone = nullptr;
}
