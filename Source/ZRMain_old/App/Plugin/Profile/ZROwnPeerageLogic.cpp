#include "ZRMain_old/App/Plugin/Profile/ZROwnPeerageLogic.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"

void ZROwnPeerageLogic::Init(IQVElement* panel, IZRPlugin* plugin)
{
    m_badge = panel->FindByName<IQVImage>(u"peerages");
    m_name = panel->FindByName(u"name");
    const auto room = plugin ? plugin->GetRoom() : nullptr;
    if (!m_badge || !m_name || !room)
        return;
    m_tip.SetPlugin(plugin);
    m_userEvents->OnUserInfoChanged = [this](IZRUser* self) { UpdatePeerage(self->GetPeeragesInfo()); };
    m_visitorEvents->OnVisitorPeeragesChange = [this](IZRVisitor* visitor, bool)
    {
        if (visitor && ZRUtil::Core::IsSelf(visitor->GetUid()))
            UpdatePeerage(visitor->GetPeeragesInfo());
    };
    m_userEvents.SetEvtSrc(ZRUtil::Kernel::GetSelfUser());
    m_visitorEvents.SetEvtSrc(room->GetVisitorMgr());
}

void ZROwnPeerageLogic::UpdatePeerage(const ZRPeeragesInfo& peerage)
{
    m_name->SetWidth(m_tip.Init(m_badge, peerage, true, false) ? 86 : 150);
}
