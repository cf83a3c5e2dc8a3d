#include "ZRMain_old/App/Plugin/Chat/ZRAtPeerListItem.h"

#include "Platform/Core/Log.h"
#include "ZRMain_old/App/Include/IZRChatPlugin.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatNick.h"
#include "ZRMain_old/App/ZRAppUtil.h"

HRESULT ZRAtPeerListItem::Create(IQVElement* parent, IKZData*)
{
    LoadLayout(u"platformxtml:chat\\AtPeerList.xml|AtPeerListItem", parent);
    const auto head = Find<IQVImage>(u"head");
    m_name = Find<IQVLabel>(u"name");
    if (!head || !m_name)
    {
        Util::Log::Write(Util::Log::Failure, u"ZRAtPeerListItem", u"ZRAtPeerListItem Create Fail");
        return E_FAIL;
    }
    m_head.SetElement(head);
    OnMessageOf(this, QVMsg::LeftClick, [this](QVMessage&) { Mention(); });
    return S_OK;
}

void ZRAtPeerListItem::SetVisitor(IZRVisitor& visitor)
{
    constexpr int32_t headSize = 24;
    m_uid = visitor.GetUid();
    m_head.SetHead(visitor.GetGender(), visitor.GetHeadUrl(), headSize, true);
    const std::u16string nick = TidyNick(visitor.GetNick());
    m_name->SetText(nick);
    m_name->SetTooltip(nick);
}

void ZRAtPeerListItem::Mention()
{
    if (const auto chat = ZRAppUtil::GetPlugin<IZRChatPlugin>(m_plugin.Lock(), ZRPluginKey::Chat))
        chat->InsertAtPeer(m_uid, m_name->GetText());
}
