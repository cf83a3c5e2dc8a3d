#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRSeatUserItem.h"

#include "Platform/Gui/IQVLabel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"

HRESULT ZRSeatUserItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:BigScreen.xml|SeatUserItem", parent)))
        return E_FAIL;
    m_head = Find<IQVImage>(u"head");
    m_name = Find<IQVLabel>(u"name");
    m_band = Find(u"nameBkg");
    if (!m_head || !m_name || !m_band)
        return E_FAIL;
    UpdateLayout();
    OnMessageOf(this, QVMsg::Sized, [this](QVMessage&) { UpdateLayout(); });
    return S_OK;
}

void ZRSeatUserItem::SetSeat(IZRSeat* seat)
{
    m_userInfo.SetUser(this, seat ? seat->GetUser() : nullptr);
    const bool isMan = seat && seat->GetSeatType() == ZRSeatType::Male;
    m_band->SetBackground(isMan ? u"platformres:BigScreen\\username_male_bg.png"
                                : u"platformres:BigScreen\\username_famale_bg.png");
}

void ZRSeatUserItem::UpdateLayout()
{
    const auto [width, height] = GetSize();
    m_head->SetSize(width, width);
    // A long name stays clear of the band's round ends.
    const int32_t inset = width / 16;
    m_name->SetSize(width - 2 * inset, height / 5);
    m_name->SetMargins(inset, width - 10, 0, 0);
    m_band->SetSize(width, height / 5 + 10);
    m_band->SetMargins(0, width - 15, 0, 0);
}
