#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverPairItem.h"

#include "Platform/Core/Log.h"

namespace
{
constexpr int32_t headSize = 42;
} // namespace

HRESULT ZRLoverPairItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|LoverPairItem", parent)))
    {
        Util::Log::Write(Util::Log::Failure, u"ZRLoverPairItem", u"Create fail!");
        return E_FAIL;
    }
    const auto hisHead = Find<IQVImage>(u"maleHead");
    const auto herHead = Find<IQVImage>(u"femaleHead");
    const auto hisName = Find<IQVLabel>(u"maleName");
    const auto herName = Find<IQVLabel>(u"femaleName");
    if (!hisHead || !herHead || !hisName || !herName)
        return E_FAIL;
    m_man.emplace(hisHead, hisName);
    m_woman.emplace(herHead, herName);
    return S_OK;
}

void ZRLoverPairItem::OnDestroy()
{
    m_man.reset();
    m_woman.reset();
}

void ZRLoverPairItem::SetLovers(IZRUser* man, IZRUser* woman)
{
    if (!m_man)
        return;
    m_man->SetUser(man);
    m_woman->SetUser(woman);
}

ZRLoverPairItem::Lover::Lover(IQVImage* head, IQVLabel* name) : m_name(name)
{
    m_head.SetElement(head);
    m_head.SetHeadFrame(u"platformres:app\\head_frame_white_44px.png");
    m_userEvents->OnUserInfoChanged = [this](IZRUser* user) { ShowName(user); };
}

void ZRLoverPairItem::Lover::SetUser(IZRUser* user)
{
    m_userEvents.SetEvtSrc(user, true);
    m_head.SetUser(user, headSize, false);
    ShowName(user);
}

void ZRLoverPairItem::Lover::ShowName(IZRUser* user)
{
    m_name->SetText(user ? user->GetNick() : u"");
    m_name->SetTooltip(m_name->GetText());
}
