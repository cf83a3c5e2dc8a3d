#include "ZRMain_old/App/Ctrl/ZRLiveAppButtonLogic.h"

#include "Platform/Core/Log.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Report.h"
#include "ZRMain_old/App/Include/IZRMigrateToFlickPlugin.h"
#include "ZRMain_old/App/ZRAppUtil.h"

void ZRLiveAppButtonLogic::Init(IQVElement* control, IZRPlugin* plugin)
{
    m_plugin = plugin;
    m_button = control->FindByName(u"LiveOnFlickBtn");
    if (!m_button)
        return;
    m_listener.On(m_button, QVEvent::Click, [this] { OnMigrateToFlickBtnClick(); });
    m_events->OnFlickAppUserInfo = [this](const FlickAppUserInfo& account)
    {
        if (account.zr_uid == m_uid)
            ShowButton();
    };
    m_events.SetEvtSrc(Util::Core::GetService<IZRUserMgr>());
}

void ZRLiveAppButtonLogic::SetUser(uint64_t uid)
{
    m_uid = uid;
    ShowButton();
}

void ZRLiveAppButtonLogic::OpenProfileCard() const
{
    if (!m_uid)
        return;
    if (!ZRUtil::Core::IsSelf(m_uid))
        ZRUtil::Report::ReportAction(u"others_home_view", 0, m_place, 0, u"lirio_migrate");
    ZRAppUtil::ShowProfileCard(m_plugin.Lock(), m_uid);
}

void ZRLiveAppButtonLogic::ShowButton()
{
    if (m_button)
        m_button->SetHidden(ZRUtil::Core::IsSelf(m_uid) || !ZRAppUtil::IsMigratedToFlick(m_uid));
}

void ZRLiveAppButtonLogic::OnMigrateToFlickBtnClick()
{
    const auto users = Util::Core::GetService<IZRUserMgr>();
    if (!users)
        return;
    Util::Log::Write(Util::Log::Information, u"ZRMigrateToFlick", u"OnMigrateToFlickBtnClick");
    ZRUtil::Report::ReportAction(u"entrance_click", 0, m_place, 0, u"lirio_migrate");
    if (const auto guide =
            ZRAppUtil::GetPlugin<IZRMigrateToFlickPlugin>(m_plugin.Lock(), ZRPluginKey::MigrateToFlick))
        guide->ShowFirstPhaseGuidePage(users->GetFlickAppUserInfo(m_uid));
}
