#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListItem.h"

#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/ZRAppUtil.h"

ZRWaitingListItem::ZRWaitingListItem()
{
    m_actionEvents->OnActionResult = [this](IZRAction*, int32_t, uint32_t code, std::u16string_view)
    { OnBroughtUp(code); };
}

void ZRWaitingListItem::SetPlugin(IZRPlugin* plugin)
{
    m_plugin = plugin;
    m_menu.SetPlugin(plugin);
}

HRESULT ZRWaitingListItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:WaitingList.xml|WaitingListItem", parent)))
        return E_FAIL;
    if (const auto head = Find(u"head"))
        On(head, QVEvent::LeftClick, [this] { ZRAppUtil::ShowProfileCard(m_plugin.Lock(), GetUid()); });
    m_bringUp = Find<IQVButton>(u"UptoVip");
    if (!m_bringUp)
        return E_FAIL;
    On(m_bringUp, QVEvent::Click, [this] { BringUp(); });
    return S_OK;
}

void ZRWaitingListItem::SetUser(IZRUser* user, bool canBringUp)
{
    // The answer on its way is about whoever had this row before.
    if (user->GetUid() != GetUid())
        m_asking.reset();
    m_userInfo.SetUser(this, user);
    if (const auto mark = Find(u"MicFlag"))
        mark->SetHidden(user->GetWaitingFlag() == 0);
    m_bringUp->SetHidden(!canBringUp);
}

void ZRWaitingListItem::OnMessage(IQVElement* source, QVMessage& message)
{
    ControlBase::OnMessage(source, message);
    if (message.number != QVMsg::RightClick || message.handled)
        return;
    message.handled = true;
    m_menu.PopupMenu(message.point, this, {.uid = GetUid()});
}

uint64_t ZRWaitingListItem::GetUid() const
{
    const auto user = m_userInfo.GetUser();
    return user ? user->GetUid() : 0;
}

void ZRWaitingListItem::BringUp()
{
    const auto date = ZRAppUtil::GetDatingProcess(m_plugin.Lock());
    const auto action = date ? date->GetHostAction() : nullptr;
    if (action && SUCCEEDED(action->AddVip(GetUid(), m_actionEvents)))
        m_asking = WaitWith({m_bringUp});
}

void ZRWaitingListItem::OnBroughtUp(uint32_t code)
{
    m_asking.reset();
    const auto window = ZRAppUtil::GetMainWnd(m_plugin.Lock());
    if (ZRUtil::ShowAuthErrorPrompt(code, window))
        return;
    if (code == ErrorCode::VipSeatsFull)
        ZRUtil::ShowPrompt(window, u"VipSeatsFull");
    else if (code == ErrorCode::NoHost)
        ZRUtil::ShowPrompt(window, u"NoHost");
}
