#include "ZRMain_old/App/Ctrl/ZRUserActionButtonLogic.h"

#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/ZRAppUtil.h"

void ZRUserActionButtonLogic::SetUser(IQVElement* control, IZRUser* user)
{
    m_user = user;
    if (!m_button && control && !m_buttonName.empty())
        if ((m_button = control->FindByName<IQVButton>(m_buttonName)))
            m_listener.On(m_button, QVEvent::Click,
                          [this]
                          {
                              if (m_user)
                                  OnButtonClick(m_plugin.Lock(), m_user->GetUid());
                          });
    if (m_button)
        m_button->SetHidden(!user);
}

void ZRUserInfoCardButtonLogic::OnButtonClick(IZRPlugin* plugin, uint64_t uid)
{
    ZRAppUtil::ShowProfileCard(plugin, uid);
}

void ZRUserInfoSendPMButtonLogic::OnButtonClick(IZRPlugin* plugin, uint64_t)
{
    ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(plugin), u"PrivateChatComing");
}
