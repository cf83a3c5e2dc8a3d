#include "ZRMain_old/App/Plugin/Gift/Panel/ZRSendToItem.h"

#include "Platform/Gui/IQVLabel.h"

HRESULT ZRSendToItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:Gift.xml|SendToListItem", parent)))
        return E_FAIL;
    m_head.SetElement(Find<IQVImage>(u"head"));
    return S_OK;
}

void ZRSendToItem::SetUser(std::u16string_view name, IZRUser* user)
{
    constexpr int32_t headSize = 60;
    if (const auto label = Find<IQVLabel>(u"name"))
        label->SetText(name);
    // The profile of a user who has just sat down may still be on its way.
    m_userEvents->OnUserInfoChanged = [this](IZRUser* known) { ShowNick(*known); };
    m_userEvents.SetEvtSrc(user, true);
    if (user)
        ShowNick(*user);
    m_head.SetUser(user, headSize, true);
}

void ZRSendToItem::ShowNick(IZRUser& user)
{
    if (const auto label = Find<IQVLabel>(u"nick"))
        label->SetText(user.GetNick());
}
