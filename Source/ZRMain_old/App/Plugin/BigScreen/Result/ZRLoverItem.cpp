#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverItem.h"

#include "Platform/Core/Log.h"

namespace
{
// A size, and how far it stays from the other lover's side and from the bottom.
struct Box
{
    SIZE size;
    int32_t fromInside;
    int32_t fromBottom;
};
constexpr struct
{
    SIZE item;
    int32_t headRoom;
    int32_t head;
    Box band;
    Box name;
    std::u16string_view nameStyle;
    bool hasBanner;
} modes[] = {{{150, 70}, 68, 60, {{90, 30}, 58, 19}, {{80, 20}, 70, 24}, u"ZR_Static_12px", false},
             {{278, 220}, 128, 120, {{160, 70}, 110, 29}, {{130, 22}, 130, 54}, u"ZR_Static_16px", true}};
} // namespace

ZRLoverItemImpl::ZRLoverItemImpl(bool isMan) : m_isMan(isMan)
{
    m_userEvents->OnUserInfoChanged = [this](IZRUser*) { ShowName(); };
}

HRESULT ZRLoverItemImpl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(m_isMan ? u"platformxtml_old:BigScreen.xml|MaleLoverItem"
                                  : u"platformxtml_old:BigScreen.xml|FemaleLoverItem",
                          parent)))
        return E_FAIL;
    m_head = Find<IQVImage>(u"head");
    m_name = Find<IQVLabel>(u"name");
    m_band = Find<IQVImage>(u"bkgImg");
    m_banner = Find<IQVImage>(u"banner");
    if (m_head && m_name && m_band && m_banner)
        return S_OK;
    Util::Log::Write(Util::Log::Failure, u"ZRLoverItem", u"Get Element fail!");
    return E_FAIL;
}

void ZRLoverItemImpl::OnDestroy()
{
    m_userEvents.ResetEvtSrc();
    m_headHelper.reset();
}

void ZRLoverItemImpl::SetUser(IZRUser* user)
{
    m_user = user;
    m_userEvents.SetEvtSrc(user, true);
    ShowHead();
    ShowName();
}

void ZRLoverItemImpl::SetMode(ZRLoverMode mode)
{
    if (size_t(mode) >= std::size(modes))
        return;
    const auto& form = modes[size_t(mode)];
    const auto place = [this](IQVElement& element, const Box& box)
    {
        element.SetSize(box.size.cx, box.size.cy);
        element.SetMargins(m_isMan ? 0 : box.fromInside, 0, m_isMan ? box.fromInside : 0, box.fromBottom);
    };
    SetSize(form.item.cx, form.item.cy);
    m_head->SetSize(form.headRoom, form.headRoom);
    place(*m_band, form.band);
    place(*m_name, form.name);
    m_name->SetStyle(form.nameStyle);
    m_name->SetTextAlign(m_isMan ? u"RIGHT" : u"LEFT");
    m_banner->SetHidden(!form.hasBanner);
    m_headSize = form.head;
    ShowHead();
}

void ZRLoverItemImpl::ShowHead()
{
    m_headHelper.emplace();
    m_headHelper->SetElement(m_head);
    m_headHelper->SetUser(m_user, m_headSize, true);
}

void ZRLoverItemImpl::ShowName()
{
    m_name->SetText(m_user ? m_user->GetNick() : u"");
    m_name->SetTooltip(m_name->GetText());
}
