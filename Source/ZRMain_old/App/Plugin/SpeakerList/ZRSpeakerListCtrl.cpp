#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListCtrl.h"

#include "VUdod/Base/Util/Core.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRSpeakerListCtrl::ZRSpeakerListCtrl()
{
    m_speakerEvents->OnSpeakerListChange = [this](IZRSpeakerMgr* speakers)
    { m_rows.SetEntries(speakers->GetSpeakerList()); };
}

HRESULT ZRSpeakerListCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:SpeakerList\\SpeakerList.xml|SpeakerListPage", parent)))
        return E_FAIL;
    if (!m_rows.Init({.view = Find<IQVListView>(u"SpeakerListView"),
                      .frame = u"platformxtml:SpeakerList\\SpeakerList.xml|ItemFrame",
                      .prepare = [this](auto& row) { row.SetPlugin(m_plugin.Lock()); },
                      .bind = [](auto& row, auto& speaker, size_t) { row.SetSpeakerInfo(speaker); },
                      .whileEmpty = {Find(u"EmptyTip")}}))
        return E_FAIL;
    const auto av = ZRUtil::AV::GetRoomAV(ZRAppUtil::GetRoomId(m_plugin.Lock()));
    const auto speakers = av ? av->GetSpeakerMgr() : nullptr;
    m_speakerEvents.SetEvtSrc(speakers);
    m_rows.SetEntries(speakers ? speakers->GetSpeakerList() : std::vector<ZRSpeakerInfo>());
    return S_OK;
}

void ZRSpeakerListCtrl::OnDestroy()
{
    m_speakerEvents.ResetEvtSrc();
    ControlBase::OnDestroy();
}
