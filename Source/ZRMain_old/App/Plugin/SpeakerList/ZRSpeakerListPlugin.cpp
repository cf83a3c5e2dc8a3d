#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListPlugin.h"

#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRSpeakerListPlugin::ZRSpeakerListPlugin() : ZRTabPlugin(u"TB_SpeakerList")
{
    m_processEvents->OnHostChanged = [this](IZRDatingProcess*, IZRUser*) { UpdateTab(); };
}

void ZRSpeakerListPlugin::OnInit()
{
    ZRTabPlugin::OnInit();
    m_processEvents.SetEvtSrc(ZRAppUtil::GetDatingProcess(this));
    UpdateTab();
}

void ZRSpeakerListPlugin::OnUninit()
{
    m_processEvents.ResetEvtSrc();
    ZRTabPlugin::OnUninit();
}

void ZRSpeakerListPlugin::UpdateTab()
{
    const auto room = GetRoom();
    const bool isSuperAdmin = room && room->GetSelfRole() == ZRRoomRole::SuperAdmin;
    if (const auto center = GetPluginCenter())
        center->ShowSpeakerListTab(isSuperAdmin || ZRUtil::Kernel::IsSelfHost(room));
}
