#include "ZRMain_old/App/Plugin/VisitorList/ZRVisitorListPlugin.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"

ZRVisitorListPlugin::ZRVisitorListPlugin() : ZRTabPlugin(u"TB_VisitorList")
{
    m_roomEvents->OnRoomInfoChange = [this](IZRRoom* room) { UpdateTabTitle(room->GetUserCount()); };
    m_visitorEvents->OnVisitorList = [this](IZRVisitorMgr* visitors, uint32_t, uint32_t code)
    {
        if (code == 0)
            UpdateTabTitle(visitors->GetVisitorCount());
    };
}

void ZRVisitorListPlugin::OnInit()
{
    ZRTabPlugin::OnInit();
    const auto room = GetRoom();
    UpdateTabTitle(room ? room->GetUserCount() : 0);
    m_roomEvents.SetEvtSrc(room);
}

void ZRVisitorListPlugin::OnUninit()
{
    m_roomEvents.ResetEvtSrc();
    m_visitorEvents.ResetEvtSrc();
    ZRTabPlugin::OnUninit();
}

void ZRVisitorListPlugin::OnPageCreated()
{
    m_roomEvents.ResetEvtSrc();
    m_visitorEvents.SetEvtSrc(GetRoom()->GetVisitorMgr());
}

void ZRVisitorListPlugin::UpdateTabTitle(uint32_t count)
{
    if (const auto tab = GetTab())
        tab->SetText(count ? Format(KZLoadString(u"HowManyOnline"), count) : KZLoadString(u"Visitor"));
}
