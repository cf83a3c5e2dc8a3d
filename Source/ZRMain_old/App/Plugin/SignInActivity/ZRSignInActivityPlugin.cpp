#include "ZRMain_old/App/Plugin/SignInActivity/ZRSignInActivityPlugin.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Env.h"
#include "ZRMain_old/App/ZRAppUtil.h"

void ZRSignInActivityPlugin::OnInit()
{
    if (ZRUtil::Env::GetAutoTest())
        return;
    m_tips = Make<SignInTipsCtrl>();
    m_window = Make<SignInActivityCtrl>();
    m_hall.Start(this, [this](bool isInHall) { OnTabChanged(isInHall); });
    InitSignEntry();
    if (ZRUtil::Core::IsFirstTime(u"ZRSignInActivityPlugin", "HasShownTipWnd"))
        m_tips->Create(ZRAppUtil::GetMainWndParentHwnd(this),
                       u"platformxtml:SignInActivity\\SignInActivity.xml|TipsWindow");
}

void ZRSignInActivityPlugin::OnUninit()
{
    m_hall.Stop();
    m_listener.LeaveAll();
    m_tips = nullptr;
    m_window = nullptr;
}

void ZRSignInActivityPlugin::InitSignEntry()
{
    const auto panel = GetPluginCenter()->GetRegion(ZRRegion::Profile);
    for (const std::u16string_view name : {u"SignTxt", u"SignButton"})
        if (const auto entry = panel ? panel->FindByName(name) : nullptr)
        {
            entry->SetHidden(false);
            m_listener.On(entry, QVEvent::Click, [this] { ShowSignInActivityWnd(); });
        }
}

// A window that is open stays, and loads its page again.
void ZRSignInActivityPlugin::ShowSignInActivityWnd()
{
    m_window->Create(ZRAppUtil::GetMainWndParentHwnd(this),
                     u"platformxtml:SignInActivity\\SignInActivity.xml|ActivityWindow");
    m_window->StartLoad(KZLoadString(u"URL_SignInActivity"));
}

void ZRSignInActivityPlugin::OnTabChanged(bool isInHall)
{
    if (!isInHall)
        return;
    m_tips->Close();
    m_window->Close();
}
